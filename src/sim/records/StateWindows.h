#pragma once

#include "sim/records/FrameData.h"

// What holds during a window of a state's frames. A state lists its windows; the character carries a copy of the one
// of each kind that is in force, marked as active.
namespace vorlan::sim {

// Movement that the state dictates.
struct CharacterMovementStateInfo {
    sim::FrameData FrameData;
    FixedVector2 Velocity;
    Bool32 InfluenceX;  // the stick bends the sideways speed
    Bool32 FreeX;       // the stick alone decides it
    Bool32 FreeY;       // gravity and jumps as usual
    Bool32 Active;

    bool IsFullyActive(int32_t framesAlive) const { return Active && FrameData.Execute(framesAlive); }
};
VORLAN_DESCRIBE(CharacterMovementStateInfo, (), (FrameData, Velocity, InfluenceX, FreeX, FreeY, Active))

// Buttons that do nothing for a while.
struct CharacterInputLockStateInfo {
    Bool32 Active;
    sim::FrameData FrameData;
    Bool32 DirectionalInput;
    Bool32 NormalAttackInput;
    Bool32 HeavyAttackInput;
    Bool32 SpecialAttackInput;
    Bool32 JumpInput;
    Bool32 DefendInput;
    Bool32 GrabInput;

    bool IsActive(int32_t framesAlive) const { return FrameData.Execute(framesAlive); }
    bool IsFullyActive(int32_t framesAlive) const { return Active && IsActive(framesAlive); }
};
VORLAN_DESCRIBE(CharacterInputLockStateInfo, (),
    (Active, FrameData, DirectionalInput, NormalAttackInput, HeavyAttackInput, SpecialAttackInput, JumpInput,
        DefendInput, GrabInput))

// Kept with the character, set by nobody.
struct CharacterLockedStateInfo {
    sim::FrameData FrameData;
    Bool32 DirectionalInput;
    Bool32 AttackInput;
    Bool32 SpecialAttackInput;
    Bool32 JumpInput;
    Bool32 DefendInput;
    Bool32 GrabInput;
    Bool32 XMovement;
    Bool32 YMovement;
    Bool32 Active;
};
VORLAN_DESCRIBE(CharacterLockedStateInfo, (),
    (FrameData, DirectionalInput, AttackInput, SpecialAttackInput, JumpInput, DefendInput, GrabInput, XMovement,
        YMovement, Active))

// Hits below the thresholds don't launch.
struct CharacterKnockbackResistanceStateInfo {
    sim::FrameData FrameData;
    Bool32 Infinite;
    Fixed KnockbackThreshold;
    Fixed DamageThreshold;
    Bool32 Active;

    bool IsFullyActive(int32_t framesAlive) const { return Active && FrameData.Execute(framesAlive); }
};
VORLAN_DESCRIBE(
    CharacterKnockbackResistanceStateInfo, (), (FrameData, Infinite, KnockbackThreshold, DamageThreshold, Active))

// Attacks that pass through.
struct CharacterIntangibleStateInfo {
    sim::FrameData FrameData;
    Bool32 Melee;
    Bool32 Projectile;
    Bool32 Active;

    bool IsFullyActive(int32_t framesAlive) const { return Active && FrameData.Execute(framesAlive); }
};
VORLAN_DESCRIBE(CharacterIntangibleStateInfo, (), (FrameData, Melee, Projectile, Active))

struct CharacterRotationStateInfo {
    sim::FrameData FrameData;
    int32_t TotalRotation;  // degrees, for the view
    Bool32 FaceDirFlipAtEnd;
    Bool32 Active;

    bool IsFullyActive(int32_t framesAlive) const { return Active && FrameData.Execute(framesAlive); }
};
VORLAN_DESCRIBE(CharacterRotationStateInfo, (), (FrameData, TotalRotation, FaceDirFlipAtEnd, Active))

}  // namespace vorlan::sim
