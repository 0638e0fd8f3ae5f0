/*
 * Draws the chest slots of the menu from the account's data and handles presses on them.
 * UpdateUIAfterLogin is the one path for redrawing: it runs on enabling, on account news, after
 * the answer to a timer request, when a countdown ends and from the callback of an opening. A
 * press on a locked chest asks the service to start its timer, a press on a ready one to open it.
 * A successful answer updates the account data first, and the slots are then drawn from that.
 */
#include "store/chests/MainMenuChestSlotManager.h"

#include "app/Dates.h"
#include "app/VorlanManager.h"
#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "store/StoreManager.h"
#include "store/chests/ChestOpeningManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(MainMenuChestSlotItemElement, Component,
    (exclamationMarkWrapper, chestIcon, isOpeningContainer, timer, unlockedContainer, lockedContainer, lockedTotalTime,
        lockedCannotUnlockContainer),
    (OnClick))
VORLAN_COMPONENT(MainMenuChestSlotManager, Component, (debug, slots), ())

static UtcTime Now() { return PlayFabManager::Instance()->ServerTime(); }

void MainMenuChestSlotManager::OnStart() {
    PlayFabManager& backend = *PlayFabManager::Instance();
    // The callbacks hold a plain this, so the subscriptions are kept in news, with the component
    // that they call.
    news.push_back(backend.OnReadOnlyDataUpdated.Add([this](auto&) { UpdateUIAfterLogin(); }));
    news.push_back(backend.OnInventoryRetrievedFromServer.Add([this] { UpdateUIAfterLogin(); }));
    news.push_back(backend.OnAccountChanged.Add([this] { UpdateUIAfterLogin(); }));
}

// A chest that the inventory doesn't know leaves its slot empty to look at. The service still has it.
void MainMenuChestSlotManager::UpdateUIAfterLogin() {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    const auto& general = account.ReadOnlyTitleData.General;
    // Worked out once before the loop, since the state of one slot also depends on the timers of
    // the others.
    const bool anyTimerStarted = general && AnyChestTimerStarted(*general, Now());
    for (int i = 0; i < int(slots.size()); ++i) {
        // Cleared first, so that each continue below leaves an empty slot and no old countdown
        // goes on.
        slots[size_t(i)]->Reset();
        if (!general) continue;
        // Found by SlotIndex and not by position: with entries for slots 2 and 0 only, slots 0 and
        // 2 can be filled and slot 1 stays empty.
        const auto slot = std::ranges::find(general->ChestSlots, i, &ChestSlot::SlotIndex);
        if (slot == general->ChestSlots.end()) continue;
        const auto& owned = account.Inventory().ItemInstances;
        const auto instance = std::ranges::find(owned, slot->ItemInstanceId, &accounts::ItemInstance::ItemInstanceId);
        if (instance == owned.end()) continue;
        if (const auto chest = StoreManager::catalogData.Find(instance->ItemId))
            slots[size_t(i)]->UpdateUsingItem(*slot, chest, anyTimerStarted);
    }
}

void MainMenuChestSlotManager::StartTimerForChestInSlot(const ChestSlot& slot) {
    // exchange gives the old value, so a press while a request is still out does nothing. Both
    // callbacks clear the flag again, or no timer could be started from then on.
    if (std::exchange(IsStartingTimerForChestSlot, true)) return;
    PlayFabCloudScriptManager::Instance()->StartTimerForChestInSlot(
        {PlayFabManager::Instance()->catalogVersion, slot.ItemInstanceId},
        [self = Ref(this)](const accounts::StartTimerForChestInSlotResult& result) {
            // The account gets the new data even if the menu is gone. This has to come before the
            // redraw below, which reads it.
            if (result.Success) PlayFabAccount::Instance().ReadOnlyTitleData.UpdateGeneral(result.GeneralData);
            else VorlanManager::Instance()->ShowToast(result.Message, false, {}, ToastLocation::Top);
            if (!self) return;
            self->IsStartingTimerForChestSlot = false;
            self->UpdateUIAfterLogin();
        },
        [self = Ref(this)](const accounts::Error& error) {
            vorlan::LogError("The chest's timer can't be started: {0}", error.GenerateErrorReport());
            if (self) self->IsStartingTimerForChestSlot = false;
        });
}

// At most one container is on. Ready, for example, shows unlockedContainer, hides the other three
// and lets the button be pressed. nullopt equals none of the states, so all four are hidden and
// the button is off.
void MainMenuChestSlotItemElement::ShowState(std::optional<ChestSlotState> shown) {
    const std::pair<Ref<SceneObject>, ChestSlotState> containers[] = {{isOpeningContainer, ChestSlotState::Opening},
        {unlockedContainer, ChestSlotState::Ready}, {lockedContainer, ChestSlotState::Locked},
        {lockedCannotUnlockContainer, ChestSlotState::LockedCannotUnlock}};
    for (const auto& [container, each] : containers) container->SetActive(shown == each);
    const bool canBePressed = shown == ChestSlotState::Ready || shown == ChestSlotState::Locked;
    if (auto* button = Object().GetComponent<VorlanButton>()) button->interactable = canBePressed;
    if (exclamationMarkWrapper) exclamationMarkWrapper->SetActive(canBePressed);
    chestIcon->Object().SetActive(shown.has_value());
}

void MainMenuChestSlotItemElement::Reset() {
    // state keeps its old value here, which is why OnClick checks slotItem before it looks at
    // state.
    slotItem.reset();
    StopRoutine(counting);
    ShowState(std::nullopt);
}

void MainMenuChestSlotItemElement::UpdateUsingItem(
    const ChestSlot& slot, const CatalogData::Item& chest, bool anyTimerStarted) {
    slotItem = slot;
    item = chest;
    state = StateOf(slot, anyTimerStarted, Now());
    ShowState(state);
    StoreManager::LoadImagesprite(*chest, chestIcon.Get(), *this);
    // Without CustomData the wait counts as 0 minutes.
    const int minutes = chest->CustomData ? chest->CustomData->Container.WaitTimeToUnlockInMinutes : 0;
    lockedTotalTime->text = ToUserString(std::chrono::minutes(minutes));
    // A slot that is filled while the menu is hidden starts no countdown; the redraw in OnEnable
    // does that later.
    if (state == ChestSlotState::Opening && Object().IsActiveInHierarchy()) counting = StartRoutine(CRCountDown());
}

Routine MainMenuChestSlotItemElement::CRCountDown() {
    while (slotItem && IsUnlocking(*slotItem, Now())) {
        // The rest is taken from the end time and the server's clock at each step, so late steps
        // don't add up to an error.
        timer->text = ToUserString(*ParseTime(slotItem->EndTime) - Now());
        co_await RealSeconds(1);
    }
    // All slots are drawn again, not just this one, because the end of a timer can change what the
    // others allow.
    MainMenuChestSlotManager::Instance()->UpdateUIAfterLogin();
}

void MainMenuChestSlotItemElement::OnClick() {
    if (!slotItem) return;
    if (state == ChestSlotState::Locked) MainMenuChestSlotManager::Instance()->StartTimerForChestInSlot(*slotItem);
    if (state == ChestSlotState::Ready) OpenContainer();
}

void MainMenuChestSlotItemElement::OpenContainer() {
    if (std::exchange(isOpening, true)) return;
    accounts::OpenContainerRequest request;
    request.ItemInstanceId = slotItem->ItemInstanceId;
    request.CatalogVersion = PlayFabManager::Instance()->catalogVersion;
    // chest is copied into the callback, since a redraw may put another chest into item before the
    // answer comes.
    PlayFabCloudScriptManager::Instance()->OpenContainerInSlot(
        request,
        [self = Ref(this), chest = item](const accounts::OpenContainerInSlotResult& result) {
            if (self) self->isOpening = false;
            if (!result.Success) return vorlan::LogError("The chest can't be opened: {0}", result.Message);
            PlayFabAccount::Instance().ReadOnlyTitleData.UpdateGeneral(result.GeneralData);
            // The slots are redrawn from the callback given to OpenChest. The manager is looked up
            // again there, as the menu may be gone by then.
            ChestOpeningManager::Instance()->OpenChest(chest, result, [] {
                if (auto* slots = MainMenuChestSlotManager::Instance()) slots->UpdateUIAfterLogin();
            });
        },
        [self = Ref(this)](const accounts::Error& error) {
            if (self) self->isOpening = false;
            vorlan::LogError("The chest can't be opened: {0}", error.GenerateErrorReport());
        });
}

}  // namespace vorlan
