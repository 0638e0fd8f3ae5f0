#pragma once

namespace vorlan::sim {

void RegisterRulesAssets();

}  // namespace vorlan::sim
