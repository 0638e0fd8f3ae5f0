#pragma once

#include "sim/frame/PointsData.h"
#include "sim/frame/References.h"
#include "sim/kernel/SimCollider.h"

namespace vorlan::sim {

class Frame;

// What an arena holds beside its solid shape.
struct MapConfig : SimAsset {
    AssetLink<SimMapAsset> Map;
    PointsDataLink SpawnPoints;
    EdgeGrabDataLink EdgeGrabData;
    PointsDataLink PatrolPoints;  // where bots wander
    PointsDataLink ItemSpawnPoints;
};
VORLAN_DESCRIBE(MapConfig, (SimAsset), (Map, SpawnPoints, EdgeGrabData, PatrolPoints, ItemSpawnPoints))

FixedVector2 GetRandomPatrolPoint(Frame& frame, const MapConfig& map);
FixedVector2 GetRandomItemSpawnPoint(Frame& frame, const MapConfig& map);

}  // namespace vorlan::sim
