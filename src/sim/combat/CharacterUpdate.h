#pragma once

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// One tick of a character that is in the match.
void UpdateCharacter(Frame& frame, Character& character);

// Keeps all characters on their feet while they show their victory or defeat.
void EndGamePositionUpdate(Frame& frame);

}  // namespace vorlan::sim
