/*
 * Widens the rectangle by the display's insets, converted to canvas units, and moves it to cover
 * them, again in each late frame because they may change.
 */
#include "ui/Ground.h"

#include "engine/canvas/Canvas.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(Ground, Component, (), ())

void Ground::Fit() {
    Rectangle* rectangle = Object().GetRectangle();
    const Canvas* canvas = Canvas::Of(Object());
    if (!rectangle || !canvas) return;
    const Screen::Insets& insets = Engine::Current().screen.insets;
    const glm::vec2 low = glm::vec2(insets.left, insets.bottom) / canvas->Scale();
    const glm::vec2 high = glm::vec2(insets.right, insets.top) / canvas->Scale();
    rectangle->sizeDelta = low + high;
    // With 40 on the left, none on the right and the pivot at 0.5, x is -20: half of the added 40
    // would else stick out on the right.
    rectangle->anchoredPosition = glm::vec3(glm::mix(-low, high, rectangle->pivot), 0);
}

}  // namespace vorlan
