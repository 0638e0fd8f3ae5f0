#pragma once

#include <glm/glm.hpp>

// Chance for what players see and hear. The simulation has its own.
namespace vorlan {

int RandomInt(int min, int maxExclusive);
float RandomFloat(float min, float max);
glm::vec2 RandomInCircle();  // of radius 1
glm::vec3 RandomInSphere();

}  // namespace vorlan
