#pragma once

#include <glm/glm.hpp>

#include <vector>

namespace vorlan {

class Camera;

// From where the camera sees nobody behind what lies over the lower part of an arena, as thumbs do: it looks from further
// down, and from further away where others would leave the picture at its top.
glm::vec3 LiftOverThumbs(
    glm::vec3 eye, float pitch, float furthest, const Camera& camera, const std::vector<glm::vec2>& fighters);

}  // namespace vorlan
