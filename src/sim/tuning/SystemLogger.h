#pragma once

#include "sim/kernel/SimAsset.h"

namespace vorlan::sim {

// What the simulation tells about itself while it runs. Never changes what happens.
struct SystemLogger : SimAsset {
    bool CharacterSystem = false;  // draws the rays of the collision
    bool ItemSystem = false;       // logs what becomes of items
    bool SurvivalSystem = false;   // logs the waves
};
VORLAN_DESCRIBE(SystemLogger, (SimAsset), (CharacterSystem, ItemSystem, SurvivalSystem))

}  // namespace vorlan::sim
