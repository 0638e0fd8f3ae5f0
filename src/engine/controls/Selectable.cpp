/*
 * Works out how a control looks and whether it can be used. State is computed anew from the flags,
 * the canvas groups and the event system's selection; OnFrame compares it with the state shown
 * last and starts a fade only when they differ. The pointer flags are left to the event system,
 * which is a friend, and OnDisable clears them.
 */
#include "engine/controls/Selectable.h"

#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

#include <utility>

namespace vorlan {

VORLAN_COMPONENT(Selectable, Component, (interactable, takesKeys, transition, targetGraphic, colors, neighbours), ())

bool Selectable::IsInteractable() const {
    return interactable && !isVetoed && IsActiveAndEnabled() && CanvasGroup::IsInteractable(Object());
}

bool Selectable::MayBeSelected() const {
    // Waiting overrides `interactable` and the veto, but neither a disabled control nor a closed
    // group.
    return IsInteractable() || (isAwaited && IsActiveAndEnabled() && CanvasGroup::IsInteractable(Object()));
}

SelectableState Selectable::State() const {
    if (!interactable || isVetoed || !IsActiveAndEnabled()) return SelectableState::Disabled;
    if (!CanvasGroup::IsInteractable(Object())) return SelectableState::Normal;  // behind a popup it keeps its colours
    // The order decides: pressed outweighs selected, and selected outweighs hovered.
    if (isPressed) return SelectableState::Pressed;
    if (EventSystem::Current().Selected() == this) return SelectableState::Selected;
    return isHovered ? SelectableState::Highlighted : SelectableState::Normal;
}

void HaveJustAppeared(const SceneObject& controls) {
    for (Selectable* control : controls.GetComponentsInChildren<Selectable>())
        control->appearedAt = Engine::Current().time.unscaledElapsed;
}

void Selectable::Select() { EventSystem::Current().Select(this); }

glm::vec4 ColorBlock::Of(SelectableState state) const {
    switch (state) {
        case SelectableState::Normal:
            return normal;
        case SelectableState::Highlighted:
            return highlighted;
        case SelectableState::Pressed:
            return pressed;
        case SelectableState::Selected:
            return selected;
        case SelectableState::Disabled:
            return disabled;
    }
    return normal;
}

void Selectable::DoStateTransition(SelectableState state, bool instant) {
    if (transition != SelectableTransition::ColorTint || !targetGraphic) return;
    targetGraphic->CrossFade(colors.Of(state), instant ? 0 : colors.fadeDuration);
}

void Selectable::OnEnable() {
    // At once, without a fade, so that it doesn't appear in the colours from before.
    shownState = State();
    DoStateTransition(shownState, true);
}

void Selectable::OnFrame() {
    const SelectableState state = State();
    if (std::exchange(shownState, state) != state) DoStateTransition(state, false);
}

void Selectable::OnDisable() {
    // Else a control hidden under a finger would come back looking pressed.
    isHovered = isPressed = false;
    if (EventSystem::Current().Selected() == this) EventSystem::Current().Select(nullptr);
}

}  // namespace vorlan
