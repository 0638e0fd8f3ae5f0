#pragma once

#include <glm/glm.hpp>

namespace vorlan {

// Corners of what is seen of a fighter, from his middle: below his feet, and above the arrow over him.
constexpr glm::vec2 FighterFeet(-0.7f, -0.9f), FighterArrow(0.7f, 1.55f);

}  // namespace vorlan
