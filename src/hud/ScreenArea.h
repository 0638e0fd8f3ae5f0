#pragma once

#include "engine/drawing/Camera.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

// What a panel, or a body in the arena, takes of the screen.
struct ScreenArea {
    glm::vec2 low, high;

    explicit ScreenArea(const Rectangle& panel) : low(panel.WorldCorners()[0]), high(panel.WorldCorners()[2]) {}
    ScreenArea(const Camera& camera, glm::vec3 middle, glm::vec2 toLow, glm::vec2 toHigh)
        : low(camera.WorldToScreen(middle + glm::vec3(toLow, 0))),
          high(camera.WorldToScreen(middle + glm::vec3(toHigh, 0))) {}
    bool Touches(const ScreenArea& other) const {
        return low.x < other.high.x && high.x > other.low.x && low.y < other.high.y && high.y > other.low.y;
    }
};

}  // namespace vorlan
