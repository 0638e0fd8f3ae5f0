#pragma once

#include "app/SimAssetHolder.h"
#include "base/Listeners.h"
#include "sim/kernel/SimAssetDB.h"

#include <memory>
#include <string_view>
#include <vector>

// The simulation's assets as the game around the match loads them: out of their pack, checked and numbered the same on
// every client, each with a holder for what the simulation needn't know.
namespace vorlan::EngineDB {

using AssetList = std::vector<std::unique_ptr<sim::SimAsset>>;

// Told of what is about to be loaded, so that others can add assets and take some away. The rest is checked afterwards.
Listeners<AssetList&>& OnAssetLoad();

void Init(bool force = false);  // does nothing when it is loaded already, unless forced
void Dispose();
// Takes the assets of a match that was recorded in place of today's, which may make another match of it. What the game
// around the match knows of each is today's, found by its GUID.
void RemapDatabase(AssetList assets);

// Drops assets with GUIDs that can't be used or that others have too, all of them, since nobody could tell which was meant.
void DropUnusable(AssetList& assets);
bool IsValidGuid(std::string_view guid);

// Every asset of a type gets a holder of another one, from the next Init on.
using MakeHolder = std::unique_ptr<SimAssetHolder> (*)(const sim::SimAsset& asset);  // none for other assets
bool UseHolder(MakeHolder make);
template <class Asset, class Holder>
bool UseHolder() {
    return UseHolder([](const sim::SimAsset& asset) -> std::unique_ptr<SimAssetHolder> {
        const Asset* found = sim::AssetCast<Asset>(&asset);
        return found ? std::make_unique<Holder>(*found) : nullptr;
    });
}

const std::vector<std::unique_ptr<SimAssetHolder>>& All();  // by the numbers of their assets; the first one is empty

// None when there is no such asset or its holder is of another type.
template <class Holder>
const Holder* FindAsset(int index) {
    return size_t(index) < All().size() ? dynamic_cast<const Holder*>(All()[size_t(index)].get()) : nullptr;
}
template <class Holder>
const Holder* FindAsset(const sim::SimAsset* asset) {
    return asset ? FindAsset<Holder>(asset->Id) : nullptr;
}
template <class Holder>
const Holder* FindAsset(std::string_view guid) {
    return FindAsset<Holder>(sim::SimAssetDB::FindAsset(guid));
}
template <class Holder>
std::vector<const Holder*> AllOf() {
    std::vector<const Holder*> found;
    for (int i = 1; i < int(All().size()); ++i)
        if (const Holder* holder = FindAsset<Holder>(i)) found.push_back(holder);
    return found;
}

}  // namespace vorlan::EngineDB
