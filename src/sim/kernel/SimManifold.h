#pragma once

#include "sim/kernel/SimCollider.h"

namespace vorlan::sim {

// How a shape touches another one that it overlaps.
struct SimManifold {
    FixedVector2 Point;   // in the middle of what they share
    FixedVector2 Normal;  // the shortest way out for the first of the two
    Fixed Penetration;    // how long that is

    static SimManifold Of(FixedVector2 position, const SimShapeConfig& shape, FixedVector2 otherPosition,
        const SimShapeConfig& otherShape);
    static SimManifold Of(FixedVector2 position, const SimShapeConfig& shape, const SimStaticCollider& collider);
};

}  // namespace vorlan::sim
