/*
 * Names the four directions, with None beside them, and turns each into its constant vector.
 */
#pragma once

#include "sim/kernel/Described.h"

namespace vorlan::sim {

enum class Direction : int32_t { None, Up, Right, Down, Left };
VORLAN_DESCRIBE_ENUM(Direction, None, Up, Right, Down, Left)

constexpr FixedVector2 ToVector2(Direction direction) {
    switch (direction) {
        case Direction::Up:
            return FixedVector2::Up();
        case Direction::Right:
            return FixedVector2::Right();
        case Direction::Down:
            return FixedVector2::Down();
        case Direction::Left:
            return FixedVector2::Left();
        // None ends up here, as does a number outside the enum, so the result is defined for any
        // input.
        default:
            return FixedVector2::Zero();
    }
}

}  // namespace vorlan::sim
