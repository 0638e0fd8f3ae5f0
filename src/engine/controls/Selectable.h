#pragma once

#include "engine/canvas/Canvas.h"

#include <cmath>

namespace vorlan {

enum class SelectableState { Normal, Highlighted, Pressed, Selected, Disabled };
VORLAN_DESCRIBE_ENUM(SelectableState, Normal, Highlighted, Pressed, Selected, Disabled)

enum class SelectableTransition { None, ColorTint };
VORLAN_DESCRIBE_ENUM(SelectableTransition, None, ColorTint)

// What a control's graphic is coloured with on top of its own colour.
struct ColorBlock {
    glm::vec4 normal{1};
    glm::vec4 highlighted{1.15f, 1.15f, 1.15f, 1};
    glm::vec4 pressed{0.75f, 0.75f, 0.75f, 1};
    glm::vec4 selected{1};
    glm::vec4 disabled{0.6f, 0.6f, 0.6f, 0.6f};
    float fadeDuration = 0.1f;

    glm::vec4 Of(SelectableState state) const;
};
VORLAN_DESCRIBE(ColorBlock, (), (normal, highlighted, pressed, selected, disabled, fadeDuration))

class Selectable;

// Where keys and sticks go from a control. Without a neighbour they go to the nearest control that way.
struct Neighbours {
    Ref<Selectable> left, right, up, down;
};
VORLAN_DESCRIBE(Neighbours, (), (left, right, up, down))

// Something on a canvas that players can press or select. The event system calls its hooks.
class Selectable : public Component {
public:
    bool interactable = true;
    bool isVetoed = false;          // closed for a while by somebody else, whatever `interactable` says
    bool takesKeys = true;          // else only pointers reach it, as what lies over a match
    bool isAwaited = false;         // it can be used soon, and the selection waits on it
    double appearedAt = -INFINITY;  // where something else was: whoever presses there at once can't mean it
    SelectableTransition transition = SelectableTransition::ColorTint;
    Ref<Graphic> targetGraphic;
    ColorBlock colors;
    Neighbours neighbours;

    bool IsInteractable() const;  // and all groups above it allow it
    bool MayBeSelected() const;   // also while it is awaited
    SelectableState State() const;
    void Select();

protected:
    virtual void DoStateTransition(SelectableState state, bool instant);  // shows it

    virtual void OnPointerEnter() {}
    virtual void OnPointerExit() {}
    virtual void OnPress(glm::vec2) {}  // at a place of the screen
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
    virtual void OnClick() {}  // pressed and let go, or chosen by a key
    // A step by key, maybe of several while it is held. True keeps it from moving the selection.
    virtual bool OnMove(glm::vec2 /*way*/, bool /*isHeldOn*/) { return false; }
    virtual bool OnGoBack() { return false; }  // true when that has only led out of the control itself

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    friend class EventSystem;
    bool isHovered = false;
    bool isPressed = false;
    SelectableState shownState = SelectableState::Normal;
};

void HaveJustAppeared(const SceneObject& controls);  // all of them in there, see `appearedAt`

}  // namespace vorlan
