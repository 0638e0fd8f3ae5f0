#include "engine/controls/Selectable.h"

#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(Selectable, Component, (interactable, targetGraphic, colors), ())

bool Selectable::IsInteractable() const {
    return interactable && IsActiveAndEnabled() && CanvasGroup::IsInteractable(Object());
}

SelectableState Selectable::State() const {
    if (!IsInteractable()) return SelectableState::Disabled;
    if (isPressed) return SelectableState::Pressed;
    if (EventSystem::Current().Selected() == this) return SelectableState::Selected;
    return isHovered ? SelectableState::Highlighted : SelectableState::Normal;
}

void Selectable::Select() { EventSystem::Current().Select(this); }

static glm::vec4 TintOf(SelectableState state, const ColorBlock& colors) {
    switch (state) {
        case SelectableState::Normal:
            return colors.normal;
        case SelectableState::Highlighted:
            return colors.highlighted;
        case SelectableState::Pressed:
            return colors.pressed;
        case SelectableState::Selected:
            return colors.selected;
        case SelectableState::Disabled:
            return colors.disabled;
    }
    return colors.normal;
}

void Selectable::OnFrame() {
    if (!targetGraphic) return;
    const float part = colors.fadeDuration > 0 ? std::min(Time().unscaledDelta / colors.fadeDuration, 1.0f) : 1;
    targetGraphic->tint = glm::mix(targetGraphic->tint, TintOf(State(), colors), part);
}

void Selectable::OnDisable() {
    isHovered = isPressed = false;
    if (EventSystem::Current().Selected() == this) EventSystem::Current().Select(nullptr);
}

}  // namespace vorlan
