#pragma once

#include "sim/kernel/Fixed.h"
#include "sim/kernel/SimAsset.h"

namespace vorlan::sim {

enum class PlayerAttributeType : int32_t {
    FlatFlat,        // the points add to the base
    ScalingFlat,     // the base is scaled, the points add to it
    ScalingScaling,  // the points move the base's factor
};
VORLAN_DESCRIBE_ENUM(PlayerAttributeType, FlatFlat, ScalingFlat, ScalingScaling)

// What attribute points make of a value of the game data.
struct PlayerAttributeConfiguration {
    PlayerAttributeType type = PlayerAttributeType::FlatFlat;
    Fixed baseValue = 0;       // without points
    Fixed maxPointsValue = 0;  // with all points

    Fixed Calculate(Fixed base, Fixed points, Fixed maxPoints) const;
};
VORLAN_DESCRIBE(PlayerAttributeConfiguration, (), (type, baseValue, maxPointsValue))

struct PlayerAttributesAttackConfiguration {
    PlayerAttributeConfiguration Damage;  // one for all kinds of attacks
    PlayerAttributeConfiguration CooldownReduction;
    PlayerAttributeConfiguration ShieldMultiplier;
};
VORLAN_DESCRIBE(PlayerAttributesAttackConfiguration, (), (Damage, CooldownReduction, ShieldMultiplier))

struct PlayerAttributesDefenceConfiguration {
    PlayerAttributeConfiguration Damage;
    PlayerAttributeConfiguration Weight;
    PlayerAttributeConfiguration ShieldStrength;
    PlayerAttributeConfiguration ShieldFade;
    PlayerAttributeConfiguration ShieldRecovery;
};
VORLAN_DESCRIBE(PlayerAttributesDefenceConfiguration, (), (Damage, Weight, ShieldStrength, ShieldFade, ShieldRecovery))

struct PlayerAttributesAgilityConfiguration {
    PlayerAttributeConfiguration GroundSpeed;
    PlayerAttributeConfiguration AirSpeed;
    PlayerAttributeConfiguration AirAcceleration;
    PlayerAttributeConfiguration AirDodgeSpeed;
    PlayerAttributeConfiguration JumpHeight;
    PlayerAttributeConfiguration JumpAirHeight;
    PlayerAttributeConfiguration Gravity;
    PlayerAttributeConfiguration MaxFallingSpeed;
    PlayerAttributeConfiguration LandLagReduction;
};
VORLAN_DESCRIBE(PlayerAttributesAgilityConfiguration, (),
    (GroundSpeed, AirSpeed, AirAcceleration, AirDodgeSpeed, JumpHeight, JumpAirHeight, Gravity, MaxFallingSpeed,
        LandLagReduction))

struct PlayerAttributesConfiguration : SimAsset {
    Fixed MaxPoints = 100;                   // more points count as this many; must not be 0
    bool ShowLevelsOnLoadingScreen = false;  // and the powers
    PlayerAttributesAttackConfiguration Attack;
    PlayerAttributesDefenceConfiguration Defence;
    PlayerAttributesAgilityConfiguration Agility;
};
VORLAN_DESCRIBE(
    PlayerAttributesConfiguration, (SimAsset), (MaxPoints, ShowLevelsOnLoadingScreen, Attack, Defence, Agility))

}  // namespace vorlan::sim
