#pragma once

namespace vorlan::sim {

void RegisterCombatAssets();

}  // namespace vorlan::sim
