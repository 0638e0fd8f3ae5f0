#pragma once

namespace vorlan::sim {

// Belongs to RegisterSimulationAssets. One file for all of them would hold up every build.
void RegisterFighterAssets();

}  // namespace vorlan::sim
