#pragma once

#include "sim/records/CharacterBotInfo.h"
#include "sim/records/CharacterCombatInfo.h"
#include "sim/records/CharacterInput.h"
#include "sim/records/CharacterRespawnInfo.h"
#include "sim/records/CharacterState.h"
#include "sim/records/ChargeMultipliers.h"
#include "sim/records/ControllerInfo.h"
#include "sim/records/CustomAnimator.h"
#include "sim/records/FreezeFrameData.h"
#include "sim/records/PlayerAttributes.h"
#include "sim/records/StateWindows.h"

namespace vorlan::sim {

struct CharacterGeneralInfo {
    int32_t RoomIndex;  // place in the room, also the spawn point at creation
    int32_t Lifes;
    FixedVector2 Velocity;
    Fixed TotalDamage;  // the percentage that grows with every hit
    Fixed TotalDamageDone;
    Fixed TotalDamageRecieved;
    Fixed ShieldAmount;
    int32_t TotalDeaths;
    int32_t TotalKills;
    Bool32 IsDead;
    Bool32 IsGameOver;
    int32_t InvurnableFrames;                // left
    Fixed InvurnableCooldown;                // seconds until a ledge makes invulnerable again; below 0 it does
    CharacterStateType InvurnableFromState;  // the state that left the invulnerability behind
    CharacterInput InputWhenFrozen;
    int32_t FramesInputReplacedByServer;
    Bool32 Debug;
};
VORLAN_DESCRIBE(CharacterGeneralInfo, (),
    (RoomIndex, Lifes, Velocity, TotalDamage, TotalDamageDone, TotalDamageRecieved, ShieldAmount, TotalDeaths,
        TotalKills, IsDead, IsGameOver, InvurnableFrames, InvurnableCooldown, InvurnableFromState, InputWhenFrozen,
        FramesInputReplacedByServer, Debug))
static_assert(std::has_unique_object_representations_v<CharacterGeneralInfo>);

// Presses that came too early, and the stick of the attack that is asked for. Every change of state clears the presses.
struct CharacterQueueInputInfo {
    CharacterInput QueuedInput;
    int32_t lastAttackBoxActiveFrame;
    int32_t fastAirDodgeFrame;
    int32_t slowAirDodgeFrame;
};
VORLAN_DESCRIBE(
    CharacterQueueInputInfo, (), (QueuedInput, lastAttackBoxActiveFrame, fastAirDodgeFrame, slowAirDodgeFrame))
static_assert(std::has_unique_object_representations_v<CharacterQueueInputInfo>);

struct CharacterLagInfo {
    int32_t Land;  // ticks owed at the next landing
};
VORLAN_DESCRIBE(CharacterLagInfo, (), (Land))
static_assert(std::has_unique_object_representations_v<CharacterLagInfo>);

// The meter of the special ability.
struct CharacterSpecialAbilityInfo {
    Fixed Value;
    Bool32 Enabled;
};
VORLAN_DESCRIBE(CharacterSpecialAbilityInfo, (), (Value, Enabled))
static_assert(std::has_unique_object_representations_v<CharacterSpecialAbilityInfo>);

struct CharacterInfo {
    CharacterStateType ActiveState;  // None as well while the animator's state has no data
    CharacterStateType LastState;
    CharacterGeneralInfo GeneralInfo;
    sim::CharacterBotInfo CharacterBotInfo;
    CharacterQueueInputInfo QueueInputInfo;
    CharacterLagInfo LagInfo;
    CharacterRespawnInfo RespawnInfo;
    CharacterKnockbackInfo KnockbackInfo;
    CharacterHeavyAttackInfo HeavyAttackInfo;
    CharacterChainAttackInfo ChainAttackInfo;
    CharacterMovementStateInfo MovementStateInfo;
    CharacterInputLockStateInfo InputLockStateInfo;
    CharacterLockedStateInfo LockedStateInfo;
    CharacterKnockbackResistanceStateInfo KnockbackResistanceStateInfo;
    CharacterIntangibleStateInfo IntangibleStateInfo;
    CharacterRotationStateInfo RotationStateInfo;
    CharacterStunnedInfo StunnedInfo;
    CharacterGrabInfo GrabInfo;
    CharacterAbsorbInfo AbsorbInfo;
    CharacterSpecialAbilityInfo SpecialAbilityInfo;
    sim::ControllerInfo ControllerInfo;
    int32_t FramesCharging;
    CharacterChargeData Charge;  // the one being held
    PlayerAttributes Attributes;
    CharacterInput RawInput;
    CharacterInput LastFrameInput;
    sim::RequestAnimState RequestAnimState;  // what the animator is asked for
    sim::PrimaryAnimState PrimaryAnimState;  // the hit reaction in force
    sim::FreezeFrameData FreezeFrameData;
    int32_t DestroyOnFrame;  // when a character that turned into another goes; 0 for the others

    bool IsInPrimary() const { return PrimaryAnimState != sim::PrimaryAnimState::None; }
    bool IsInKnockback() const {
        return PrimaryAnimState >= sim::PrimaryAnimState::FlinchStart &&
               PrimaryAnimState <= sim::PrimaryAnimState::KnockBackLoop;
    }
    bool IsInFlinch() const {
        return PrimaryAnimState == sim::PrimaryAnimState::FlinchStart ||
               PrimaryAnimState == sim::PrimaryAnimState::Flinch;
    }
    bool IsInKnockbackFlying() const {
        return PrimaryAnimState == sim::PrimaryAnimState::KnockbackStart ||
               PrimaryAnimState == sim::PrimaryAnimState::KnockBackLoop;
    }
    bool IsGrabbed() const { return PrimaryAnimState == sim::PrimaryAnimState::Grabbed; }
};
VORLAN_DESCRIBE(CharacterInfo, (),
    (ActiveState, LastState, GeneralInfo, CharacterBotInfo, QueueInputInfo, LagInfo, RespawnInfo, KnockbackInfo,
        HeavyAttackInfo, ChainAttackInfo, MovementStateInfo, InputLockStateInfo, LockedStateInfo,
        KnockbackResistanceStateInfo, IntangibleStateInfo, RotationStateInfo, StunnedInfo, GrabInfo, AbsorbInfo,
        SpecialAbilityInfo, ControllerInfo, FramesCharging, Charge, Attributes, RawInput, LastFrameInput,
        RequestAnimState, PrimaryAnimState, FreezeFrameData, DestroyOnFrame))
static_assert(std::has_unique_object_representations_v<CharacterInfo>);

}  // namespace vorlan::sim
