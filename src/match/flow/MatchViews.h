#pragma once

#include "engine/objects/Routine.h"
#include "sim/frame/RuntimeConfig.h"

#include <string>
#include <vector>

namespace vorlan {

// Everything that a match may show, by name: its fighters in their looks, what they throw, call and turn into, items, the
// creatures of its waves and the partners of its lessons, with all their effects.
std::vector<std::string> ViewsOfMatch(const sim::RuntimeConfig& config, const std::vector<sim::PlayerConfig>& players);

// Reads all of that before the match begins, so that nothing falters in the middle of a fight.
Routine CRLoadMatchViews(sim::RuntimeConfig config, std::vector<sim::PlayerConfig> players);

}  // namespace vorlan
