#pragma once

namespace vorlan::sim {

void RegisterRuleAssets();

}  // namespace vorlan::sim
