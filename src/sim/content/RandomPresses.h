#pragma once

#include "sim/records/Input.h"

namespace vorlan::sim {

// Presses that somebody could make, the same for the same seed.
Input RandomPresses(int seed, int seat, int tick);

}  // namespace vorlan::sim
