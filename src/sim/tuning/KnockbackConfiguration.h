#pragma once

#include "sim/kernel/Fixed.h"
#include "sim/kernel/SimAsset.h"

namespace vorlan::sim {

// How far hits send and how long they hold, one for the whole match. The dividers must not be 0.
struct KnockbackConfiguration : SimAsset {
    Fixed CurrentDamageDivider = 0;  // divides the defender's percentage
    Fixed AttackDamageDivider = 0;   // divides the percentage times the hit's damage
    Fixed GlobalScaling = 0;
    Fixed GloballAdd = 0;
    Fixed WeightDivideOn = 0;
    Fixed WeightAdd = 0;  // added to the defender's weight
    float FreezeFramesBase = 0;
    float FreezeFramesPerDamage = 0;
    Fixed StunnedFramesPerPower = 0;
    Fixed VelocityPerPower = 0;
    Fixed DragBase = 0;
    Fixed DragPerVelocity = 0;
    Fixed VelocityOnBounceMultiplier = 0;
    Fixed ShieldStunBase = 0;
    Fixed ShieldStunPerDamage = 0;
    Fixed MaximumDIAngle = 0;  // degrees that the defender's stick can turn a launch
};
VORLAN_DESCRIBE(KnockbackConfiguration, (SimAsset),
    (CurrentDamageDivider, AttackDamageDivider, GlobalScaling, GloballAdd, WeightDivideOn, WeightAdd, FreezeFramesBase,
        FreezeFramesPerDamage, StunnedFramesPerPower, VelocityPerPower, DragBase, DragPerVelocity,
        VelocityOnBounceMultiplier, ShieldStunBase, ShieldStunPerDamage, MaximumDIAngle))

}  // namespace vorlan::sim
