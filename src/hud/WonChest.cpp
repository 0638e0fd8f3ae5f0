#include "hud/WonChest.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(WonChest, Component, (picture, chestName, count, whatNext), (OnClick))

static UtcTime Now() { return PlayFabManager::Instance()->ServerTime(); }

void WonChest::Show(const CatalogData::Item& won, std::vector<std::string> alike) {
    chest = won;
    instances = std::move(alike);
    Object().SetActive(true);
    StoreManager::LoadImagesprite(*chest, picture.Get());
    SetText(chestName, ToUpper(chest->NameFor(int(instances.size()))));
    SetText(count, instances.size() > 1 ? "×" + std::to_string(instances.size()) : "");
}

// Of several the one that is being unlocked. The service may still have to tell where they are.
const ChestSlot* WonChest::FindSlot() const {
    const auto& general = PlayFabAccount::Instance().ReadOnlyTitleData.General;
    if (!general) return nullptr;
    const ChestSlot* found = nullptr;
    for (const ChestSlot& slot : general->ChestSlots) {
        const bool isOneOfThem = std::ranges::count(instances, slot.ItemInstanceId) > 0;
        if (isOneOfThem && (!found || IsUnlocking(slot, Now()))) found = &slot;
    }
    return found;
}

std::string WonChest::TellWhatNext(const ChestSlot& slot, ChestSlotState state) const {
    const bool isOpening = state == ChestSlotState::Opening;
    if (!isOpening && state != ChestSlotState::Locked)
        return LocalizationManager::GetLocalizedValue("store.chests.won.waits");
    const auto time = isOpening ? std::chrono::ceil<std::chrono::minutes>(*ParseTime(slot.EndTime) - Now())
                                : std::chrono::minutes(chest->CustomData->Container.WaitTimeToUnlockInMinutes);
    const char* key = !isOpening             ? "store.chests.won.start"
                      : instances.size() > 1 ? "store.chests.won.first_opens"
                                             : "store.chests.won.opens";
    return LocalizationManager::FormatLocalizedValue(key, {InWords(time)});
}

void WonChest::OnFrame() {
    const ChestSlot* slot = FindSlot();
    const bool isAnyUnlocking =
        slot && AnyChestTimerStarted(*PlayFabAccount::Instance().ReadOnlyTitleData.General, Now());
    const auto state = slot ? StateOf(*slot, isAnyUnlocking, Now()) : ChestSlotState::LockedCannotUnlock;
    Object().GetComponent<VorlanButton>()->interactable = state == ChestSlotState::Locked && !isStarting;
    SetText(whatNext, slot ? TellWhatNext(*slot, state) : "");
}

void WonChest::OnClick() {
    const ChestSlot* slot = FindSlot();
    if (!slot || std::exchange(isStarting, true)) return;
    StartTimerForChestInSlot(*slot, [self = Ref(this)] {
        if (self) self->isStarting = false;
    });
}

}  // namespace vorlan
