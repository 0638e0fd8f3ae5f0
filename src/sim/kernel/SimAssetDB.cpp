/*
 * Keeps the assets of the simulation in one database for the whole process, reached by number or
 * by GUID. Init empties the old content, then sorts and numbers the new assets, resolves their
 * links, calls Loaded on them and at last hashes the content. These steps build on each other and
 * can't change places. Nothing here takes a lock.
 */
#include "sim/kernel/SimAssetDB.h"

#include "base/Log.h"
#include "sim/kernel/Crc64.h"
#include "sim/kernel/SimAssetTypes.h"

#include <algorithm>
#include <unordered_map>

namespace vorlan::sim {
namespace {

// byId owns the assets. The keys of byGuid are views into their Guid strings, so a Guid must not
// change while its asset is stored here.
struct Database {
    std::vector<std::unique_ptr<SimAsset>> byId;  // the first place stays empty
    std::unordered_map<std::string_view, SimAsset*> byGuid;
    // Starts at 1 because a link that was never resolved has 0 and must not take its empty result
    // for a current one.
    uint32_t generation = 1;
    uint64_t contentHash = 0;
};

}  // namespace

static Database database;

static uint64_t HashContent() {
    SimBitStream stream = SimBitStream::ForWriting();
    for (size_t i = 1; i < database.byId.size(); ++i) {
        SimAsset& asset = *database.byId[i];
        // The GUID is written by hand since it isn't a described field. An asset of an
        // unregistered type adds only its GUID to the hash.
        Serialize(stream, asset.Guid);
        if (const SimAssetType* type = SimAssetTypes::Of(asset)) type->Serialize(stream, asset);
    }
    return Crc64(stream.TakeBytes());
}

void SimAssetDB::Init(std::vector<std::unique_ptr<SimAsset>> assets) {
    Dispose();
    std::ranges::sort(assets, {}, [](const auto& asset) { return std::string_view(asset->Guid); });
    database.byId.emplace_back();
    for (auto& asset : assets) {
        if (!database.byGuid.try_emplace(asset->Guid, asset.get()).second) {
            LogError("Two assets have the GUID {0}, the second is dropped.", asset->Guid);
            continue;
        }
        // The size before the push is the asset's place, from 1 on. A dropped asset uses up no
        // number.
        asset->Id = int32_t(database.byId.size());
        database.byId.push_back(std::move(asset));
    }
    // A loop of its own, because a Loaded may follow links to assets that come later in the order.
    // No list is passed, so broken links aren't reported here.
    for (size_t i = 1; i < database.byId.size(); ++i)
        if (const SimAssetType* type = SimAssetTypes::Of(*database.byId[i]))
            type->ResolveLinks(*database.byId[i], nullptr);
    for (size_t i = 1; i < database.byId.size(); ++i) {
        SimAsset& asset = *database.byId[i];
        try {
            asset.Loaded();
        } catch (const std::exception& error) {  // the others can still be used
            LogError("The asset {0} can't be prepared: {1}", asset.Guid, error.what());
        }
    }
    database.contentHash = HashContent();
}

void SimAssetDB::Dispose() {
    // Makes links give up the pointers they keep: Instance sees another generation and searches
    // again.
    ++database.generation;
    database.contentHash = 0;
    for (auto& asset : database.byId)
        if (asset) asset->Disposed();
    database.byGuid.clear();
    database.byId.clear();
}

const SimAsset* SimAssetDB::FindAsset(int32_t id) {
    return id > 0 && size_t(id) < database.byId.size() ? database.byId[size_t(id)].get() : nullptr;
}

const SimAsset* SimAssetDB::FindAsset(std::string_view guid) {
    if (guid.empty()) return nullptr;
    auto entry = database.byGuid.find(guid);
    return entry == database.byGuid.end() ? nullptr : entry->second;
}

int32_t SimAssetDB::Count() { return std::max(int32_t(database.byId.size()) - 1, 0); }

uint32_t SimAssetDB::Generation() { return database.generation; }

uint64_t SimAssetDB::ContentHash() { return database.contentHash; }

}  // namespace vorlan::sim
