#pragma once

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// One tick of a character that is in the match.
void UpdateCharacter(Frame& frame, Character& character);

// Tells everybody when the animator has come to another state, or to the start of the same one.
void NotifyOthersIfStateChanged(Frame& frame, Character& character);

// What the animator did while the character was away is no news, and answers none of its requests.
void PassOverStateChanges(Character& character);

// Keeps all characters on their feet while they show their victory or defeat.
void EndGamePositionUpdate(Frame& frame);

}  // namespace vorlan::sim
