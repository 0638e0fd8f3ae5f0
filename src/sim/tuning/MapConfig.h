#pragma once

#include "sim/kernel/SimCollider.h"
#include "sim/records/References.h"
#include "sim/tuning/PointsData.h"

namespace vorlan::sim {

// What an arena holds beside its solid shape.
struct MapConfig : SimAsset {
    AssetLink<SimMapAsset> Map;
    PointsDataLink SpawnPoints;
    EdgeGrabDataLink EdgeGrabData;
    PointsDataLink PatrolPoints;  // where bots wander
    PointsDataLink ItemSpawnPoints;
};
VORLAN_DESCRIBE(MapConfig, (SimAsset), (Map, SpawnPoints, EdgeGrabData, PatrolPoints, ItemSpawnPoints))

}  // namespace vorlan::sim
