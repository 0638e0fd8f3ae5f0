#pragma once

#include "sim/content/Content.h"

namespace vorlan::sim {

// How each fighter grows, out of the files below "characters" that his menus are made of. Nothing without that folder.
void CompileGrowth(const std::filesystem::path& content, AssetList& assets);

}  // namespace vorlan::sim
