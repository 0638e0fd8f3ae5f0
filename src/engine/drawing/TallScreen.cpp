#include "engine/drawing/TallScreen.h"

#include "engine/objects/Engine.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

float HowMuchTaller() {
    const Screen& screen = Engine::Current().screen;
    return std::max(16.0f / 9 * float(screen.height) / float(std::max(screen.width, 1)), 1.0f);
}

float ForTallScreen(float fieldOfView) {
    return glm::degrees(2 * std::atan(std::tan(glm::radians(fieldOfView) / 2) * HowMuchTaller()));
}

}  // namespace vorlan
