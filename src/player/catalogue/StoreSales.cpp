/*
 * Tells which cheaper entry replaces a normal one for the player, counts what is bought of it, and
 * cuts a daily store down to the day's draw. FindSale and CountSaleItem both go through SalesOf,
 * which renews the player's sale before handing it out, so neither works on an outdated one. This
 * changes the account's data even though the store is passed as const. RotateDaily touches nothing
 * but the store it is given.
 */
#include "player/catalogue/StoreSales.h"

#include "base/ToEnum.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"
#include "services/accounts/DailyRotation.h"
#include "services/accounts/SalesRotation.h"

#include <algorithm>

namespace vorlan {
namespace {

// A store with sales, and the player's part in them.
struct SalesOfPlayer {
    const accounts::TitleDataStoreSalesConfigDetails& Schedule;
    // A reference into the account's data, so that renewing and counting last beyond the call.
    accounts::PlayerTitleDataStoreSalesInfoDetails& Sale;
};

}  // namespace

// None as long as something about it isn't known.
static std::optional<SalesOfPlayer> SalesOf(const StoreData& store) {
    PlayFabAccount& player = PlayFabAccount::Instance();
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const auto type = ToEnum<accounts::PlayerTitleDataStoreTypes>(store.CustomData.StoreType);
    const auto* schedule = type ? accounts::FindSchedule(backend.StoreConfig(), *type) : nullptr;
    if (!schedule || !player.ReadOnlyTitleData.Sales || !backend.ServerTimeRetrieved()) return std::nullopt;
    std::vector<std::string> itemsWithSale;
    // Only items whose sale partner is also in this store may be drawn for a sale.
    for (const StoreItemWrapper& item : store.StoreItems)
        if (item.GetLinkedSaleItem(store)) itemsWithSale.push_back(item.StoreItem.ItemId);
    SalesOfPlayer sales{*schedule, player.ReadOnlyTitleData.Sales->SaleOf(*type)};
    accounts::RenewSale(sales.Sale, *schedule, itemsWithSale, player.PlayFabId, backend.ServerTime());
    return sales;
}

std::optional<RunningSale> FindSale(const StoreData& store, const StoreItemWrapper& normalItem) {
    const StoreItemWrapper* saleItem = normalItem.GetLinkedSaleItem(store);
    const auto sales = saleItem ? SalesOf(store) : std::nullopt;
    if (!sales) return std::nullopt;
    const int left = accounts::AmountLeftToBuy(
        sales->Sale, sales->Schedule, normalItem.StoreItem.ItemId, PlayFabManager::Instance()->ServerTime());
    // Once the player has used up the amount, the normal item is sold again even before the sale
    // ends.
    if (left <= 0) return std::nullopt;
    return RunningSale{*saleItem, accounts::EndOfSale(sales->Sale, sales->Schedule), left};
}

const StoreItemWrapper* FindNormalItem(const StoreData& store, std::string_view saleItemId) {
    // Follows the link backwards, from the sale item to the first entry that names it.
    const auto found = std::ranges::find(
        store.StoreItems, saleItemId, [](const StoreItemWrapper& item) { return item.CustomData.LinkedSaleItemId; });
    return found == store.StoreItems.end() ? nullptr : &*found;
}

// As the service has just done.
void CountSaleItem(const StoreItemWrapper& boughtItem) {
    const StoreData& store = StoreManager::KnownStore(boughtItem.LinkedStoreId);
    // Counted under the normal item's id, the same key by which FindSale asks for the amount left.
    const StoreItemWrapper* normalItem = FindNormalItem(store, boughtItem.StoreItem.ItemId);
    if (const auto sales = normalItem ? SalesOf(store) : std::nullopt)
        accounts::IncrementItemBought(sales->Sale, normalItem->StoreItem.ItemId);
}

void RotateDaily(StoreData& store, UtcTime day) {
    if (!store.CustomData.Roulation.Enabled) return;
    std::vector<accounts::DailyCandidate> all;
    // IsVisible also makes sure that CustomData is there, which the candidate reads unchecked.
    for (const StoreItemWrapper& item : store.StoreItems)
        if (item.IsVisible())
            all.push_back({item.StoreItem.ItemId, item.CatalogItem->CustomData->ItemType(),
                item.CatalogItem->CustomData->ItemLevel(), !item.CatalogItem->IsSculptureTooMany()});
    std::vector<StoreItemWrapper> sold;
    // The draw must return only ids out of `all`, as Find's result is used unchecked. The entries
    // are copied before StoreItems is replaced, since Find points into it.
    for (const std::string& id : accounts::DrawDailyItems(store.CustomData.Roulation, all, day))
        sold.push_back(*store.Find(id));
    store.StoreItems = std::move(sold);
}

}  // namespace vorlan
