#pragma once

#include "engine/controls/Toggle.h"
#include "engine/sound/AudioClip.h"
#include "ui/SelectableTransitionVisibility.h"
#include "ui/UnreadRoutineChecker.h"

namespace vorlan {

class TabContainer;
class TabPanel;

// The game's toggle: a switch, a tab, or one of several to choose from.
class VorlanToggle : public Toggle {
public:
    Ref<TabPanel> tabPanel;
    Ref<TabContainer> linkedContainer;                 // the page of a tab
    std::vector<Ref<SceneObject>> linkedSceneObjects;  // shown while it is on
    bool playAudioOnFalse = false;
    bool playUIClickAudio = true;
    Ref<AudioClip> onClickAudio;
    Ref<SceneObject> onDeselectGraphic;  // shown while it is off
    Ref<SceneObject> onSelectGraphic;    // and while it is on
    bool enableTransitionVisibilityWhenOn = true;
    SelectableTransitionVisibility transitionVisiblity;
    UnreadRoutineChecker unread;

    void ToggleSelected(bool looksOn);  // without changing whether it is
    void InvokeOnToggle();              // switches it on and selects it
    void SetPressedState() { DoStateTransition(SelectableState::Pressed, false); }
    void SetNormalState() { DoStateTransition(SelectableState::Normal, false); }

protected:
    void OnClick() override;
    void OnCreate() override;
    void OnStart() override { unread.Start(); }
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnSelect() override { transitionVisiblity.OnFocusChange(true); }
    void OnDeselect() override { transitionVisiblity.OnFocusChange(false); }
    void OnPointerEnter() override { transitionVisiblity.OnPointerEnter(*this); }
    void OnPointerExit() override { transitionVisiblity.OnPointerExit(*this); }

private:
    void Refresh();
    void SyncVisibilityLinkedObject();
    Routine CRSelect();

    Subscription toggled;
};

}  // namespace vorlan
