#pragma once

#include "sim/content/Content.h"

namespace vorlan::sim {

// Tells whoever makes matches of strangers what stands in files of the menu. Nothing without those.
void CompileMatchmaking(const std::filesystem::path& content, AssetList& assets);

}  // namespace vorlan::sim
