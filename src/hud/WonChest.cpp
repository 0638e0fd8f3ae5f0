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

void WonChest::Show(const CatalogData::Item& won, int amount) {
    chest = won;
    Object().SetActive(true);
    StoreManager::LoadImagesprite(*chest, picture.Get());
    SetText(chestName, ToUpper(chest->DisplayName()));
    SetText(count, amount > 1 ? "×" + std::to_string(amount) : "");
}

// The one that is being unlocked, if there are several of its kind.
std::optional<ChestSlot> WonChest::FindSlot() const {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    std::optional<ChestSlot> found;
    if (!account.ReadOnlyTitleData.General) return found;
    for (const ChestSlot& slot : account.ReadOnlyTitleData.General->ChestSlots) {
        const auto& owned = account.Inventory().ItemInstances;
        const auto instance = std::ranges::find(owned, slot.ItemInstanceId, &accounts::ItemInstance::ItemInstanceId);
        if (instance == owned.end() || instance->ItemId != chest->ItemId()) continue;
        if (!found || IsUnlocking(slot, Now())) found = slot;
    }
    return found;
}

// Its place on Home may still be on its way.
void WonChest::OnFrame() {
    const std::optional<ChestSlot> slot = FindSlot();
    const auto tell = [&](const char* key, std::chrono::minutes time) {
        SetText(whatNext, Format(LocalizationManager::GetLocalizedValue(key), {InWords(time)}));
    };
    const auto state =
        slot ? StateOf(*slot, AnyChestTimerStarted(*PlayFabAccount::Instance().ReadOnlyTitleData.General, Now()), Now())
             : ChestSlotState::Ready;
    Object().GetComponent<VorlanButton>()->interactable = state == ChestSlotState::Locked && !isStarting;
    if (state == ChestSlotState::Locked)
        tell("store.chests.won.start", std::chrono::minutes(chest->CustomData->Container.WaitTimeToUnlockInMinutes));
    else if (state == ChestSlotState::Opening)
        tell("store.chests.won.opens", std::chrono::ceil<std::chrono::minutes>(*ParseTime(slot->EndTime) - Now()));
    else SetText(whatNext, slot ? LocalizationManager::GetLocalizedValue("store.chests.won.waits") : "");
}

void WonChest::OnClick() {
    const std::optional<ChestSlot> slot = FindSlot();
    if (!slot || std::exchange(isStarting, true)) return;
    StartTimerForChestInSlot(*slot, [self = Ref(this)] {
        if (self) self->isStarting = false;
    });
}

}  // namespace vorlan
