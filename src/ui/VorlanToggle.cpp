/*
 * Ties a toggle to what it stands for: a page, further objects, its own graphics and a sound. A
 * change of value runs Refresh, which brings all that is shown into line with isOn, and then plays
 * the click. Clicks and InvokeOnToggle may also start CRSelect, which moves the selection a little
 * later.
 */
#include "ui/VorlanToggle.h"

#include "app/OptionalParts.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "ui/PlayClick.h"
#include "ui/TabContainer.h"
#include "ui/TabPanel.h"

namespace vorlan {

VORLAN_COMPONENT(VorlanToggle, Toggle,
    (tabPanel, linkedContainer, linkedSceneObjects, playAudioOnFalse, playUIClickAudio, onClickAudio, onDeselectGraphic,
        onSelectGraphic, enableTransitionVisibilityWhenOn, transitionVisiblity, unread),
    (InvokeOnToggle, SetPressedState, SetNormalState))

void VorlanToggle::OnCreate() {
    // The page learns which toggle leads to it, so the link needs to be set on this side alone.
    if (linkedContainer) linkedContainer->linkedToggle = *this;
    toggled = onValueChanged.Add([this](bool value) {
        Refresh();
        if (value || playAudioOnFalse) PlayClick(playUIClickAudio, onClickAudio);
    });
}

void VorlanToggle::OnEnable() {
    Toggle::OnEnable();
    // The value may have been set without an event or while this was disabled, so the looks are
    // made to match again.
    Refresh();
}

void VorlanToggle::OnFrame() {
    Toggle::OnFrame();
    unread.Update(Time().elapsed);
}

void VorlanToggle::OnDisable() {
    Toggle::OnDisable();
    transitionVisiblity.OnFocusChange(false);
}

void VorlanToggle::Refresh() {
    for (const Ref<SceneObject>& object : linkedSceneObjects) SetShown(object, isOn);
    SyncVisibilityLinkedObject();
    ToggleSelected(isOn);
}

// A panel whose pages slide hides the old one itself.
void VorlanToggle::SyncVisibilityLinkedObject() {
    // Concerns switching off alone. A toggle that is on shows its page itself, sliding or not.
    const bool isHiddenByPanel = !isOn && tabPanel && tabPanel->tween.Enabled();
    if (linkedContainer && !isHiddenByPanel) linkedContainer->Object().SetActive(isOn);
}

void VorlanToggle::ToggleSelected(bool looksOn) {
    SetShown(onDeselectGraphic, !looksOn);
    SetShown(onSelectGraphic, looksOn);
    if (enableTransitionVisibilityWhenOn) transitionVisiblity.OnFocusChange(looksOn);
}

void VorlanToggle::OnClick() {
    Toggle::OnClick();
    // Moves the selection into the page only while a selection is being shown at all.
    if (linkedContainer && EventSystem::Current().ShowsSelection()) StartRoutine(CRSelect());
}

void VorlanToggle::InvokeOnToggle() {
    SetIsOn(true);
    Select();
    if (Object().IsActiveInHierarchy()) StartRoutine(CRSelect());
}

// On a tab, or on what its page begins with if the tab leads there.
Routine VorlanToggle::CRSelect() {
    // Gives the page that was just switched on two frames before something in it is selected.
    co_await WaitForFrames(2);
    const Ref<Selectable>& first = neighbours.down;
    // The neighbour below counts as the start of the page. If there is none, or it can't be used,
    // the tab itself is selected.
    if (linkedContainer && first && first->IsInteractable()) first->Select();
    else Select();
    // When the selection leaves the tab, OnDeselect takes away its focused look. This restores it
    // for a tab that is on.
    Refresh();
}

}  // namespace vorlan
