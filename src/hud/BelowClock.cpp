/*
 * Lowers its rectangle by the distance while the clock is active, except on mobile platforms.
 */
#include "hud/BelowClock.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"

namespace vorlan {

VORLAN_COMPONENT(BelowClock, Component, (clock, distance), ())

void BelowClock::OnCreate() { height = Object().GetRectangle()->anchoredPosition.y; }

void BelowClock::OnFrame() {
    if (Platform::Current().isMobile) return;
    // Counted from the height at creation, or it would sink further with each frame.
    Object().GetRectangle()->anchoredPosition.y = height - (clock && clock->IsActive() ? distance : 0);
}

}  // namespace vorlan
