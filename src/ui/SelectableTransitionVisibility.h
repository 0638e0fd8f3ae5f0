#pragma once

#include "engine/canvas/Label.h"
#include "engine/controls/Selectable.h"
#include "engine/objects/SceneEvent.h"

#include <optional>
#include <vector>

namespace vorlan {

// Something that has another colour while it is selected, and gets its own one back afterwards.
template <class Element>
class SelectableColour {
public:
    void SetSelected(Element& element, glm::vec4 selectedColour, bool isSelected) {
        if (isSelected && !unselected) unselected = element.colour;
        if (unselected) element.colour = isSelected ? selectedColour : *unselected;
    }
    void UpdateUnselected(const Element& element) { unselected = element.colour; }

private:
    std::optional<glm::vec4> unselected;
};

struct SelectableTransitionVisibilityTextElement {
    Ref<Label> TextElement;
    glm::vec4 SelectedTextColor{1};
    SelectableColour<Label> unselected;

    void SetSelected(bool value) {
        if (TextElement) unselected.SetSelected(*TextElement, SelectedTextColor, value);
    }
};
VORLAN_DESCRIBE(SelectableTransitionVisibilityTextElement, (), (TextElement, SelectedTextColor))

struct SelectableTransitionVisibilityGraphicElement {
    Ref<Graphic> GraphicsElement;
    glm::vec4 SelectedGraphicsColor{1};
    SelectableColour<Graphic> unselected;

    void SetSelected(bool value) {
        if (GraphicsElement) unselected.SetSelected(*GraphicsElement, SelectedGraphicsColor, value);
    }
};
VORLAN_DESCRIBE(SelectableTransitionVisibilityGraphicElement, (), (GraphicsElement, SelectedGraphicsColor))

// What a control shows while the player is on it, by key, stick or mouse.
struct SelectableTransitionVisibility {
    bool OnHover = true;  // the mouse counts too
    SceneEvent<bool> onHoverEvent;
    Ref<SceneObject> OnFocusLeft;  // shown in place of the next ones
    Ref<SceneObject> OnFocus;
    std::vector<Ref<SceneObject>> OnFocusElements;
    std::vector<SelectableTransitionVisibilityTextElement> OnFocusTextElements;
    std::vector<SelectableTransitionVisibilityGraphicElement> OnFocusGraphicsElements;
    bool OnFocusChangeSize = false;
    Ref<SceneObject> OnFocusSizeWrapper;
    glm::vec3 OnFocusScale{1};

    bool hasFocus = false;
    std::optional<glm::vec3> initialScale;

    void OnFocusChange(bool focus);
    void OnPointerEnter(const Selectable& control);  // whose own hooks hand these on
    void OnPointerExit(const Selectable& control);
    void UpdateFocusLeftColors();  // whoever has recoloured the elements calls it
};
VORLAN_DESCRIBE(SelectableTransitionVisibility, (),
    (OnHover, onHoverEvent, OnFocusLeft, OnFocus, OnFocusElements, OnFocusTextElements, OnFocusGraphicsElements,
        OnFocusChangeSize, OnFocusSizeWrapper, OnFocusScale))

}  // namespace vorlan
