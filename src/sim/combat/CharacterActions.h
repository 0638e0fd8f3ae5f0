#pragma once

#include "sim/frame/Frame.h"

// From buttons to what a character asks of its animator.
namespace vorlan::sim {

// Takes away what the character can't do now, and keeps presses that come too early for later.
void EditInput(Character& character, Input& input);

void ExecuteInputAndMovement(Frame& frame, const Input& input, Character& character);

}  // namespace vorlan::sim
