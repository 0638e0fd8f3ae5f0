#pragma once

#include <glm/glm.hpp>

namespace vorlan {

class DeveloperGui;

// Between two places of the match, over its picture.
void DrawLine(DeveloperGui& gui, glm::vec2 from, glm::vec2 to, glm::vec4 colour);

}  // namespace vorlan
