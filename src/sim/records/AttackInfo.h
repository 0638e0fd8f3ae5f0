/*
 * Holds what one hit of an attack deals and whether the current box can hit. The closing assertion
 * rejects padding in the hit record, so equal hits have equal bytes.
 */
#pragma once

#include "sim/kernel/Described.h"

#include <type_traits>

namespace vorlan::sim {

// The zero value is enabled, so a zeroed phase reads as able to hit.
enum class AttackPhase : int32_t {
    enabled,  // the current box can hit
    disabled,
};
VORLAN_DESCRIBE_ENUM(AttackPhase, enabled, disabled)

// What a hit of an attack does.
struct AttackInfo {
    Fixed Damage;
    Bool32 GatherSpecialAbility;
    Fixed KnockbackScale;
    Fixed KnockbackBase;
    Fixed KnockbackSet;
    Fixed KnockBackDegree;
    Bool32 KnockBackFacingOnLocation;
    Bool32 NoFreezeFrames;
    Bool32 NoKnockBack;
    Fixed ShieldMultiplier;
    Fixed AttackShieldMultiplier;
};
VORLAN_DESCRIBE(AttackInfo, (),
    (Damage, GatherSpecialAbility, KnockbackScale, KnockbackBase, KnockbackSet, KnockBackDegree,
        KnockBackFacingOnLocation, NoFreezeFrames, NoKnockBack, ShieldMultiplier, AttackShieldMultiplier))
static_assert(std::has_unique_object_representations_v<AttackInfo>);

}  // namespace vorlan::sim
