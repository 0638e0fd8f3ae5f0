/*
 * Moves a knob and fades a graphic between off, 0, and on, 1. Enabling jumps to the state of the
 * toggle beside it; later changes are followed frame by frame.
 */
#include "ui/SwitchKnob.h"

#include "engine/controls/Toggle.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(SwitchKnob, Component, (knob, onGraphic, reach), ())

void SwitchKnob::OnEnable() {
    const auto* toggle = Object().GetComponent<Toggle>();
    Show(toggle && toggle->isOn);
}

void SwitchKnob::OnFrame() {
    const auto* toggle = Object().GetComponent<Toggle>();
    if (!toggle) return;
    constexpr float Seconds = 0.12f;
    // A whole change takes 0.12 unscaled seconds: a frame of 0.03 makes a step of 0.25.
    if (shownPart != float(toggle->isOn)) Show(MoveTowards(shownPart, toggle->isOn, Time().unscaledDelta / Seconds));
}

void SwitchKnob::Show(float part) {
    shownPart = part;
    if (knob) knob->anchoredPosition.x = glm::mix(-reach, reach, part);
    if (onGraphic) onGraphic->colour.a = part;
}

}  // namespace vorlan
