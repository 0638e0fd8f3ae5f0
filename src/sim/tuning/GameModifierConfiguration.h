#pragma once

#include "sim/kernel/Fixed.h"
#include "sim/kernel/SimAsset.h"

namespace vorlan::sim {

// How far modifiers can go together. A cap of 0 stops every character that carries one.
struct GameModifierConfiguration : SimAsset {
    Fixed MaxSizeMultiplier = 0;
    Fixed MaxSpeedMultiplier = 0;
    Fixed MaxWeightMultiplier = 0;
};
VORLAN_DESCRIBE(GameModifierConfiguration, (SimAsset), (MaxSizeMultiplier, MaxSpeedMultiplier, MaxWeightMultiplier))

}  // namespace vorlan::sim
