#pragma once

#include "sim/kernel/SimBody.h"

#include <glm/glm.hpp>

// Places of the simulation as the scene has them: units are the same, and turns go from radians to degrees.
namespace vorlan {

inline glm::vec2 ToView(sim::FixedVector2 vector) { return {vector.X.ToFloat(), vector.Y.ToFloat()}; }
inline glm::vec3 PositionOf(const sim::SimTransform2D& transform) { return glm::vec3(ToView(transform.Position), 0); }
inline glm::vec3 EulerOf(const sim::SimTransform2D& transform) {
    return {0, 0, glm::degrees(transform.Rotation.ToFloat())};
}

}  // namespace vorlan
