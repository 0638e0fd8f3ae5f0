#pragma once

#include "sim/tuning/CharacterStateData.h"

// What a state does by itself on certain frames. Each is asked on every tick of the state.
namespace vorlan::sim {

void CheckAndTeleport(Frame& frame, const CharacterStateTeleportInfo& teleport, Character& character);
// One creature for each time the state is entered.
void CheckAndCreateCreature(Frame& frame, const CharacterStateCreatureInfo& info, Character& owner);

// The current state's cooldown begins now.
void AddStateToCooldown(Frame& frame, Character& character);

// The speed that the state's movement window gives the character for the coming tick.
FixedVector2 GetStateVelocity(
    Frame& frame, Character& character, const Input& input, FixedVector2 velocity, int32_t faceDir);

}  // namespace vorlan::sim
