/*
 * Widens its own rectangle by a share of what the enclosing menu screen measures beyond 1280,
 * counting at most 230 of it.
 */
#include "ui/WideShare.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"
#include "ui/MenuScreen.h"

#include <algorithm>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(WideShare, Component, (share), ())

void WideShare::Widen() {
    constexpr float Designed = 1280, Most = 230;
    const auto* screen = Object().GetComponentInParents<MenuScreen>();
    if (!screen) return;
    const float width = screen->Object().GetRectangle()->Size().x;
    const float more = share * std::clamp(width - Designed, 0.0f, Most);
    // Only the change since the last call is applied: a share of 0.2 adds 40 at 1480 and takes
    // them off again at 1280.
    Object().GetRectangle()->sizeDelta.x += more - std::exchange(added, more);
}

}  // namespace vorlan
