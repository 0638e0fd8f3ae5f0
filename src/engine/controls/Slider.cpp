/*
 * Turns drags, presses and key steps into a value between two limits and places the fill and the
 * handle by it. Input goes through SetValue, which rounds, clamps, shows and then notifies.
 * OnFrame compares the part shown with the current one, so limits or a value written directly are
 * shown on the next frame, without notice to listeners.
 */
#include "engine/controls/Slider.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(Slider, Selectable, (value, minValue, maxValue, wholeNumbers, fill, handle, onValueChanged), ())

void Slider::SetValue(float newValue, bool notifies) {
    if (wholeNumbers) newValue = std::round(newValue);
    // The limits may be given in reverse, and std::clamp needs the lower one first.
    newValue = std::clamp(newValue, std::min(minValue, maxValue), std::max(minValue, maxValue));
    if (newValue == value) return;
    value = newValue;
    Show();
    if (notifies) onValueChanged.Invoke(value);
}

float Slider::NormalizedValue() const {
    return maxValue == minValue ? 0 : std::clamp((value - minValue) / (maxValue - minValue), 0.0f, 1.0f);
}

void Slider::Show() {
    const float part = shownPart = NormalizedValue();
    if (fill) fill->anchorMax.x = part;
    if (handle) handle->anchorMin.x = handle->anchorMax.x = part;
}

void Slider::OnEnable() {
    Selectable::OnEnable();
    Show();
}

void Slider::OnFrame() {
    Selectable::OnFrame();
    if (shownPart != NormalizedValue()) Show();  // a limit has changed
}

// Along the rectangle that the handle moves in.
float Slider::PartAt(glm::vec2 place) const {
    // Without a handle the slider's own rectangle is the rail.
    const SceneObject* rail = handle ? handle->Object().Parent() : &Object();
    const Rectangle* rectangle = rail ? rail->GetRectangle() : nullptr;
    if (!rectangle || rectangle->Size().x <= 0) return 0;
    const float x = rail->transform.ToLocal(glm::vec3(place, 0)).x;
    return std::clamp((x - rectangle->Min().x) / rectangle->Size().x, 0.0f, 1.0f);
}

void Slider::OnDrag(const Drag& drag) {
    if (IsInteractable()) SetNormalizedValue(PartAt(drag.place));
}

// Whoever holds the stick to a slider's end stays there.
bool Slider::OnMove(glm::vec2 way, bool isHeldOn) {
    if (way.x == 0) return false;
    const float range = maxValue - minValue;
    const float step = wholeNumbers ? std::max(1.0f, std::round(std::abs(range) / 20)) : range / 20;
    const float before = value;
    // Multiplying by the range makes right lead to maxValue even if that is the smaller one. From
    // 0 to 100 in whole numbers a step is 5.
    SetValue(value + std::copysign(step, way.x * range));
    return isHeldOn || value != before;
}

}  // namespace vorlan
