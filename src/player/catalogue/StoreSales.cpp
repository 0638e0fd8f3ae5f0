#include "player/catalogue/StoreSales.h"

#include "base/ToEnum.h"
#include "player/account/PlayFabManager.h"
#include "player/catalogue/SalesRotation.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {
namespace {

// A store with sales, and the player's part in them. None as long as something about it isn't known.
struct SalesOfPlayer {
    const TitleDataStoreSalesConfigDetails& Schedule;
    PlayerTitleDataStoreInfoDetails Details;
};

}  // namespace

static std::optional<SalesOfPlayer> SalesOf(const StoreData& store) {
    const PlayerTitleData& player = PlayFabAccount::Instance().TitleData;
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const auto type = ToEnum<PlayerTitleDataStoreTypes>(store.CustomData.StoreType);
    if (!type || !player.dataRetrieved || !backend.ServerTimeRetrieved()) return std::nullopt;
    for (const accounts::TitleDataStoreConfigDetails& config : backend.StoreConfig().Config)
        if (ToEnum<PlayerTitleDataStoreTypes>(config.StoreType) == type)
            return SalesOfPlayer{config.SaleDetails, player.StoreInformation.GetDetails(*type)};
    return std::nullopt;
}

static void Upload(const PlayerTitleDataStoreInfoDetails& details) {
    PlayerTitleData& player = PlayFabAccount::Instance().TitleData;
    player.StoreInformation.SetDetails(details);
    player.UpdateUserData();
}

void UpdatePlayerTitleStoreInformation(const StoreData& store) {
    auto sales = SalesOf(store);
    const UtcTime now = PlayFabManager::Instance()->ServerTime();
    if (!sales || !NeedToCalculateAgain(sales->Schedule, DateTimeToGenerateNew(sales->Details.SalesDetails), now))
        return;
    std::vector<std::string> itemsWithSale;
    for (const StoreItemWrapper& item : store.StoreItems)
        if (item.GetLinkedSaleItem(store)) itemsWithSale.push_back(item.StoreItem.ItemId);
    sales->Details.SalesDetails = {.DateToGenerateNew = FormatTime(CalculateNewDate(sales->Schedule, now)),
        .CurrentSaleItemIds = GetNewSaleItemIds(sales->Schedule, itemsWithSale, now)};
    Upload(sales->Details);
}

std::optional<RunningSale> FindSale(const StoreData& store, const StoreItemWrapper& normalItem) {
    const StoreItemWrapper* saleItem = normalItem.GetLinkedSaleItem(store);
    const auto sales = saleItem ? SalesOf(store) : std::nullopt;
    if (!sales) return std::nullopt;
    const UtcTime now = PlayFabManager::Instance()->ServerTime();
    const PlayerTitleDataStoreSalesInfoDetails& sale = sales->Details.SalesDetails;
    const auto* active = ActiveDetails(sales->Schedule, now);
    const UtcTime end = DateTimeToGenerateNew(sale);
    const std::string& id = normalItem.StoreItem.ItemId;
    if (!active || now >= end || !ItemIsInSale(sale, id, active->MaxAmount)) return std::nullopt;
    return RunningSale{*saleItem, end, AmountLeftToBuy(sale, id, active->MaxAmount)};
}

const StoreItemWrapper* FindNormalItem(const StoreData& store, std::string_view saleItemId) {
    const auto found = std::ranges::find(
        store.StoreItems, saleItemId, [](const StoreItemWrapper& item) { return item.CustomData.LinkedSaleItemId; });
    return found == store.StoreItems.end() ? nullptr : &*found;
}

// The player is asked for the normal item's id, under which the sale was drawn.
void CountSaleItem(const StoreItemWrapper& boughtItem) {
    const StoreData& store = StoreManager::StoresData[boughtItem.LinkedStoreId];
    const StoreItemWrapper* normalItem = FindNormalItem(store, boughtItem.StoreItem.ItemId);
    auto sales = normalItem ? SalesOf(store) : std::nullopt;
    if (!sales) return;
    IncrementItemBought(sales->Details.SalesDetails, normalItem->StoreItem.ItemId);
    Upload(sales->Details);
}

}  // namespace vorlan
