#pragma once

#include "sim/kernel/Described.h"

namespace vorlan::sim {

// What a charge adds: percent a second while it is held, factors once it is released.
struct ChargeMultipliers {
    Fixed damageMultiplier;
    Fixed velocityMultiplier;
    Fixed movementMultiplier;
    Fixed sizeMultiplier;
};
VORLAN_DESCRIBE(ChargeMultipliers, (), (damageMultiplier, velocityMultiplier, movementMultiplier, sizeMultiplier))

struct CharacterChargeData {
    Bool32 ActiveCharge;
    int32_t MaxSecondsCharging;
    ChargeMultipliers Multipliers;
};
VORLAN_DESCRIBE(CharacterChargeData, (), (ActiveCharge, MaxSecondsCharging, Multipliers))

}  // namespace vorlan::sim
