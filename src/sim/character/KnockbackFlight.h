#pragma once

#include "sim/kernel/FixedVector2.h"

// The flight of a character that was hit, as long as it is stunned.
namespace vorlan::sim {

class Frame;
struct Character;

namespace KnockbackFlight {

// The velocity of this tick: a launch on the first, then drag and gravity.
FixedVector2 GetVelocity(const Frame& frame, Character& character);

// After a touch: turns the tick's move and the velocity about the surface, unless the character slides along it.
void Reflect(const Frame& frame, Character& character, FixedVector2& moveAmount, FixedVector2& velocity);

}  // namespace KnockbackFlight
}  // namespace vorlan::sim
