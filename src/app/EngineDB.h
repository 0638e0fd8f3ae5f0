#pragma once

#include "sim/kernel/SimAssetDB.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

// The simulation's assets as the game around the match loads them: out of their pack, checked and numbered the same on
// every client.
namespace vorlan::EngineDB {

using AssetList = std::vector<std::unique_ptr<sim::SimAsset>>;

void Init(bool force = false);  // does nothing when it is loaded already, unless forced
void Dispose();

// Drops assets with GUIDs that can't be used or that others have too, all of them, since nobody could tell which was meant.
void DropUnusable(AssetList& assets);
bool IsValidGuid(std::string_view guid);

// None when there is no such asset or it is of another type.
template <class T>
const T* FindAsset(std::string_view guid) {
    return sim::SimAssetDB::Find<T>(guid);
}
template <class T>
const T* FindAsset(int index) {
    return sim::SimAssetDB::Find<T>(index);
}
template <class T>
std::vector<const T*> AllOf() {  // in the order of their numbers
    return sim::SimAssetDB::FindAll<T>();
}

}  // namespace vorlan::EngineDB
