/*
 * Describes what a state of a character does, as one asset made of small parts. Many parts pair a
 * FrameData window with what it brings, so the number of frames the state has been alive decides
 * what is at work. Where a part is a list, it can hold several windows; GetMovement shows how such
 * a list is read, by taking the first that holds. The attack, the creature and the character to
 * become are links to other assets, while the other parts are held by value.
 */
#pragma once

#include "sim/records/CharacterState.h"
#include "sim/records/References.h"
#include "sim/records/StateWindows.h"
#include "sim/tuning/AnimatorMotion.h"
#include "sim/tuning/CharacterEffectData.h"
#include "sim/tuning/CharacterStateModifiers.h"
#include "sim/tuning/TransformPosition.h"

#include <string>
#include <vector>

// What a state of a character means and what happens while it runs.
namespace vorlan::sim {

struct CharacterStateGeneralData {
    AirStateExecutionType AirExecutionType = AirStateExecutionType::None;
    // The field bears the name of its type, so the type is written with sim:: to keep the two
    // apart. The FrameData fields below do the same.
    sim::CooldownExecutionType CooldownExecutionType = sim::CooldownExecutionType::None;
    bool ResetRequestAnimState = false;  // entering the state answers the request
};
VORLAN_DESCRIBE(CharacterStateGeneralData, (), (AirExecutionType, CooldownExecutionType, ResetRequestAnimState))

// Layers that replace the character's own while the state runs.
struct CollisionStateData {
    bool Enabled = false;
    SimLayerMask CollisionMaskVertical{};
    SimLayerMask CollisionMaskHorizontal{};
};
VORLAN_DESCRIBE(CollisionStateData, (), (Enabled, CollisionMaskVertical, CollisionMaskHorizontal))

struct CharacterInvurnable {
    FrameData frameData{};
    bool invurnable = false;
    Fixed invurnableTimeAfter = 0;  // seconds

    // Needs both the switch and the window. invurnableTimeAfter has no part in the answer, and it
    // is in seconds while the window counts frames.
    bool IsActive(int32_t framesAlive) const { return invurnable && frameData.Execute(framesAlive); }
};
VORLAN_DESCRIBE(CharacterInvurnable, (), (frameData, invurnable, invurnableTimeAfter))

// When an air dodge may cancel the state.
struct AirDodgeInfo {
    sim::FrameData FrameData{};
    bool Enabled = false;
};
VORLAN_DESCRIBE(AirDodgeInfo, (), (FrameData, Enabled))

struct CharacterStateTeleportInfo {
    bool Enabled = false;
    sim::FrameData FrameData{};
    TransformPosition Position;
};
VORLAN_DESCRIBE(CharacterStateTeleportInfo, (), (Enabled, FrameData, Position))

struct CharacterStateTransformationInfo {
    sim::FrameData FrameData{};
    CharacterDataLink Character;  // whom to become
    RequestAnimState OnTransformRequestAnimState = RequestAnimState::None;
    TransformPosition Position;
};
VORLAN_DESCRIBE(CharacterStateTransformationInfo, (), (FrameData, Character, OnTransformRequestAnimState, Position))

struct CharacterStateCreatureInfo {
    sim::FrameData FrameData{};
    CreatureDataLink Creature;
    TransformPosition Position;
};
VORLAN_DESCRIBE(CharacterStateCreatureInfo, (), (FrameData, Creature, Position))

struct CharacterSpecialAbilityData {
    bool Enabled = false;  // entering the state uses up the meter
};
VORLAN_DESCRIBE(CharacterSpecialAbilityData, (), (Enabled))

struct CharacterStateData : SimAsset {
    std::string StateName;  // of the animator state it belongs to
    AttackDataLink AttackData;
    // The kind alone decides IsSpecialAttack, IsGroundDodge and IsAirDodge; None is none of them.
    CharacterStateType StateType = CharacterStateType::None;
    CharacterStateGeneralData General;
    AnimatorData AnimationData;
    // Put the window that should win first: with 0 to 20 listed before 5 to 10, the second is not
    // reached on frame 7.
    std::vector<CharacterMovementStateInfo> Movement;
    CollisionStateData Collision;
    std::vector<CharacterInputLockStateInfo> InputLock;
    std::vector<CharacterKnockbackResistanceStateInfo> KnockbackResistance;
    std::vector<CharacterIntangibleStateInfo> Intangible;
    CharacterInvurnable Invurnable;
    AirDodgeInfo AirDodge;
    std::vector<CharacterRotationStateInfo> Rotation;
    CharacterChargeData Charge{};
    // A bare window, without a switch of its own beside it as AirDodge and Teleport have.
    FrameData Counter{};
    CharacterStateTeleportInfo Teleport;
    CharacterStateTransformationInfo Transformation;
    CharacterStateCreatureInfo Creature;
    CharacterSpecialAbilityData SpecialAbility;
    CharacterStateModifiers OnSelfModifier;
    CharacterStateModifiers OnAlliesModifier;
    CharacterStateModifiers OnEnemiesModifier;
    std::vector<CharacterEffectData> effects;

    // Tells that there are windows at all, not that one holds now: it stays true on frames where
    // GetMovement gives an empty one.
    bool HasMovement() const { return !Movement.empty(); }
    bool IsSpecialAttack() const;
    bool IsGroundDodge() const;
    bool IsAirDodge() const { return StateType == CharacterStateType::DodgeAir; }
    // True for DodgeForward, DodgeBackward and DodgeAir. A new kind of dodge has to enter one of
    // the two questions asked here.
    bool IsDodge() const { return IsGroundDodge() || IsAirDodge(); }

    // The first window that holds on this frame, or an empty one.
    CharacterMovementStateInfo GetMovement(int32_t framesAlive) const;
};
VORLAN_DESCRIBE(CharacterStateData, (SimAsset),
    (StateName, AttackData, StateType, General, AnimationData, Movement, Collision, InputLock, KnockbackResistance,
        Intangible, Invurnable, AirDodge, Rotation, Charge, Counter, Teleport, Transformation, Creature, SpecialAbility,
        OnSelfModifier, OnAlliesModifier, OnEnemiesModifier, effects))

// States that several characters share.
struct CharacterStateGroupData : SimAsset {
    // Links rather than data, so a state is kept once however many groups name it.
    std::vector<CharacterStateDataLink> States;
};
VORLAN_DESCRIBE(CharacterStateGroupData, (SimAsset), (States))

}  // namespace vorlan::sim
