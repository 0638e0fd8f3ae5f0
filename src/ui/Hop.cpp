/*
 * Moves the rectangle up and down along a parabola by the unscaled clock, from the height it had
 * when it was created.
 */
#include "ui/Hop.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(Hop, Component, (height, duration, pause, delay), ())

void Hop::OnCreate() { ground = Object().GetRectangle()->anchoredPosition.y; }

void Hop::OnFrame() {
    const double time = std::fmod(std::max(Time().unscaledElapsed - delay, 0.0), double(duration + pause));
    const float way = std::min(float(time) / duration, 1.0f);
    // At a height of 16, a quarter of the way gives 12 and half of it 16. During the pause the way
    // stays 1, which gives the ground.
    Object().GetRectangle()->anchoredPosition.y = ground + 4 * height * way * (1 - way);
}

}  // namespace vorlan
