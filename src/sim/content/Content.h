#pragma once

#include "base/Json.h"
#include "sim/kernel/SimAsset.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

// Turns what designers write into the assets of the simulation. Whatever is wrong throws a JsonError that names file,
// line and reason.
namespace vorlan::sim {

using AssetList = std::vector<std::unique_ptr<SimAsset>>;

// Every file below the folder: fighters (see FighterCompiler.h) from `fighters/`, plain assets from everywhere else.
AssetList LoadContent(const std::filesystem::path& folder);

// A list of objects, each with its "type", its "guid" and the fields that differ from the type's own values.
void ReadPlainAssets(JsonDocument document, AssetList& assets);

// Links that lead nowhere, one a line. The assets must be in the database.
std::string FindBrokenLinks();

}  // namespace vorlan::sim
