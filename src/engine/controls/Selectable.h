#pragma once

#include "engine/canvas/Canvas.h"

namespace vorlan {

enum class SelectableState { Normal, Highlighted, Pressed, Selected, Disabled };

// What a control's graphic is coloured with on top of its own colour.
struct ColorBlock {
    glm::vec4 normal{1};
    glm::vec4 highlighted{1.15f, 1.15f, 1.15f, 1};
    glm::vec4 pressed{0.75f, 0.75f, 0.75f, 1};
    glm::vec4 selected{1};
    glm::vec4 disabled{0.6f, 0.6f, 0.6f, 0.6f};
    float fadeDuration = 0.1f;
};
VORLAN_DESCRIBE(ColorBlock, (), (normal, highlighted, pressed, selected, disabled, fadeDuration))

// Something on a canvas that players can press or select. The event system calls its hooks.
class Selectable : public Component {
public:
    bool interactable = true;
    Ref<Graphic> targetGraphic;
    ColorBlock colors;

    bool IsInteractable() const;  // and all groups above it allow it
    SelectableState State() const;
    void Select();

protected:
    virtual void OnPointerEnter() {}
    virtual void OnPointerExit() {}
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
    virtual void OnClick() {}  // pressed and let go, or chosen by a key

    void OnFrame() override;
    void OnDisable() override;

private:
    friend class EventSystem;
    bool isHovered = false;
    bool isPressed = false;
};

}  // namespace vorlan
