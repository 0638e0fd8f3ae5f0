/*
 * Turns simulation assets into one run of bytes and back. Each asset goes through its registered
 * type into a bit stream of its own, and the pack keeps those bytes beside the type's name, its
 * shape and the asset's Guid. Reading compares the mark and the shapes first, then runs the same
 * Serialize over a reading stream, so one function per type fixes the layout for both directions.
 */
#include "sim/kernel/AssetPack.h"

#include "sim/kernel/SimAssetTypes.h"

#include <algorithm>
#include <stdexcept>

namespace vorlan::sim {
namespace {

constexpr std::string_view Mark = "Vorlan assets 2";

struct PackedAsset {
    std::string Type;
    uint64_t Shape;
    std::string Guid;
    std::vector<uint8_t> Data;
};
VORLAN_DESCRIBE(PackedAsset, (), (Type, Shape, Guid, Data))

struct Pack {
    std::string Mark;
    std::vector<PackedAsset> Assets;
};
VORLAN_DESCRIBE(Pack, (), (Mark, Assets))

}  // namespace

static PackedAsset PackOne(const SimAsset& asset) {
    const SimAssetType* type = SimAssetTypes::Of(asset);
    if (!type) throw std::logic_error("the type of " + asset.Guid + " is not registered");
    SimBitStream stream = SimBitStream::ForWriting();
    type->Serialize(stream, const_cast<SimAsset&>(asset));  // a writing stream changes nothing
    if (stream.Failed()) throw std::length_error(asset.Guid + " holds a text that is too long");
    return {type->Name, type->Shape, asset.Guid, stream.TakeBytes()};
}

std::vector<uint8_t> WriteAssetPack(std::span<const std::unique_ptr<SimAsset>> assets) {
    Pack pack{std::string(Mark), {}};
    for (const auto& asset : assets) pack.Assets.push_back(PackOne(*asset));
    // Sorting by Guid makes the bytes independent of the order in which the caller holds the
    // assets.
    std::ranges::sort(pack.Assets, {}, &PackedAsset::Guid);
    return ToBytes(pack);
}

std::vector<uint8_t> WriteLoadedAssets() {
    Pack pack{std::string(Mark), {}};
    // Ids start at 1 and run up to Count() inclusive; the entries stay in the order of their ids.
    for (int32_t id = 1; id <= SimAssetDB::Count(); ++id) pack.Assets.push_back(PackOne(*SimAssetDB::FindAsset(id)));
    return ToBytes(pack);
}

std::vector<std::unique_ptr<SimAsset>> ReadAssetPack(std::span<const uint8_t> bytes) {
    auto refuse = [](std::string reason) { throw std::runtime_error("The asset pack is refused: " + reason + "."); };
    Pack pack;
    if (!FromBytes(bytes, pack)) refuse("it is damaged");
    if (pack.Mark != Mark) refuse("it is of another kind or version");
    std::vector<std::unique_ptr<SimAsset>> assets;
    for (const PackedAsset& entry : pack.Assets) {
        const SimAssetType* type = SimAssetTypes::Find(entry.Type);
        // Compared before Serialize runs, so that data written for one shape is not read as
        // another.
        if (!type || type->Shape != entry.Shape)
            refuse("this program knows another " + entry.Type + ", build both from the same sources");
        auto asset = type->Create();
        SimBitStream stream(entry.Data);
        type->Serialize(stream, *asset);
        if (stream.Failed()) refuse(entry.Guid + " is damaged");
        asset->Guid = entry.Guid;
        assets.push_back(std::move(asset));
    }
    return assets;
}

}  // namespace vorlan::sim
