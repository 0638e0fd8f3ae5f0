#pragma once

namespace vorlan::sim {

// The parts of RegisterSimulationAssets. One file for all of them would hold up every build.
void RegisterFighterAssets();
void RegisterRuleAssets();

}  // namespace vorlan::sim
