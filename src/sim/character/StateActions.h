#pragma once

#include "sim/tuning/CharacterStateData.h"

// What a state does by itself on certain frames. Each is asked on every tick of the state.
namespace vorlan::sim {

void CheckAndTeleport(Frame& frame, const CharacterStateTeleportInfo& teleport, Character& character);
// One creature for each time the state is entered.
void CheckAndCreateCreature(Frame& frame, const CharacterStateCreatureInfo& info, Character& owner);
// The character that goes on in the place of this one, or none.
Character* CheckAndExecuteTransformation(
    Frame& frame, const CharacterStateTransformationInfo& info, Character& character);

// The current state's cooldown begins now.
void AddStateToCooldown(Frame& frame, Character& character);

// The speed that the state's movement window gives the character for the coming tick.
FixedVector2 GetStateVelocity(
    Frame& frame, Character& character, const Input& input, FixedVector2 velocity, int32_t faceDir);

bool IsInvurnable(const Character& character);
void SetInvurnableAfterState(Frame& frame, Character& character);
void SetInvurnableAfterEdgeGrab(Frame& frame, Character& character, Fixed seconds);

// Starts what is due of the state's effects and of the skin's, each once for a time in the state.
void ExecuteEffectsThatNeedsExecuting(Frame& frame, Character& character);
void ExecuteEffectThatNeedsExecuting(Frame& frame, Character& character, const CharacterEffectData& effect);
void ExecuteEffectsThatNeedsExiting(Frame& frame, Character& character);
void ExecuteEffectThatNeedsExiting(Frame& frame, Character& character, const CharacterEffectData& effect);
void StopExecutedEffects(Frame& frame, Character& character);

}  // namespace vorlan::sim
