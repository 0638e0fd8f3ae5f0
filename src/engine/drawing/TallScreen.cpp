/*
 * Widens the angle of view for scenes on screens narrower than 16:9.
 */
#include "engine/drawing/TallScreen.h"

#include "engine/objects/Engine.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

// Its width over its height, beside that of 16:9.
static float Width() {
    const Screen& screen = Engine::Current().screen;
    return 9.0f / 16 * float(screen.width) / float(std::max(screen.height, 1));
}

// On 4:3, Width gives 0.75 and this 1.33; the floor of 0.1 caps it at 10.
float HowMuchTaller() { return std::max(1 / std::max(Width(), 0.1f), 1.0f); }

float ForTallScreen(float fieldOfView) {
    return glm::degrees(2 * std::atan(std::tan(glm::radians(fieldOfView) / 2) * HowMuchTaller()));
}

}  // namespace vorlan
