#pragma once

namespace vorlan::sim {

void RegisterCharacterAssets();

}  // namespace vorlan::sim
