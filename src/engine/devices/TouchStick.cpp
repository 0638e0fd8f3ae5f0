/*
 * Turns one finger on the screen into a direction. Each frame OnFrame() looks for the finger it
 * follows, or takes a new one that touches the rectangle, and Move() passes changes on to the knob
 * and the listeners.
 */
#include "engine/devices/TouchStick.h"

#include "engine/devices/Devices.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(TouchStick, Component, (knob, range), ())

void TouchStick::OnFrame() {
    const Rectangle* area = Object().GetRectangle();
    if (!area) return;
    const TouchPoint* touch = nullptr;
    for (const TouchPoint& each : Devices::Current().Touches()) {
        const bool isKnown =
            finger == each.finger && !each.isNew;  // phones give a number anew once its finger has left
        const bool isOurs = isKnown || (!finger && area->Contains(each.position));
        if (isOurs && !touch) touch = &each;
    }
    if (!touch) {
        finger.reset();
        return Move({0, 0});
    }
    finger = touch->finger;
    // With a range of 100, a finger 50 units to the right gives 0.5; one at 300 gives 3, which is
    // shortened to 1 and keeps its direction.
    glm::vec2 way = glm::vec2(Object().transform.ToLocal(glm::vec3(touch->position, 0))) / range;
    Move(way / std::max(1.0f, glm::length(way)));
}

// Hidden under a thumb, it lets go.
void TouchStick::OnDisable() {
    finger.reset();
    Move({0, 0});
}

void TouchStick::Move(glm::vec2 position) {
    if (value == position) return;
    value = position;
    if (knob) knob->anchoredPosition = glm::vec3(value * range, 0);
    PositionChanged.Call(value);
}

}  // namespace vorlan
