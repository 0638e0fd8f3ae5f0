#pragma once

#include "sim/content/AuthoredFighter.h"
#include "sim/tuning/CustomAnimatorGraph.h"

namespace vorlan::sim {

// The animator graph of a fighter: from what its states say of themselves follows which of them leads to which.
std::unique_ptr<CustomAnimatorGraph> BuildFighterGraph(
    const std::vector<const AuthoredState*>& states, Fixed groundSpeed);

}  // namespace vorlan::sim
