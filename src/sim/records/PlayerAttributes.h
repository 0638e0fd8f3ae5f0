/*
 * Defines the three groups of attribute points and the record that joins them. Each group is a
 * plain run of Fixed values followed by a description that lists the same fields, and generic code
 * walks that list instead of naming the members. A field left out of its description is therefore
 * passed over by the sums, averages and names built on it.
 */
#pragma once

#include "sim/kernel/Described.h"

#include <type_traits>

// The points that a player's progress brings into a match. They never act by themselves, see PlayerAttributeConfiguration.
namespace vorlan::sim {

struct PlayerAttackAttributes {
    Fixed DamageGround;
    Fixed DamageAir;
    Fixed DamageHeavy;
    Fixed DamageSpecial;
    Fixed DamageThrow;
    Fixed CooldownReduction;
    Fixed ShieldMultiplier;
};
// The order in this list is the order in which AsDictionary returns its entries.
VORLAN_DESCRIBE(PlayerAttackAttributes, (),
    (DamageGround, DamageAir, DamageHeavy, DamageSpecial, DamageThrow, CooldownReduction, ShieldMultiplier))

struct PlayerDefenceAttributes {
    // The five damage fields share their names with those of the attack group, so a name like
    // "damage_ground" is clear only together with its group.
    Fixed DamageGround;
    Fixed DamageAir;
    Fixed DamageHeavy;
    Fixed DamageSpecial;
    Fixed DamageThrow;
    Fixed Weight;
    Fixed ShieldStrength;
    Fixed ShieldFade;
    Fixed ShieldRecovery;
};
VORLAN_DESCRIBE(PlayerDefenceAttributes, (),
    (DamageGround, DamageAir, DamageHeavy, DamageSpecial, DamageThrow, Weight, ShieldStrength, ShieldFade,
        ShieldRecovery))

struct PlayerAgilityAttributes {
    Fixed GroundSpeed;
    Fixed AirSpeed;
    Fixed AirAcceleration;
    Fixed AirDodgeSpeed;
    Fixed JumpHeight;
    Fixed JumpAirHeight;
    Fixed Gravity;
    Fixed MaxFallingSpeed;
    Fixed LandLagReduction;
};
VORLAN_DESCRIBE(PlayerAgilityAttributes, (),
    (GroundSpeed, AirSpeed, AirAcceleration, AirDodgeSpeed, JumpHeight, JumpAirHeight, Gravity, MaxFallingSpeed,
        LandLagReduction))

struct PlayerAttributes {
    // AllAttributes and the operators fill these three by position. As the types differ, swapping
    // two members here stops those from compiling instead of mixing up the groups.
    PlayerAttackAttributes Attack;
    PlayerDefenceAttributes Defence;
    PlayerAgilityAttributes Agility;
};
VORLAN_DESCRIBE(PlayerAttributes, (), (Attack, Defence, Agility))
static_assert(std::has_unique_object_representations_v<PlayerAttributes>);

}  // namespace vorlan::sim
