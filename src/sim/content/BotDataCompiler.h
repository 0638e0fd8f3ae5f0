#pragma once

#include "sim/content/AuthoredFighter.h"
#include "sim/content/Content.h"

#include <functional>

namespace vorlan::sim {

// What bots know of a fighter: which press leads to which of its states, and which of them serve for what.
void CompileBotData(const JsonPlace& place, const std::string& fighter, const AuthoredBot& bot,
    const std::vector<const AuthoredState*>& states, const std::function<std::string(const AuthoredState&)>& guidOf,
    AssetList& assets);

}  // namespace vorlan::sim
