#pragma once

#include "sim/kernel/SimReplay.h"

#include <optional>

namespace vorlan {

// Plays a match again from its inputs, so that nobody has to be believed: the team that won it. None when it didn't come
// to its end, or can't be played. The simulation's assets must be loaded; any thread may ask.
std::optional<int> WinningTeam(const sim::SimReplay& match);

}  // namespace vorlan
