#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/chests/ChestInformationPopup.h"
#include "menu/notices/GameNotificationManager.h"
#include "player/catalogue/CatalogItemWrapper.h"
#include "player/store/ChestSlots.h"
#include "ui/VorlanButton.h"

#include <optional>
#include <vector>

namespace vorlan {

// One slot of Home. A press starts its timer, opens the chest, or tells why that can't be done yet.
class MainMenuChestSlotItemElement : public Component {
public:
    std::string pushNotificationSlotId;       // of the reminder of this slot
    Ref<SceneObject> exclamationMarkWrapper;  // it can be pressed
    Ref<Image> chestIcon;
    Ref<SceneObject> isOpeningContainer;
    Ref<Label> timer;
    Ref<SceneObject> unlockedContainer;
    Ref<SceneObject> lockedContainer;
    Ref<Label> lockedTotalTime;
    Ref<SceneObject> lockedCannotUnlockContainer;
    Ref<SceneObject> nextContainer;  // the next chest that is won comes into this slot

    void ShowWhetherNext(bool isNext);
    void UpdateUsingItem(const ChestSlot& slot, const CatalogData::Item& chest, bool anyTimerStarted);
    void Reset();
    bool IsEmpty() const { return !slotItem; }
    bool WaitsForPress() const;
    std::chrono::minutes TimeAfterPress() const;                         // until it is open
    bool HasToWait() const;                                              // for its own time, or for another chest's
    void SchedulePushNotification(PushNotification notification) const;  // for when the chest can be opened
    void OnClick();

private:
    void ShowState(std::optional<ChestSlotState> state);
    std::chrono::minutes TimeToUnlock() const;  // once it is started
    std::string TellWhenItOpens() const;
    Routine CRCountDown();

    std::optional<ChestSlot> slotItem;
    CatalogData::Item item;
    ChestSlotState state{};
    RoutineHandle counting;
};

class MainMenuChestSlotManager : public DebuggableComponent {
public:
    static MainMenuChestSlotManager* Instance() { return instance.Get(); }  // none outside the menu

    Ref<SceneObject> chestWrapper;                         // of all slots; the tutorial needs their place
    std::vector<Ref<MainMenuChestSlotItemElement>> slots;  // in their order
    Ref<Selectable> fighter;                               // stands to their right
    Ref<ChestInformationPopup> information;                // about those that have to wait
    PushNotification chestOpeningPushNotification;         // "{0}" is the chest's name
    Ref<Rectangle> howToWin;                               // shown for a while below the next one

    void UpdateUIAfterLogin();
    void TellHowToWin(const MainMenuChestSlotItemElement& next) const;
    void StartTimerForChestInSlot(const ChestSlot& slot);

private:
    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnEnable() override { UpdateUIAfterLogin(); }
    void OnFrame() override;
    void GiveShortcut() const;
    void LeadKeysToChests() const;

    static inline Ref<MainMenuChestSlotManager> instance;
    bool IsStartingTimerForChestSlot = false;
    std::vector<Subscription> news;
};

}  // namespace vorlan
