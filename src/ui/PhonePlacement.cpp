/*
 * Moves its rectangle to another anchor and position once, on creation, and only on a mobile
 * platform; elsewhere the rectangle keeps the placement it has.
 */
#include "ui/PhonePlacement.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/platform/Platform.h"

namespace vorlan {

VORLAN_COMPONENT(PhonePlacement, Component, (anchor, anchoredPosition), ())

void PhonePlacement::OnCreate() {
    Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle || !Platform::Current().isMobile) return;
    rectangle->anchorMin = rectangle->anchorMax = rectangle->pivot = anchor;
    rectangle->anchoredPosition = anchoredPosition;
}

}  // namespace vorlan
