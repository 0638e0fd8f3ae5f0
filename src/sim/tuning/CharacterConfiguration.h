#pragma once

#include "sim/kernel/Described.h"
#include "sim/kernel/SimAsset.h"

namespace vorlan::sim {

struct CharacterAirDodgeConfiguration {
    Fixed Speed = 0;                 // units per second
    int32_t GravityAfterFrames = 0;  // also how much the dodge slows down sideways, in units per second squared
    Fixed DiagonalStrength = 0;      // part of the speed
    Fixed UpStrength = 0;            // part of the speed
};
VORLAN_DESCRIBE(CharacterAirDodgeConfiguration, (), (Speed, GravityAfterFrames, DiagonalStrength, UpStrength))

// What all characters of a match have in common.
struct CharacterConfiguration : SimAsset {
    CharacterAirDodgeConfiguration AirDodgeConfiguration;
};
VORLAN_DESCRIBE(CharacterConfiguration, (SimAsset), (AirDodgeConfiguration))

}  // namespace vorlan::sim
