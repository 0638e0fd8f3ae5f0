#pragma once

#include "base/Time.h"

#include <string>
#include <vector>

namespace vorlan {

enum class PlayerTitleDataStoreTypes { Coins, Sales };
VORLAN_DESCRIBE_ENUM(PlayerTitleDataStoreTypes, Coins, Sales)

struct PlayerTitleDataStoreSalesItemBoughtInfo {
    std::string ItemId;
    int Total = 0;
};
VORLAN_DESCRIBE(PlayerTitleDataStoreSalesItemBoughtInfo, (), (ItemId, Total))

// What is on sale for a player, and how much of it he has bought.
struct PlayerTitleDataStoreSalesInfoDetails {
    std::string DateToGenerateNew;
    std::vector<std::string> CurrentSaleItemIds;
    std::vector<PlayerTitleDataStoreSalesItemBoughtInfo> ItemsBought;
};
VORLAN_DESCRIBE(PlayerTitleDataStoreSalesInfoDetails, (), (DateToGenerateNew, CurrentSaleItemIds, ItemsBought))

struct PlayerTitleDataStoreInfoDetails {
    std::string StoreType;  // a name of PlayerTitleDataStoreTypes
    PlayerTitleDataStoreSalesInfoDetails SalesDetails;
};
VORLAN_DESCRIBE(PlayerTitleDataStoreInfoDetails, (), (StoreType, SalesDetails))

struct PlayerTitleDataStoreInfo {
    std::vector<PlayerTitleDataStoreInfoDetails> Details;

    PlayerTitleDataStoreInfoDetails GetDetails(
        PlayerTitleDataStoreTypes type) const;  // a new record when there is none
    void SetDetails(PlayerTitleDataStoreInfoDetails details);
};
VORLAN_DESCRIBE(PlayerTitleDataStoreInfo, (), (Details))

}  // namespace vorlan
