#pragma once

#include "engine/canvas/Image.h"
#include "engine/controls/Button.h"
#include "engine/sound/AudioClip.h"
#include "ui/AnalyticsTrigger.h"
#include "ui/ScreenConfiguration.h"
#include "ui/SelectableTransitionVisibility.h"
#include "ui/UnreadRoutineChecker.h"

namespace vorlan {

// The game's button. It may open one thing and close another by itself.
class VorlanButton : public Button {
public:
    bool toShowIsOnlyForChecking = false;  // others open it, and only want to know here what it is
    Ref<SceneObject> toShow;
    bool toHideIsOnlyForChecking = false;
    Ref<SceneObject> toHide;
    bool playUIClickAudio = true;  // the menu's own sound, else the next one
    Ref<AudioClip> onClickAudio;
    TweenConfiguration onClickTween;  // how `toShow` slides in
    bool toShowHistoryOverrideEnabled = false;
    MenuScreenHistory toShowHistoryOverride;
    std::string url;
    bool recursiveTransition = false;  // colours everything below the button
    SelectableTransitionVisibility transitionVisiblity;
    Ref<SceneObject> toShowWhenInactive;      // while the button can't be pressed
    std::vector<Ref<Image>> imagesToDisable;  // are grey meanwhile
    std::vector<SelectableTransitionVisibilityTextElement> onDisabledTextElements;
    UnreadRoutineChecker unread;
    AnalyticsTrigger analytics;

    bool programmaticallyClicked = false;  // code clicks it right now

    void OverrideHistory(SceneObject* shown) const;
    void InvokeOnClick();  // after two frames, as a player would, but without a sound
    void OnSelect(bool isSelected) { transitionVisiblity.OnFocusChange(isSelected); }

protected:
    void DoStateTransition(SelectableState state, bool instant) override;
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
    void OnClicked();
    void SwitchObjects();
    void ShowWhetherInteractable();
    Routine CRClick();

    bool silent = false;
    Subscription clicked;
};

}  // namespace vorlan
