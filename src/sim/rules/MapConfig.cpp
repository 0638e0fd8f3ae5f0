/*
 * Draws random positions from a map's point sets through the frame's RandomInt.
 */
#include "sim/rules/MapConfig.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

static FixedVector2 GetRandomPoint(Frame& frame, const PointsData& points) {
    // Needs at least one point, since an empty set has no valid index.
    return points.Points[size_t(frame.RandomInt(0, int32_t(points.Points.size())))].Position;
}

FixedVector2 GetRandomPatrolPoint(Frame& frame, const MapConfig& map) {
    return GetRandomPoint(frame, *map.PatrolPoints.Instance());
}

FixedVector2 GetRandomItemSpawnPoint(Frame& frame, const MapConfig& map) {
    return GetRandomPoint(frame, *map.ItemSpawnPoints.Instance());
}

}  // namespace vorlan::sim
