#pragma once

#include "player/catalogue/PlayerTitleDataStoreInfo.h"
#include "services/accounts/TitleData.h"

#include <string>
#include <vector>

// Stores put other things on sale from time to time. When they do stands in a schedule for all players, what was drawn
// and bought in each player's own data.
namespace vorlan {

using accounts::TitleDataStoreSalesConfigDayDetails;
using accounts::TitleDataStoreSalesConfigDetails;

const TitleDataStoreSalesConfigDayDetails* ActiveDetails(const TitleDataStoreSalesConfigDetails& schedule, UtcTime now);
bool NeedToCalculateAgain(const TitleDataStoreSalesConfigDetails& schedule, UtcTime lastUserTime, UtcTime now);
UtcTime CalculateNewDate(const TitleDataStoreSalesConfigDetails& schedule, UtcTime now);  // needs an active entry

// As many different ones as the active entry puts on sale.
std::vector<std::string> GetNewSaleItemIds(
    const TitleDataStoreSalesConfigDetails& schedule, std::vector<std::string> itemsWithSale, UtcTime now);

// What the player has of the current sale.
UtcTime DateTimeToGenerateNew(const PlayerTitleDataStoreSalesInfoDetails& sale);  // long ago when nothing was drawn yet
int AmountLeftToBuy(const PlayerTitleDataStoreSalesInfoDetails& sale, std::string_view itemId, int maxAmountToBuy);
bool ItemIsInSale(const PlayerTitleDataStoreSalesInfoDetails& sale, std::string_view itemId, int maxAmountToBuy);
void IncrementItemBought(PlayerTitleDataStoreSalesInfoDetails& sale, const std::string& itemId);

}  // namespace vorlan
