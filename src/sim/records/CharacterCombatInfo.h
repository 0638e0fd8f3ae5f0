#pragma once

#include "sim/kernel/Described.h"
#include "sim/kernel/Plain.h"
#include "sim/records/CustomAnimator.h"

// What a character remembers of the hits it took and of the attacks its player is asking for.
namespace vorlan::sim {

// The last launch.
struct CharacterKnockbackInfo {
    Bool32 Applied;  // false while a new launch waits for the character controller
    Fixed Power;
    Fixed Gravity;
    Fixed FlyingDegree;  // where the flight goes now
    Fixed AttackDegree;  // where the hit sent it, in whole degrees
    int32_t Direction;   // +1 to the right, -1 to the left
    FixedVector2 LaunchVector;
    FixedVector2 Velocity;
    FixedVector2 HoldOffset;  // from the holder, while grabbed or absorbed

    static constexpr int32_t HashSeed = 229;
};
VORLAN_DESCRIBE(CharacterKnockbackInfo, (),
    (Applied, Power, Gravity, FlyingDegree, AttackDegree, Direction, LaunchVector, Velocity, HoldOffset))
static_assert(std::has_unique_object_representations_v<CharacterKnockbackInfo>);

// How long the stick has rested, to tell a flick from a held stick.
struct CharacterHeavyAttackInfo {
    Fixed XTime;  // seconds at the current value; 0 on the tick it changed, -1 while centred
    Fixed YTime;
    FixedVector2 lastInput;

    static constexpr int32_t HashSeed = 233;
};
VORLAN_DESCRIBE(CharacterHeavyAttackInfo, (), (XTime, YTime, lastInput))
static_assert(std::has_unique_object_representations_v<CharacterHeavyAttackInfo>);

// The attack that the running one may chain into.
struct CharacterChainAttackInfo {
    RequestAnimState ChainedRequestAnimState;
    int32_t ChainedValue;
    int32_t FrameBufferEnd;  // last frame of the state on which the press counts

    static constexpr int32_t HashSeed = 239;
};
VORLAN_DESCRIBE(CharacterChainAttackInfo, (), (ChainedRequestAnimState, ChainedValue, FrameBufferEnd))
static_assert(std::has_unique_object_representations_v<CharacterChainAttackInfo>);

// Ticks left.
struct CharacterStunnedInfo {
    int32_t StunnedFrames;
    int32_t ShieldStunnedFrames;

    bool IsStunned() const { return StunnedFrames > 0; }
    bool IsShieldStunned() const { return ShieldStunnedFrames > 0; }

    static constexpr int32_t HashSeed = 283;
};
VORLAN_DESCRIBE(CharacterStunnedInfo, (), (StunnedFrames, ShieldStunnedFrames))
static_assert(std::has_unique_object_representations_v<CharacterStunnedInfo>);

struct CharacterGrabInfo {
    int32_t GrabbedFrames;  // ticks spent grabbed
    Bool32 RemoteGrab;      // pulled to an attack instead of held by hand

    static constexpr int32_t HashSeed = 293;
};
VORLAN_DESCRIBE(CharacterGrabInfo, (), (GrabbedFrames, RemoteGrab))
static_assert(std::has_unique_object_representations_v<CharacterGrabInfo>);

struct CharacterAbsorbInfo {
    int32_t CurrentFrames;  // ticks spent absorbed
    int32_t TotalFrames;

    static constexpr int32_t HashSeed = 307;
};
VORLAN_DESCRIBE(CharacterAbsorbInfo, (), (CurrentFrames, TotalFrames))
static_assert(std::has_unique_object_representations_v<CharacterAbsorbInfo>);

}  // namespace vorlan::sim
