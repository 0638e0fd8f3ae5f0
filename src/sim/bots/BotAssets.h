#pragma once

namespace vorlan::sim {

void RegisterBotAssets();

}  // namespace vorlan::sim
