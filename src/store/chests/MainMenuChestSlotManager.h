/*
 * Declares the view of a slot and the manager that fills the slots. The manager hands a view its
 * slot, its chest and whether any timer was started; the view sends a press on a locked chest back
 * to the manager, but opens a ready one itself.
 */
#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "store/catalogue/CatalogItemWrapper.h"
#include "store/chests/ChestSlots.h"
#include "ui/VorlanButton.h"

#include <optional>
#include <vector>

namespace vorlan {

// One slot of Home. A press starts its timer, or opens the chest.
class MainMenuChestSlotItemElement : public Component {
public:
    Ref<SceneObject> exclamationMarkWrapper;  // it can be pressed
    Ref<Image> chestIcon;
    Ref<SceneObject> isOpeningContainer;
    Ref<Label> timer;
    Ref<SceneObject> unlockedContainer;
    Ref<SceneObject> lockedContainer;
    Ref<Label> lockedTotalTime;
    Ref<SceneObject> lockedCannotUnlockContainer;

    void UpdateUsingItem(const ChestSlot& slot, const CatalogData::Item& chest, bool anyTimerStarted);
    void Reset();
    void OnClick();

private:
    void ShowState(std::optional<ChestSlotState> state);
    void OpenContainer();
    Routine CRCountDown();

    // Empty while the slot shows no chest; item and state count only when it is set.
    std::optional<ChestSlot> slotItem;
    CatalogData::Item item;
    ChestSlotState state{};
    bool isOpening = false;  // the service is asked
    RoutineHandle counting;
};

// OnCreate sets instance, OnStart subscribes to account news, and OnEnable redraws, so that the
// slots are current when the menu comes back.
class MainMenuChestSlotManager : public DebuggableComponent {
public:
    static MainMenuChestSlotManager* Instance() { return instance.Get(); }  // none outside the menu

    // An index here is matched with ChestSlot::SlotIndex.
    std::vector<Ref<MainMenuChestSlotItemElement>> slots;  // in their order

    void UpdateUIAfterLogin();
    void StartTimerForChestInSlot(const ChestSlot& slot);

private:
    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnEnable() override { UpdateUIAfterLogin(); }

    static inline Ref<MainMenuChestSlotManager> instance;
    bool IsStartingTimerForChestSlot = false;
    std::vector<Subscription> news;
};

}  // namespace vorlan
