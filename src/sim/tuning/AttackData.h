/*
 * Describes an attack as plain data: one small struct for each concern, joined by AttackData into
 * a single asset. General.HitType decides what kind of attack it is, and the questions in
 * AttackData compare against it. Time is counted in the frames the attack has been alive, and the
 * windows of the boxes say when it can touch something. Each struct is followed by a
 * VORLAN_DESCRIBE that lists its fields by name, so a renamed field must be renamed there too.
 */
#pragma once

#include "sim/kernel/FixedCurve.h"
#include "sim/kernel/SimBody.h"
#include "sim/kernel/SimLayerMask.h"
#include "sim/records/AttackBoxData.h"
#include "sim/records/CharacterModifier.h"
#include "sim/records/CollisionInfo.h"
#include "sim/records/CustomAnimator.h"
#include "sim/tuning/TransformPosition.h"

#include <string>
#include <vector>

namespace vorlan::sim {

// The values count up from 0 in this order, Melee 0 to AbsorbShoot 8, so a kind put in the middle
// would renumber those after it.
enum class AttackType : int32_t {
    Melee,
    Projectile,
    Heal,
    HealArea,
    Grab,
    Reflector,
    RemoteGrab,
    Absorb,
    AbsorbShoot,
};
VORLAN_DESCRIBE_ENUM(AttackType, Melee, Projectile, Heal, HealArea, Grab, Reflector, RemoteGrab, Absorb, AbsorbShoot)

// Which attribute points and modifiers count for an attack.
enum class AttackCategories : int32_t { Ground = 0, Air = 10, Heavy = 20, Special = 30, Throw = 40 };
VORLAN_DESCRIBE_ENUM(AttackCategories, Ground, Air, Heavy, Special, Throw)

enum class ReflectorTypes : int32_t { Melee = 1, Projectile = 2, Character = 3 };
VORLAN_DESCRIBE_ENUM(ReflectorTypes, Melee, Projectile, Character)

struct TransformAttackData {
    SimShapeConfig ShapeConfig{};  // only the extents of its box count
    TransformPosition Position{};
};
VORLAN_DESCRIBE(TransformAttackData, (), (ShapeConfig, Position))

struct GeneralAttackData {
    AttackType HitType = AttackType::Melee;
    CooldownExecutionType HitGroup = CooldownExecutionType::None;  // attacks of a group hit nobody twice
    AttackCategories Category = AttackCategories::Ground;
    std::string Template;  // what it looks like
    int32_t CreateOnFrame = 0;
    // 0 leaves the length of the attack to its boxes.
    int32_t OverwriteDurationInFrames = 0;

    // Only the two heals are ruled out, so a new AttackType counts as an attack unless it is named
    // here as well.
    bool IsAttackState() const { return HitType != AttackType::Heal && HitType != AttackType::HealArea; }
};
VORLAN_DESCRIBE(
    GeneralAttackData, (), (HitType, HitGroup, Category, Template, CreateOnFrame, OverwriteDurationInFrames))

struct ForceAttackData {
    Fixed Value = 0;                   // the damage
    Fixed AttackShieldMultiplier = 0;  // 0 counts as 1
    Fixed KnockbackScale = 0;
    Fixed KnockbackBase = 0;
    Fixed KnockbackSet = 0;  // replaces the computed power when it is not 0
    bool KnockBackFacingOnLocation = false;
    Fixed KnockBackDegree = 0;
    bool DynamicDegreeEnabled = false;
    FixedCurve KnockBackDegreeDynamic;  // over the life of the boxes, 0 to 1
};
VORLAN_DESCRIBE(ForceAttackData, (),
    (Value, AttackShieldMultiplier, KnockbackScale, KnockbackBase, KnockbackSet, KnockBackFacingOnLocation,
        KnockBackDegree, DynamicDegreeEnabled, KnockBackDegreeDynamic))

struct ChainAttackData {
    RequestAnimState ChainedRequestAnimState = RequestAnimState::None;
    int32_t ChainedValue = 0;
    bool AdditionalBuffer = false;  // half a second more for the press

    // The request alone switches the chain on; ChainedValue has no say in it.
    bool ChainEnabled() const { return ChainedRequestAnimState != RequestAnimState::None; }
};
VORLAN_DESCRIBE(ChainAttackData, (), (ChainedRequestAnimState, ChainedValue, AdditionalBuffer))

struct LagAttackData {
    int32_t Land = 0;                       // ticks
    Fixed FastAirDodgeFrameMultiplier = 0;  // 0 counts as 0.25
    Fixed SlowAirDodgeFrameMultiplier = 0;  // 0 counts as 0.5
};
VORLAN_DESCRIBE(LagAttackData, (), (Land, FastAirDodgeFrameMultiplier, SlowAirDodgeFrameMultiplier))

// An attack that moves by itself through the arena.
struct PhysicsAttackData {
    bool Enabled = false;
    SimLayerMask CollisionMaskVertical{};
    SimLayerMask CollisionMaskHorizontal{};
    Fixed Gravity = 0;  // below 0 falls
    bool BounceEnabled = false;
    Fixed BounceVelocityY = 0;  // the speed after a bounce; 0 keeps the old one
};
VORLAN_DESCRIBE(PhysicsAttackData, (),
    (Enabled, CollisionMaskVertical, CollisionMaskHorizontal, Gravity, BounceEnabled, BounceVelocityY))

struct GrabAttackData {
    FixedVector2 HoldOffset{};
};
VORLAN_DESCRIBE(GrabAttackData, (), (HoldOffset))

struct AbsorbAttackData {
    FixedVector2 HoldOffset{};
    int32_t DurationInFrames = 0;
};
VORLAN_DESCRIBE(AbsorbAttackData, (), (HoldOffset, DurationInFrames))

struct ReflectorData {
    // An empty list reflects nothing, and a type listed twice counts the same as once.
    std::vector<ReflectorTypes> reflectTypes;

    bool Reflects(ReflectorTypes type) const;
};
VORLAN_DESCRIBE(ReflectorData, (), (reflectTypes))

struct EventAttackData {
    bool NoFreezeFrames = false;
    bool NoKnockBack = false;
    bool DestroyOnHit = false;
    bool DestroyOnCollision = false;
    RequestAnimState RequestAnimStateOnHit = RequestAnimState::None;  // of the attacker
    AttackDataLink CreateAttackOnHit;
};
VORLAN_DESCRIBE(EventAttackData, (),
    (NoFreezeFrames, NoKnockBack, DestroyOnHit, DestroyOnCollision, RequestAnimStateOnHit, CreateAttackOnHit))

struct AttackData : SimAsset {
    TransformAttackData Transform;
    GeneralAttackData General;
    ForceAttackData Force;
    ChainAttackData Chain;
    LagAttackData Lag;
    PhysicsAttackData Physics;
    GrabAttackData Grab;
    AbsorbAttackData Absorb;
    ReflectorData Reflector;
    EventAttackData Event;
    CharacterModifierData OnHitSelfModifiers;
    CharacterModifierData OnHitOtherModifiers;
    // The order matters where windows overlap, because the first one that holds is taken: with
    // windows 3 to 8 and 6 to 10, frame 7 gives the box listed first.
    std::vector<AttackBoxData> AttackBox;

    // For a named HitType exactly one of these nine is true. They do not include each other: a
    // RemoteGrab is no IsGrab and an AbsorbShoot is no IsAbsorb, so code that means both must ask
    // both.
    bool IsMelee() const { return General.HitType == AttackType::Melee; }
    bool IsProjectile() const { return General.HitType == AttackType::Projectile; }
    bool IsHeal() const { return General.HitType == AttackType::Heal; }
    bool IsHealArea() const { return General.HitType == AttackType::HealArea; }
    bool IsGrab() const { return General.HitType == AttackType::Grab; }
    bool IsReflector() const { return General.HitType == AttackType::Reflector; }
    bool IsRemoteGrab() const { return General.HitType == AttackType::RemoteGrab; }
    bool IsAbsorb() const { return General.HitType == AttackType::Absorb; }
    bool IsAbsorbShoot() const { return General.HitType == AttackType::AbsorbShoot; }

    // Builds a new box from the extents, so whatever else was set in Transform.ShapeConfig does
    // not reach the caller.
    SimShapeConfig GetShapeConfig() const { return SimShapeConfig::Box(Transform.ShapeConfig.BoxExtents); }

    // The first box whose window holds, else one that is not enabled.
    AttackBoxData GetAttackBoxData(int32_t framesAlive) const;

    // Looks at all the boxes, so they need not be sorted: windows 3 to 8 and 1 to 5 give 8.
    // Without boxes it is 0, and it is never below that.
    int32_t GetLastBoxFrame() const;  // the largest end of a window
    int32_t GetMaximumDuration() const;
};
VORLAN_DESCRIBE(AttackData, (SimAsset),
    (Transform, General, Force, Chain, Lag, Physics, Grab, Absorb, Reflector, Event, OnHitSelfModifiers,
        OnHitOtherModifiers, AttackBox))

}  // namespace vorlan::sim
