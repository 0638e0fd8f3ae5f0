#pragma once

#include "base/Json.h"
#include "sim/kernel/SimAsset.h"
#include "sim/kernel/SimSessionConfig.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

// Turns what designers write into the assets of the simulation. Whatever is wrong throws a JsonError that names file,
// line and reason.
namespace vorlan::sim {

inline constexpr int32_t TicksPerSecond = SimSessionConfig{}.TicksPerSecond;  // in which authors count

using AssetList = std::vector<std::unique_ptr<SimAsset>>;

// Every file below the folder: lists of plain assets, fighters and creatures (see FighterCompiler.h), the graph of the
// bots (see BotGraphCompiler.h) and how fighters grow (see GrowthCompiler.h). The `files` are read as if they lay there
// too.
AssetList LoadContent(const std::filesystem::path& folder, std::vector<std::filesystem::path> files = {});

// The same as the build has packed it. Throws when the file is missing, damaged or of another build.
AssetList LoadPack(const std::filesystem::path& file);

// A list of objects, each with its "type", its "guid" and the fields that differ from the type's own values.
void ReadPlainAssets(JsonDocument document, AssetList& assets);

}  // namespace vorlan::sim
