/*
 * Switches a control between its focused and its ordinary look. Pointer events and recolouring all
 * end in OnFocusChange, which applies the whole look.
 */
#include "ui/SelectableTransitionVisibility.h"

#include "app/OptionalParts.h"
#include "engine/controls/EventSystem.h"

namespace vorlan {

void SelectableTransitionVisibility::OnFocusChange(bool focus) {
    hasFocus = focus;
    const bool resizes = OnFocusChangeSize && OnFocusSizeWrapper;
    // Taken once, before the first change: a second focus would otherwise record the enlarged
    // scale, and the control would never shrink back.
    if (resizes && !initialScale) initialScale = OnFocusSizeWrapper->transform.LocalScale();
    SetShown(OnFocus, focus);
    for (const Ref<SceneObject>& element : OnFocusElements) SetShown(element, focus);
    SetShown(OnFocusLeft, !focus);
    for (auto& element : OnFocusTextElements) element.SetSelected(focus);
    for (auto& element : OnFocusGraphicsElements) element.SetSelected(focus);
    if (resizes) OnFocusSizeWrapper->transform.SetLocalScale(focus ? OnFocusScale : *initialScale);
    onHoverEvent.Invoke(focus);
}

void SelectableTransitionVisibility::OnPointerEnter(const Selectable& control) {
    if (OnHover && control.IsInteractable()) OnFocusChange(true);
}

void SelectableTransitionVisibility::OnPointerExit(const Selectable& control) {
    // The control that is still selected keeps its look when the mouse leaves it.
    const bool isSelected = EventSystem::Current().Selected() == &control;
    if (OnHover && control.IsInteractable() && !isSelected) OnFocusChange(false);
}

// Takes the present colours as the ordinary ones, then applies the current state again, which also
// invokes onHoverEvent.
void SelectableTransitionVisibility::UpdateFocusLeftColors() {
    for (auto& element : OnFocusTextElements)
        if (element.TextElement) element.unselected.UpdateUnselected(*element.TextElement);
    for (auto& element : OnFocusGraphicsElements)
        if (element.GraphicsElement) element.unselected.UpdateUnselected(*element.GraphicsElement);
    OnFocusChange(hasFocus);
}

}  // namespace vorlan
