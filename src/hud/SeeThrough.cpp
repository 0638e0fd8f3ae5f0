/*
 * Moves the alpha of the object's group a step per frame towards a goal that is chosen anew each
 * time.
 */
#include "hud/SeeThrough.h"

#include "engine/canvas/Canvas.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "hud/FightersBehind.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(SeeThrough, Component, (fadedAlpha, fadeSeconds), ())

void SeeThrough::OnFrame() {
    auto* group = Object().GetComponent<CanvasGroup>();
    if (!group) return;
    // With 0.3 and 0.15 the alpha covers the 0.7 between 1 and 0.3 in 0.15 seconds.
    const float step = Time().delta * (1 - fadedAlpha) / fadeSeconds;
    const float goal = !isWanted ? 0 : FightersBehind(*Object().GetRectangle()) > 0 ? fadedAlpha : 1;
    group->alpha += std::clamp(goal - group->alpha, -step, step);
}

}  // namespace vorlan
