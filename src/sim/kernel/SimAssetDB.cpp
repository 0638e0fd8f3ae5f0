#include "sim/kernel/SimAssetDB.h"

#include "base/Log.h"
#include "sim/kernel/Crc64.h"
#include "sim/kernel/SimAssetTypes.h"

#include <algorithm>
#include <unordered_map>

namespace vorlan::sim {
namespace {

struct Database {
    std::vector<std::unique_ptr<SimAsset>> byId;  // the first place stays empty
    std::unordered_map<std::string_view, SimAsset*> byGuid;
    uint32_t generation = 1;
    uint32_t hashedGeneration = 0;
    uint64_t contentHash = 0;
};

}  // namespace

static Database database;

void SimAssetDB::Init(std::vector<std::unique_ptr<SimAsset>> assets) {
    Dispose();
    std::ranges::sort(assets, {}, [](const auto& asset) { return std::string_view(asset->Guid); });
    database.byId.emplace_back();
    for (auto& asset : assets) {
        if (!database.byGuid.try_emplace(asset->Guid, asset.get()).second) {
            LogError("Two assets have the GUID {0}, the second is dropped.", asset->Guid);
            continue;
        }
        asset->Id = int32_t(database.byId.size());
        database.byId.push_back(std::move(asset));
    }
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
}

void SimAssetDB::Dispose() {
    ++database.generation;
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

uint64_t SimAssetDB::ContentHash() {
    if (std::exchange(database.hashedGeneration, database.generation) == database.generation)
        return database.contentHash;
    SimBitStream stream = SimBitStream::ForWriting();
    for (int32_t id = 1; id <= Count(); ++id) {
        SimAsset& asset = *database.byId[size_t(id)];
        Serialize(stream, asset.Guid);
        if (const SimAssetType* type = SimAssetTypes::Of(asset)) type->Serialize(stream, asset);
    }
    return database.contentHash = Crc64(stream.TakeBytes());
}

}  // namespace vorlan::sim
