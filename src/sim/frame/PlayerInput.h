#pragma once

#include "sim/frame/Frame.h"

// What a character's player or bot wants, and how it is shaped before the character acts on it.
namespace vorlan::sim {

// Takes in a seat's input of this tick; its buttons remember when they went up and down.
void SetPlayerInput(Frame& frame, int32_t player, const Input& input);
const Input& GetPlayerInput(const Frame& frame, int32_t player);

// As it came, from the seat or from the bot.
const Input& GetInput(const Frame& frame, const Character& character);

// Empty in the countdown, with the presses that a freeze has kept back, one of eight directions, and only what the
// tutorial allows. The first call after a freeze hands out the presses; peeking leaves them there.
Input GetRealPlayerInput(Frame& frame, Character& character);
Input PeekRealPlayerInput(const Frame& frame, const Character& character);

// Remembers the buttons that are down during a freeze.
void UpdateFrozenInput(Frame& frame, Character& character);

// Whether the tutorial lets the player do this.
bool ActionIsEnabled(const Frame& frame, InputActions action);

// Degrees clockwise from straight up, 0 to 360.
Fixed BearingOf(FixedVector2 direction);
// One of eight directions, diagonals as (1, 1). A bearing exactly on a border has none.
FixedVector2 GetPizzaSliceInput(Fixed bearing);

}  // namespace vorlan::sim
