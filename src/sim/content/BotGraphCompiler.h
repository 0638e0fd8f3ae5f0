#pragma once

#include "sim/content/Content.h"

namespace vorlan::sim {

// Turns the nested states of content/bots/graph.json into the assets of a state machine, whose root is "BotGraph".
// The `assets` know what lies on the bots' blackboard.
void CompileBotGraph(const JsonPlace& graph, AssetList& assets);

}  // namespace vorlan::sim
