#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/records/ChargeMultipliers.h"
#include "sim/records/HittedEntities.h"
#include "sim/records/References.h"

#include <array>

namespace vorlan::sim {

enum class CharacterStateType : int32_t {
    None,
    NormalAttack,
    SpecialAttack,
    Jump,
    JumpAir,
    Block,
    DodgeForward,
    DodgeBackward,
    DodgeAir,
    KnockbackStart,
    KnockbackLoop,
    Flinch,
    Hang,
    Crouch,
    Spawn,
    Walk,
    SpecialAttackCounter,
    SpecialAttackHold,
    SpecialAttackCharge,
    EndGame,
    Dizzy,
    Fall,
    SpecialAttackStopOnHit,
    Grab,
    GrabHold,
    Throw,
    Land,
    SpecialAttackAbsorb,
};
VORLAN_DESCRIBE_ENUM(CharacterStateType, None, NormalAttack, SpecialAttack, Jump, JumpAir, Block, DodgeForward,
    DodgeBackward, DodgeAir, KnockbackStart, KnockbackLoop, Flinch, Hang, Crouch, Spawn, Walk, SpecialAttackCounter,
    SpecialAttackHold, SpecialAttackCharge, EndGame, Dizzy, Fall, SpecialAttackStopOnHit, Grab, GrabHold, Throw, Land,
    SpecialAttackAbsorb)

// The animator as it stood a tick ago, to notice that a state began anew.
struct AnimatorValues {
    Fixed Time;
    Fixed TransitionTime;
    Fixed TransitionDuration;
    Fixed NormalisedTime;
};
VORLAN_DESCRIBE(AnimatorValues, (), (Time, TransitionTime, TransitionDuration, NormalisedTime))

// The state a character is in, and how far it has come.
struct CharacterState {
    AssetRefCharacterStateData CurrentState_;
    int32_t FramesAlive;  // the first counted tick is 1
    int32_t LastStateId;  // of the animator, to notice a change
    int32_t Chained;
    Bool32 StateTypeDone;  // the state's one-shot action has run
    Bool32 ShortHopDone;
    Bool32 DirectionalAirDodge;
    Bool32 IsOnCooldown;  // it was entered too early: no attack, no creature, no modifiers
    AnimatorValues AnimatorValuesLastFrame;
    sim::HittedEntities HittedEntities;
    EntityRefAttack LinkedAttack;
    Bool32 ActiveCharge;
    sim::ChargeMultipliers ChargeMultipliers;
    EntityRefCharacter SpawnedCreature;
    int32_t ExecutedEffectsCount;
    std::array<AssetRefEffectConfig, 20> ExecutedEffects;

    const CharacterStateData* CurrentState() const;
    bool HasExecutedEffect(AssetRefEffectConfig effect) const;
    bool AddExecutedEffect(AssetRefEffectConfig effect);  // false when the list is full
    void RemoveExecutedEffect(AssetRefEffectConfig effect);
    void ClearExecutedEffects();

    bool IsSound() const { return IsCountOf(ExecutedEffects, ExecutedEffectsCount); }
};
VORLAN_DESCRIBE(CharacterState, (),
    (CurrentState_, FramesAlive, LastStateId, Chained, StateTypeDone, ShortHopDone, DirectionalAirDodge, IsOnCooldown,
        AnimatorValuesLastFrame, HittedEntities, LinkedAttack, ActiveCharge, ChargeMultipliers, SpawnedCreature,
        ExecutedEffectsCount, ExecutedEffects))

}  // namespace vorlan::sim
