/*
 * Holds the registry of asset types, one entry for each C++ type, searched by name when assets are
 * created and by type when they are handled.
 */
#include "sim/kernel/SimAssetTypes.h"

#include <map>
#include <typeindex>

namespace vorlan::sim {

static std::map<std::type_index, SimAssetType>& Types() {
    static std::map<std::type_index, SimAssetType> types;
    return types;
}

void SimAssetTypes::Add(const std::type_info& type, SimAssetType entry) { Types()[type] = std::move(entry); }

const SimAssetType* SimAssetTypes::Find(std::string_view name) {
    for (auto& [index, type] : Types())
        if (type.Name == name) return &type;
    return nullptr;
}

const SimAssetType* SimAssetTypes::Of(const SimAsset& asset) {
    // Looks up the object's actual class. A class derived from a registered one isn't found unless
    // it was added itself.
    auto entry = Types().find(typeid(asset));
    return entry == Types().end() ? nullptr : &entry->second;
}

}  // namespace vorlan::sim
