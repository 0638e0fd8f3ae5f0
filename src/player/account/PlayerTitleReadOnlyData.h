#pragma once

#include "services/accounts/Records.h"
#include "services/accounts/SalesRotation.h"

#include <optional>

namespace vorlan {

using accounts::PlayerTitleReadOnlyDataGeneral;
using accounts::PlayerTitleReadOnlyDataStoreInfo;

// What only the service writes about a player.
class PlayerTitleReadOnlyData {
public:
    std::optional<PlayerTitleReadOnlyDataGeneral> General;      // chest slots; none before they have come
    std::optional<PlayerTitleReadOnlyDataStoreInfo> StoreInfo;  // what was bought today
    std::optional<accounts::PlayerTitleDataStoreInfo> Sales;

    void Update(const accounts::UserData& data);
    void UpdateGeneral(PlayerTitleReadOnlyDataGeneral general);
    void UpdateStoreInfo(PlayerTitleReadOnlyDataStoreInfo storeInfo);
};

}  // namespace vorlan
