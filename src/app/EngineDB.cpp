/*
 * Loads the simulation's assets and keeps a holder beside each. Init reads the pack, lets
 * listeners change the list, drops assets with unusable or shared GUIDs, and hands the rest to
 * SimAssetDB, which numbers them. The holders are then built in that order, so an asset's Id is
 * also its index in them. RemapDatabase loads a given list the same way, but without the listeners
 * and checks.
 */
#include "app/EngineDB.h"

#include "base/Log.h"
#include "engine/platform/Platform.h"
#include "sim/content/Content.h"
#include "sim/kernel/SimAssetTypes.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

namespace vorlan::EngineDB {

// Inside a function, so that the list exists at the first UseHolder, even if that runs while
// another file's statics are being set up.
static std::vector<MakeHolder>& HolderTypes() {
    static std::vector<MakeHolder> types;
    return types;
}

static std::vector<std::unique_ptr<SimAssetHolder>> holders;

Listeners<AssetList&>& OnAssetLoad() {
    static Listeners<AssetList&> listeners;
    return listeners;
}

bool UseHolder(MakeHolder make) {
    HolderTypes().push_back(make);
    return true;
}

const std::vector<std::unique_ptr<SimAssetHolder>>& All() { return holders; }

static std::unique_ptr<SimAssetHolder> HolderOf(const sim::SimAsset& asset) {
    // Asked in the order in which they were registered: the first that returns a holder wins, and
    // an asset that none knows gets a plain one.
    for (MakeHolder make : HolderTypes())
        if (auto holder = make(asset)) return holder;
    return std::make_unique<SimAssetHolder>(asset);
}

bool IsValidGuid(std::string_view guid) {
    // Where char is signed, bytes from 128 up are negative and would pass without the cast.
    auto isAscii = [](char letter) { return static_cast<unsigned char>(letter) < 128; };
    return guid.find_first_not_of(" \t\r\n\v\f") != guid.npos && guid != "00000000-0000-0000-0000-000000000000" &&
           std::ranges::all_of(guid, isAscii);
}

static std::string NameOf(const sim::SimAsset& asset) {
    const sim::SimAssetType* type = sim::SimAssetTypes::Of(asset);
    return type ? type->Name : "";
}

static void DropInvalid(AssetList& assets) {
    // Backwards, so that erasing one doesn't move those still to be looked at.
    for (size_t i = assets.size(); i-- > 0;) {
        if (IsValidGuid(assets[i]->Guid)) continue;
        LogError(
            "Asset '{0}' does not have a valid guid '{1}'. Asset guids have to be a non-zero length string which only "
            "contains ASCII characters. Asset '{0}' will not be loaded.",
            NameOf(*assets[i]), assets[i]->Guid);
        assets.erase(assets.begin() + ptrdiff_t(i));
    }
}

static void DropShared(AssetList& assets) {
    struct Sharers {
        std::string names;
        int count = 0;
        bool isReported = false;
    };
    std::map<std::string, Sharers> sharers;  // by GUID
    // All are counted before one is dropped, since the first of a group can't tell yet that others
    // follow. The names are joined for a single message per group.
    for (const auto& asset : assets) {
        Sharers& group = sharers[asset->Guid];
        group.names += (group.count++ > 0 ? "', '" : "") + NameOf(*asset);
    }
    std::erase_if(assets, [&](const auto& asset) {
        Sharers& group = sharers.at(asset->Guid);
        if (group.count > 1 && !std::exchange(group.isReported, true)) {
            LogError("Assets '{0}' share the same guid '{1}', this is not allowed. Assets '{0}' will not be loaded.",
                group.names, asset->Guid);
        }
        return group.count > 1;
    });
}

void DropUnusable(AssetList& assets) {
    DropInvalid(assets);
    DropShared(assets);
}

static void LoadAll(AssetList assets) {
    holders.clear();
    sim::SimAssetDB::Init(std::move(assets));
    // Numbers start at 1, so an empty slot 0 keeps index and Id the same.
    holders.resize(1);
    for (int32_t id = 1; id <= sim::SimAssetDB::Count(); ++id)
        holders.push_back(HolderOf(*sim::SimAssetDB::FindAsset(id)));
}

void Init(bool force) {
    if (sim::SimAssetDB::Count() > 0 && !force) return;
    AssetList assets;
    try {
        // Reads into a local list, so a pack that fails to load leaves the database and holders
        // untouched.
        assets = sim::LoadPack(Platform::Current().simulationPack);
    } catch (const std::runtime_error& error) { return LogError("{0}", error.what()); }  // what is loaded stays
    OnAssetLoad().Call(assets);
    DropUnusable(assets);
    LoadAll(std::move(assets));
    LogInfo("Sim Asset Database Loaded");
}

void RemapDatabase(AssetList assets) {
    std::set<std::string> known;
    // Copied as texts, because LoadAll clears the holders they come from.
    for (const SimAssetHolder* holder : AllOf<SimAssetHolder>()) known.insert(holder->SimAsset().Guid);
    LoadAll(std::move(assets));
    for (size_t i = 1; i < holders.size(); ++i) {
        if (known.contains(holders[i]->SimAsset().Guid)) continue;
        // Only the holder goes. The slot stays, or all later numbers would shift, and the
        // simulation still finds its asset.
        holders[i].reset();
        if (Platform::Current().isDevelopmentBuild)
            LogError("EngineDB.RemapDatabase - failed to resolve asset with index {0}", i);
    }
}

void Dispose() {
    holders.clear();
    sim::SimAssetDB::Dispose();
    LogInfo("Sim Asset Database Disposed");
}

}  // namespace vorlan::EngineDB
