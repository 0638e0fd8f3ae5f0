#pragma once

#include "services/accounts/TitleData.h"

// Stores put other things on sale from time to time. When they do stands in a schedule for all players. What a player finds
// there follows from who he is and when he looks, so that game and service needn't tell each other; what he has bought of it
// the service counts.
namespace vorlan::accounts {

enum class PlayerTitleDataStoreTypes { Coins, Sales };
VORLAN_DESCRIBE_ENUM(PlayerTitleDataStoreTypes, Coins, Sales)

enum class TitleDataStoreSalesFrequency { Daily, Weekly };
VORLAN_DESCRIBE_ENUM(TitleDataStoreSalesFrequency, Daily, Weekly)

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
VORLAN_DESCRIBE_ENUM(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

struct PlayerTitleDataStoreSalesItemBoughtInfo {
    std::string ItemId;
    int32_t Total = 0;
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

// A player's read-only data "StoreInfo".
struct PlayerTitleDataStoreInfo {
    std::vector<PlayerTitleDataStoreInfoDetails> Details;

    PlayerTitleDataStoreSalesInfoDetails& SaleOf(PlayerTitleDataStoreTypes type);  // a new one when there is none
};
VORLAN_DESCRIBE(PlayerTitleDataStoreInfo, (), (Details))

const TitleDataStoreSalesConfigDetails* FindSchedule(
    const TitleDataStoreConfig& config, PlayerTitleDataStoreTypes type);
const TitleDataStoreSalesConfigDayDetails* ActiveDetails(const TitleDataStoreSalesConfigDetails& schedule, UtcTime now);
bool NeedToCalculateAgain(const TitleDataStoreSalesConfigDetails& schedule, UtcTime lastUserTime, UtcTime now);
UtcTime CalculateNewDate(const TitleDataStoreSalesConfigDetails& schedule, UtcTime now);  // needs an active entry

// Draws anew when that is due: as many different ones as the active entry puts on sale.
void RenewSale(PlayerTitleDataStoreSalesInfoDetails& sale, const TitleDataStoreSalesConfigDetails& schedule,
    std::vector<std::string> itemsWithSale, const std::string& player, UtcTime now);

// When another one is drawn: every week that is due from the first minute of its day, whatever the hour.
UtcTime EndOfSale(const PlayerTitleDataStoreSalesInfoDetails& sale, const TitleDataStoreSalesConfigDetails& schedule);
// Of a thing that is on sale now; 0 for all others.
int AmountLeftToBuy(const PlayerTitleDataStoreSalesInfoDetails& sale, const TitleDataStoreSalesConfigDetails& schedule,
    std::string_view itemId, UtcTime now);
void IncrementItemBought(PlayerTitleDataStoreSalesInfoDetails& sale, const std::string& itemId);

}  // namespace vorlan::accounts
