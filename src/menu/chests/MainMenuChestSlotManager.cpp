/*
 * Draws the chest slots of Home from the account's data and inventory, and turns presses on them
 * into started timers, opened chests or explanations. News of the account, a finished countdown
 * and the enabling of the manager lead to UpdateUIAfterLogin, which resets the slots and fills
 * them anew. A slot keeps its own copy of what lies in it and turns to the manager for what
 * concerns more than itself. A ready chest is handed to ChestsToOpen, which the slots then ask
 * whether it is on its way already.
 */
#include "menu/chests/MainMenuChestSlotManager.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "menu/chests/ChestsToOpen.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"
#include "ui/SharedScreenManager.h"
#include "ui/Shortcut.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(MainMenuChestSlotItemElement, Component,
    (pushNotificationSlotId, exclamationMarkWrapper, chestIcon, isOpeningContainer, timer, unlockedContainer,
        lockedContainer, lockedTotalTime, lockedCannotUnlockContainer, nextContainer),
    (OnClick))
VORLAN_COMPONENT(MainMenuChestSlotManager, Component,
    (debug, chestWrapper, slots, fighter, information, chestOpeningPushNotification, howToWin), ())

static UtcTime Now() { return PlayFabManager::Instance()->ServerTime(); }

void MainMenuChestSlotManager::OnStart() {
    PlayFabManager& backend = *PlayFabManager::Instance();
    // The slots come with the read-only data and the items in them with the inventory. Either may
    // come first, so each redraws everything from what is known by then.
    news.push_back(backend.OnReadOnlyDataUpdated.Add([this](auto&) { UpdateUIAfterLogin(); }));
    news.push_back(backend.OnInventoryRetrievedFromServer.Add([this] { UpdateUIAfterLogin(); }));
    news.push_back(backend.OnAccountChanged.Add([this] { UpdateUIAfterLogin(); }));
}

void MainMenuChestSlotManager::OnFrame() { SetShown(chestWrapper, !TutorialProgress::TutorialActive); }

// A chest that the inventory doesn't know leaves its slot empty to look at. The service still has it.
void MainMenuChestSlotManager::UpdateUIAfterLogin() {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    const auto& general = account.ReadOnlyTitleData.General;
    // Reckoned once over all slots before the first is drawn: what a locked chest may do depends
    // on whether another one's timer runs.
    const bool anyTimerStarted = general && AnyChestTimerStarted(*general, Now());
    for (int i = 0; i < int(slots.size()); ++i) {
        // Before the checks that may skip the rest, so that a slot whose chest is gone is cleared
        // too. With chests of index 0 and 2, slot 1 stays as this leaves it.
        slots[size_t(i)]->Reset();
        if (!general) continue;
        const auto slot = std::ranges::find(general->ChestSlots, i, &ChestSlot::SlotIndex);
        if (slot == general->ChestSlots.end()) continue;
        const auto& owned = account.Inventory().ItemInstances;
        const auto instance = std::ranges::find(owned, slot->ItemInstanceId, &accounts::ItemInstance::ItemInstanceId);
        if (instance == owned.end()) continue;
        if (const auto chest = StoreManager::catalogData.Find(instance->ItemId))
            slots[size_t(i)]->UpdateUsingItem(*slot, chest, anyTimerStarted);
    }
    const bool isKnown = general && account.InventoryRetrieved;  // else a chest may lie in any of them
    const auto next = std::ranges::find_if(slots, [isKnown](const auto& slot) { return isKnown && slot->IsEmpty(); });
    for (auto slot = slots.begin(); slot != slots.end(); ++slot) (*slot)->ShowWhetherNext(slot == next);
    GiveShortcut();
    // After ShowWhetherNext, which makes the next empty slot pressable: the keys are led to slots
    // whose button is interactable by now.
    LeadKeysToChests();
    // Not before: a slot that is emptied takes its reminder along, and all may share one.
    for (const auto& slot : slots) slot->SchedulePushNotification(chestOpeningPushNotification);
}

// A controller's button presses the one that can be opened, else the one that is so the soonest once it is started.
void MainMenuChestSlotManager::GiveShortcut() const {
    // A ready chest counts as 0 minutes and so beats one that takes longer; between equals the
    // earlier slot stays. If none waits for a press, this stays null and the shortcuts are all
    // switched off.
    const MainMenuChestSlotItemElement* best = nullptr;
    for (const auto& slot : slots)
        if (slot->WaitsForPress() && (!best || slot->TimeAfterPress() < best->TimeAfterPress())) best = slot.Get();
    for (const auto& slot : slots)
        if (auto* shortcut = slot->Object().GetComponent<Shortcut>()) shortcut->SetEnabled(slot.Get() == best);
}

// They stand above the tabs at the foot of Home, but to the left of some; and beside the fighter, but higher than his name.
void MainMenuChestSlotManager::LeadKeysToChests() const {
    // Each hit replaces the one before, so this ends as the last pressable slot and relies on the
    // slots being listed from top to bottom. Without a hit it stays null, and the neighbours are
    // cleared.
    Ref<Selectable> lowest;
    for (const auto& slot : slots)
        if (auto* button = slot->Object().GetComponent<Selectable>(); button && button->interactable) lowest = button;
    if (fighter) fighter->neighbours.left = lowest;
    const SharedScreenManager* frame = SharedScreenManager::Instance();
    if (!frame) return;
    for (const auto& tab : {frame->friendsTab, frame->settingsTab})
        if (tab) tab->GetComponent<Selectable>()->neighbours.up = lowest;
}

void MainMenuChestSlotManager::TellHowToWin(const MainMenuChestSlotItemElement& next) const {
    const Rectangle& slot = *next.Object().GetRectangle();
    // Half the height below the slot's position: one at -100 that is 80 high gives -140.
    howToWin->anchoredPosition.y = slot.anchoredPosition.y - slot.sizeDelta.y / 2;
    howToWin->Object().SetActive(true);
}

void MainMenuChestSlotManager::StartTimerForChestInSlot(const ChestSlot& slot) {
    // The exchange returns the old value: the first press gets false and goes on, later ones
    // return until the callback has lowered the flag. All slots share the flag, so two chests
    // can't be asked for side by side.
    if (std::exchange(IsStartingTimerForChestSlot, true)) return;
    vorlan::StartTimerForChestInSlot(slot, [self = Ref(this)] {
        if (self) self->IsStartingTimerForChestSlot = false;
    });
}

// WaitsForPress and HasToWait read slotItem and state, not the argument, so both must be set
// before this is called. Without a value, shown equals none of the states, and the containers and
// the icon vanish.
void MainMenuChestSlotItemElement::ShowState(std::optional<ChestSlotState> shown) {
    const std::pair<Ref<SceneObject>, ChestSlotState> containers[] = {{isOpeningContainer, ChestSlotState::Opening},
        {unlockedContainer, ChestSlotState::Ready}, {lockedContainer, ChestSlotState::Locked},
        {lockedCannotUnlockContainer, ChestSlotState::LockedCannotUnlock}};
    for (const auto& [container, each] : containers) container->SetActive(shown == each);
    if (auto* button = Object().GetComponent<VorlanButton>()) button->interactable = WaitsForPress() || HasToWait();
    SetShown(exclamationMarkWrapper, WaitsForPress());
    chestIcon->Object().SetActive(shown.has_value());
}

bool MainMenuChestSlotItemElement::WaitsForPress() const {
    return slotItem && (state == ChestSlotState::Ready || state == ChestSlotState::Locked) &&
           !ChestsToOpen::Instance()->Contains(slotItem->ItemInstanceId);
}

bool MainMenuChestSlotItemElement::HasToWait() const {
    return slotItem && (state == ChestSlotState::Opening || state == ChestSlotState::LockedCannotUnlock);
}

// Needs an item: callers ask WaitsForPress or HasToWait first, or have just set it. A chest
// without custom data takes no time.
std::chrono::minutes MainMenuChestSlotItemElement::TimeToUnlock() const {
    return std::chrono::minutes(item->CustomData ? item->CustomData->Container.WaitTimeToUnlockInMinutes : 0);
}

std::chrono::minutes MainMenuChestSlotItemElement::TimeAfterPress() const {
    return state == ChestSlotState::Ready ? std::chrono::minutes(0) : TimeToUnlock();
}

// Nothing once it can be started or opened.
std::string MainMenuChestSlotItemElement::TellWhenItOpens() const {
    if (!HasToWait()) return "";
    const bool isOpening = state == ChestSlotState::Opening;
    // Rounded up, so that 61 seconds are told as 2 minutes, and the last few seconds as 1 minute
    // instead of 0.
    const auto time =
        isOpening ? std::chrono::ceil<std::chrono::minutes>(*ParseTime(slotItem->EndTime) - Now()) : TimeToUnlock();
    return LocalizationManager::FormatLocalizedValue(
        isOpening ? "store.chests.opens_in" : "store.chests.opens_later", {InWords(time)});
}

void MainMenuChestSlotItemElement::ShowWhetherNext(bool isNext) {
    SetShown(nextContainer, isNext);
    auto* button = Object().GetComponent<VorlanButton>();
    if (button && isNext) button->interactable = true;
}

void MainMenuChestSlotItemElement::Reset() {
    slotItem.reset();
    if (auto* notifications = GameNotificationManager::Instance())
        notifications->CancelNotification(pushNotificationSlotId);
    StopRoutine(counting);
    ShowState(std::nullopt);
}

void MainMenuChestSlotItemElement::UpdateUsingItem(
    const ChestSlot& slot, const CatalogData::Item& chest, bool anyTimerStarted) {
    slotItem = slot;
    item = chest;
    state = StateOf(slot, anyTimerStarted, Now());
    ShowState(state);
    StoreManager::LoadImagesprite(*chest, chestIcon.Get());
    lockedTotalTime->text = ToUserString(TimeToUnlock());
    if (state == ChestSlotState::Opening && Object().IsActiveInHierarchy()) counting = StartRoutine(CRCountDown());
}

void MainMenuChestSlotItemElement::SchedulePushNotification(PushNotification notification) const {
    auto* notifications = GameNotificationManager::Instance();
    if (!notifications || !slotItem || state != ChestSlotState::Opening || pushNotificationSlotId.empty()) return;
    notification.PushNotificationId = pushNotificationSlotId;
    notifications->SendNotification(notification, *ParseTime(slotItem->EndTime) - Now(), {item->DisplayName()});
}

Routine MainMenuChestSlotItemElement::CRCountDown() {
    while (slotItem && IsUnlocking(*slotItem, Now())) {
        timer->text = ToUserString(*ParseTime(slotItem->EndTime) - Now());
        co_await RealSeconds(1);
    }
    MainMenuChestSlotManager::Instance()->UpdateUIAfterLogin();
}

void MainMenuChestSlotItemElement::OnClick() {
    if (!slotItem) return MainMenuChestSlotManager::Instance()->TellHowToWin(*this);
    if (state == ChestSlotState::Locked) MainMenuChestSlotManager::Instance()->StartTimerForChestInSlot(*slotItem);
    if (const auto& information = MainMenuChestSlotManager::Instance()->information; information && HasToWait()) {
        information->ShowWon(item, [self = Ref(this), id = slotItem->ItemInstanceId] {
            // The slot may be empty or hold another chest by the time this is asked, hence the
            // comparison of ids.
            const bool isStillThere = self && self->slotItem && self->slotItem->ItemInstanceId == id;
            return isStillThere ? self->TellWhenItOpens() : "";
        });
    }
    if (state != ChestSlotState::Ready) return;
    ChestsToOpen::Instance()->OpenFromSlot({.ItemId = item->ItemId(), .ItemInstanceId = slotItem->ItemInstanceId});
    // The state is still Ready, but WaitsForPress now finds the chest in ChestsToOpen, so drawing
    // again takes away the mark and the press.
    ShowState(state);
}

}  // namespace vorlan
