#pragma once

#include "sim/kernel/FixedVector2.h"

// The motor of a character: what it wants to do with its speed, and what the arena lets it do.
namespace vorlan::sim {

class Frame;
struct Character;
struct Input;

namespace CharacterController {

// Moves the character by one tick.
void Update(Frame& frame, const Input& input, Character& character);

// How much of a way that he goes beside his speed the arena allows him now.
FixedVector2 FreeWay(const Frame& frame, const Character& character, FixedVector2 way);

// Gravity and jump speeds, as attributes and modifiers have them now.
void SetAndCalculateAirValues(const Frame& frame, Character& character);

void CheckPressingBackBasedOnInput(Character& character, const Input& input);
void UpdateFacing(Frame& frame, const Input& input, Character& character);
int GetCharacterFaceDir(const Input& input, const Character& character);  // where it is about to face

// The speed of the coming tick for this stick, from any speed now.
Fixed GetCharacterXVelocity(
    const Frame& frame, const Character& character, FixedVector2 directional, Fixed velocityX, bool jump);
Fixed GetCharacterYVelocity(const Frame& frame, const Input& input, Character& character, Fixed velocityY);

Fixed GetStateMovementModifier(const Character& character);

// What a tick's free move makes of a velocity: `velocity` but for the rounding.
FixedVector2 PredictMove(const Frame& frame, FixedVector2 velocity);

// How far the character would come within `duration` ticks if nothing stood in its way. Changes nothing.
FixedVector2 PredictVelocity(const Frame& frame, const Character& character, const Input& input,
    FixedVector2 directional, FixedVector2 initialVelocity, bool jump, int duration, FixedVector2& velocityLastFrame);

}  // namespace CharacterController
}  // namespace vorlan::sim
