#pragma once

#include <glm/glm.hpp>

// Small sums for things that move on the screen.
namespace vorlan {

// A step towards the target that neither overshoots nor jerks: it arrives after about `smoothTime` seconds. The velocity
// is kept from call to call.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds);
glm::vec3 SmoothDamp(glm::vec3 current, glm::vec3 target, glm::vec3& velocity, float smoothTime, float seconds);

float MoveTowards(float current, float target, float most);

float PerlinNoise(float x, float y);  // 0..1

}  // namespace vorlan
