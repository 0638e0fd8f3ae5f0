/*
 * A write drops every record with the same store id before it appends the new one, and a read of
 * an unknown id gives a fresh record that isn't stored.
 */
#include "player/catalogue/StoreCustomDataHolder.h"

#include <algorithm>

namespace vorlan {

PlayFabStoreCustomData StoreCustomDataHolder::GetConfig(const std::string& storeId) const {
    const auto found = std::ranges::find(Configuration, storeId, &PlayFabStoreCustomData::StoreId);
    return found == Configuration.end() ? PlayFabStoreCustomData{.StoreId = storeId} : *found;
}

void StoreCustomDataHolder::SetConfig(PlayFabStoreCustomData config) {
    std::erase_if(Configuration, [&](const PlayFabStoreCustomData& each) { return each.StoreId == config.StoreId; });
    Configuration.push_back(std::move(config));
}

}  // namespace vorlan
