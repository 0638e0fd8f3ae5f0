#pragma once

#include "sim/kernel/Described.h"
#include "sim/kernel/SimAsset.h"

#include <vector>

namespace vorlan::sim {

struct Point {
    FixedVector2 Position = {0, 0};
    int32_t faceDirection = 1;
};
VORLAN_DESCRIBE(Point, (), (Position, faceDirection))

// Places on an arena: where characters or items appear, or where bots patrol.
struct PointsData : SimAsset {
    std::vector<Point> Points;
};
VORLAN_DESCRIBE(PointsData, (SimAsset), (Points))

}  // namespace vorlan::sim
