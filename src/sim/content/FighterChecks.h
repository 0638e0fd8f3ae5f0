#pragma once

#include "base/Json.h"
#include "sim/content/AuthoredFighter.h"

// Refuses fighters that would get stuck, or never do what their author means. Each throws a JsonError.
namespace vorlan::sim {

void CheckState(const JsonPlace& place, const AuthoredState& state);

// `states` are its own and those it shares.
void CheckFighter(
    const JsonPlace& place, const AuthoredFighter& fighter, const std::vector<const AuthoredState*>& states);

// What players and the match can ask for, and no way in the graph that a fighter names waits for.
std::vector<RequestAnimState> FindUnanswered(const CustomAnimatorGraph& graph);

}  // namespace vorlan::sim
