#pragma once

#include "sim/frame/Frame.h"

// From buttons to what a character asks of its animator.
namespace vorlan::sim {

void ExecuteInputAndMovement(Frame& frame, const Input& input, Character& character);

}  // namespace vorlan::sim
