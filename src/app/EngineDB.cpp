#include "app/EngineDB.h"

#include "base/Files.h"
#include "base/Log.h"
#include "engine/platform/Platform.h"
#include "sim/content/Content.h"
#include "sim/kernel/AssetPack.h"

#include <algorithm>
#include <map>

namespace vorlan::EngineDB {

bool IsValidGuid(std::string_view guid) {
    auto isAscii = [](char letter) { return static_cast<unsigned char>(letter) < 128; };
    return guid.find_first_not_of(" \t\r\n\v\f") != guid.npos && guid != "00000000-0000-0000-0000-000000000000" &&
           std::ranges::all_of(guid, isAscii);
}

void DropUnusable(AssetList& assets) {
    std::map<std::string, int> counts;
    for (const auto& asset : assets) ++counts[asset->Guid];
    for (const auto& [guid, count] : counts) {
        if (!IsValidGuid(guid)) {
            LogError(
                "Asset does not have a valid guid '{0}'. Asset guids have to be a non-zero length string which only "
                "contains ASCII characters. Asset will not be loaded.",
                guid);
        } else if (count > 1) {
            LogError(
                "{0} assets share the same guid '{1}', this is not allowed. They will not be loaded.", count, guid);
        }
    }
    std::erase_if(assets, [&](const auto& asset) { return !IsValidGuid(asset->Guid) || counts.at(asset->Guid) > 1; });
}

void Init(bool force) {
    if (sim::SimAssetDB::Count() > 0 && !force) return;
    [[maybe_unused]] static const bool isRegistered = (sim::RegisterSimulationAssets(), true);
    const std::filesystem::path& file = Platform::Current().simulationPack;
    auto pack = ReadBinaryFile(file);
    if (!pack) return LogError("The simulation's assets are missing: {0}", file.string());
    AssetList assets = sim::ReadAssetPack(*pack);
    DropUnusable(assets);
    sim::SimAssetDB::Init(std::move(assets));
    LogInfo("Sim Asset Database Loaded");
}

void Dispose() {
    sim::SimAssetDB::Dispose();
    LogInfo("Sim Asset Database Disposed");
}

}  // namespace vorlan::EngineDB
