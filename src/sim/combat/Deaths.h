#pragma once

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// One tick of a dead character's wait: it is placed shortly before it comes back.
void CheckRespawns(Frame& frame, Character& character);

}  // namespace vorlan::sim
