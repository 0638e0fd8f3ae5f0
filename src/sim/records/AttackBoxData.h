#pragma once

#include "sim/kernel/Described.h"
#include "sim/records/FrameData.h"

// One hit box of an attack: when it is active and what changes as it starts. Designers write a list of them, and the
// attack in the frame holds a copy of the current one.
namespace vorlan::sim {

enum class HomingTarget : int32_t { None, Owner };
VORLAN_DESCRIBE_ENUM(HomingTarget, None, Owner)

struct AttackBoxAdvancedData {
    Bool32 EmptyHitCharacters;  // everybody can be hit again
    sim::HomingTarget HomingTarget;
    FixedVector2 HomingTargetOffset;
    Fixed HomingTurnSpeed;  // radians per second
};
VORLAN_DESCRIBE(AttackBoxAdvancedData, (), (EmptyHitCharacters, HomingTarget, HomingTargetOffset, HomingTurnSpeed))

struct AttackBoxRandomData {
    Bool32 Enabled;
    int32_t FromDegree;
    int32_t ToDegree;
    int32_t FromSpeed;
    int32_t ToSpeed;
    int32_t FromDamage;
    int32_t ToDamage;
};
VORLAN_DESCRIBE(AttackBoxRandomData, (), (Enabled, FromDegree, ToDegree, FromSpeed, ToSpeed, FromDamage, ToDamage))

struct AttackBoxEventData {
    Bool32 Enabled;
    Bool32 NoFreezeFrames;
    Bool32 NoKnockBack;
};
VORLAN_DESCRIBE(AttackBoxEventData, (), (Enabled, NoFreezeFrames, NoKnockBack))

struct AttackForceData {
    Fixed Value;  // the damage
    Fixed AttackShieldMultiplier;
    Fixed KnockbackScale;
    Fixed KnockbackBase;
    Fixed KnockbackSet;
    Fixed KnockBackDegree;
    Bool32 KnockBackFacingOnLocation;
};
VORLAN_DESCRIBE(AttackForceData, (),
    (Value, AttackShieldMultiplier, KnockbackScale, KnockbackBase, KnockbackSet, KnockBackDegree,
        KnockBackFacingOnLocation))

struct AttackBoxForceData {
    Bool32 Enabled;
    AttackForceData Force;
};
VORLAN_DESCRIBE(AttackBoxForceData, (), (Enabled, Force))

struct AttackBoxSizeData {
    Bool32 Enabled;
    FixedVector2 Size;  // half of it
};
VORLAN_DESCRIBE(AttackBoxSizeData, (), (Enabled, Size))

struct AttackBoxOffsetData {
    Bool32 Enabled;
    FixedVector2 Offset;  // from the owner
};
VORLAN_DESCRIBE(AttackBoxOffsetData, (), (Enabled, Offset))

struct AttackBoxData {
    sim::FrameData FrameData;
    FixedVector2 Velocity;  // units per second, mirrored with the attack
    AttackBoxAdvancedData Advanced;
    AttackBoxRandomData Random;
    AttackBoxEventData NewEvent;
    AttackBoxForceData NewForce;
    AttackBoxSizeData NewSize;
    AttackBoxOffsetData NewOffset;
    Bool32 Enabled;  // not authored: whether the attack has a box at all
};
VORLAN_DESCRIBE(
    AttackBoxData, (), (FrameData, Velocity, Advanced, Random, NewEvent, NewForce, NewSize, NewOffset, Enabled))
static_assert(std::has_unique_object_representations_v<AttackBoxData>);

}  // namespace vorlan::sim
