/*
 * Tells whether a cover hides the whole screen, which lets the renderer leave out the cameras that
 * would draw behind it. IsClosed first looks for anything that makes the cover see-through and
 * then compares its corners with the screen. It keeps nothing between calls, so the answer holds
 * for that moment alone.
 */
#include "engine/drawing/SceneCover.h"

#include "engine/canvas/Canvas.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(SceneCover, Component, (), ())

bool SceneCover::IsClosed() const {
    // Starts at the cover itself, and a single faded group on the way up is enough: at an alpha of
    // 0.9 the scene would still shine through.
    for (const SceneObject* above = &Object(); above; above = above->Parent()) {
        const auto* group = above->GetComponent<CanvasGroup>();
        if (group && group->alpha < 1) return false;
    }
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle) return false;
    const auto corners = rectangle->WorldCorners();
    const Screen& screen = Engine::Current().screen;
    constexpr float Rounding = 0.5f;  // of a pixel
    // Half a pixel may be missing on each side: on a screen 1920 wide, a right edge at 1919.6
    // still closes it and one at 1919.4 doesn't.
    return corners[0].x < Rounding && corners[0].y < Rounding && corners[2].x > float(screen.width) - Rounding &&
           corners[2].y > float(screen.height) - Rounding;
}

}  // namespace vorlan
