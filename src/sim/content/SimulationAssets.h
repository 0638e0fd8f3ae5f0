#pragma once

namespace vorlan::sim {

// Whoever loads content or a pack has it done for him.
void RegisterSimulationAssets();

// Its parts. One file for all of them would hold up every build.
void RegisterFighterAssets();
void RegisterRuleAssets();

}  // namespace vorlan::sim
