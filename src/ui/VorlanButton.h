#pragma once

#include "engine/controls/Button.h"

namespace vorlan {

// What a control shows while the player is on it, by key, stick or mouse.
struct SelectableTransitionVisibility {
    bool OnHover = true;           // the mouse counts too
    Ref<SceneObject> OnFocusLeft;  // shown in place of the next
    Ref<SceneObject> OnFocus;

    void OnFocusChange(bool focus);
};
VORLAN_DESCRIBE(SelectableTransitionVisibility, (), (OnHover, OnFocusLeft, OnFocus))

// The game's button. It may open one thing and close another by itself.
class VorlanButton : public Button {
public:
    Ref<SceneObject> toShow;
    Ref<SceneObject> toHide;
    SelectableTransitionVisibility transitionVisiblity;

private:
    void OnClick() override;
    void OnSelect() override { transitionVisiblity.OnFocusChange(true); }
    void OnDeselect() override { transitionVisiblity.OnFocusChange(false); }
    void OnPointerEnter() override;
    void OnPointerExit() override;
    void OnDisable() override;
};

}  // namespace vorlan
