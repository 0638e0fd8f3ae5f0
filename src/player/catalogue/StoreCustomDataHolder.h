#pragma once

#include "base/Describe.h"

#include <string>
#include <vector>

namespace vorlan {

struct PlayFabStoreCustomData {
    std::string StoreId;
    int UnreadMessageId = 0;  // the newest message of the store that the player has seen
};
VORLAN_DESCRIBE(PlayFabStoreCustomData, (), (StoreId, UnreadMessageId))

// What this device remembers of the stores.
struct StoreCustomDataHolder {
    std::vector<PlayFabStoreCustomData> Configuration;

    PlayFabStoreCustomData GetConfig(const std::string& storeId) const;  // a new record when there is none
    void SetConfig(PlayFabStoreCustomData config);
};
VORLAN_DESCRIBE(StoreCustomDataHolder, (), (Configuration))

}  // namespace vorlan
