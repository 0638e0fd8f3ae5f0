#pragma once

#include "sim/kernel/Described.h"
#include "sim/kernel/Plain.h"

#include <type_traits>

namespace vorlan::sim {

struct BoxCorners {
    FixedVector2 TopLeft;
    FixedVector2 BottomLeft;
    FixedVector2 TopRight;
    FixedVector2 BottomRight;

    static constexpr int32_t HashSeed = 479;
};
VORLAN_DESCRIBE(BoxCorners, (), (TopLeft, BottomLeft, TopRight, BottomRight))
static_assert(std::has_unique_object_representations_v<BoxCorners>);

// The corners of the box around `center` with this half size, made smaller by the skin on every side.
constexpr BoxCorners CalculateBorderPoints(FixedVector2 center, FixedVector2 extends, Fixed skinWidth) {
    Fixed x = extends.X - skinWidth, y = extends.Y - skinWidth;
    return {.TopLeft = {center.X - x, center.Y + y},
        .BottomLeft = {center.X - x, center.Y - y},
        .TopRight = {center.X + x, center.Y + y},
        .BottomRight = {center.X + x, center.Y - y}};
}

// Two corners and what lies between them.
struct BoxCornersResult {
    Fixed Distance;
    FixedVector2 PointOne;
    FixedVector2 PointTwo;
};

// The closest corners of two boxes. Edges don't count.
BoxCornersResult CalculateShortestDistance(const BoxCorners& one, const BoxCorners& two);

// A fan of parallel rays along one side of a box.
struct RayInfo {
    int32_t RayCount;
    FixedVector2 RaySpacing;  // from one ray's origin to the next

    static constexpr int32_t HashSeed = 467;
};
VORLAN_DESCRIBE(RayInfo, (), (RayCount, RaySpacing))
static_assert(std::has_unique_object_representations_v<RayInfo>);

struct ControllerInfo {
    BoxCorners RaycastOrigins;  // of the body's box without its skin
    RayInfo Horizontal;         // cast sideways
    RayInfo Vertical;           // cast up or down
    Fixed Gravity;              // units per second squared, never above 0
    Fixed MaxGroundJumpVelocity;
    Fixed MinGroundJumpVelocity;  // of a short hop
    Fixed AirJumpVelocity;

    static constexpr int32_t HashSeed = 487;
};
VORLAN_DESCRIBE(ControllerInfo, (),
    (RaycastOrigins, Horizontal, Vertical, Gravity, MaxGroundJumpVelocity, MinGroundJumpVelocity, AirJumpVelocity))
static_assert(std::has_unique_object_representations_v<ControllerInfo>);

// The nearest hit of a ray; all zero when it hits nothing.
struct HitInfo {
    Bool32 found;
    Fixed distance;
    FixedVector2 normal;
    FixedVector2 position;
    int32_t layer;

    static constexpr int32_t HashSeed = 491;
};
VORLAN_DESCRIBE(HitInfo, (), (found, distance, normal, position, layer))

}  // namespace vorlan::sim
