#pragma once

#include "sim/content/AuthoredFighter.h"
#include "sim/tuning/CustomAnimatorGraph.h"

namespace vorlan::sim {

// The animator graph of a fighter: from what its states say of themselves follows which of them leads to which.
std::unique_ptr<CustomAnimatorGraph> BuildFighterGraph(
    const std::vector<const AuthoredState*>& states, Fixed groundSpeed);

// Fills in what an author needn't write in a graph of his own: the numbers of states that are named, the variables that
// fighters have, and how many frames a clip of some length has.
void CompleteGraph(CustomAnimatorGraph& graph);

}  // namespace vorlan::sim
