/*
 * Shows what stores offer and sells it. A purchase finds its store in the content, lets TakeOffer
 * check the entry, the price and the player, then takes the payment and grants the item. Ordinary
 * stores and those with a daily selection have an operation each, and each turns away the other's
 * stores. Items sold once are remembered in the purchase table, daily purchases and sales in the
 * player's read-only data.
 */
#include "services/accounts/Chests.h"
#include "services/accounts/DailyRotation.h"
#include "services/accounts/Holdings.h"
#include "services/accounts/Operations.h"
#include "services/accounts/PlayerData.h"
#include "services/accounts/Rules.h"
#include "services/accounts/SalesRotation.h"

#include <algorithm>

namespace vorlan::accounts {

// Returns a reference into the content that all calls share; whoever wants to change the store
// needs a copy.
static const GetStoreItemsResult& FindStore(Transaction& call, const std::string& id) {
    const auto found = call.Content.Stores.find(id);
    if (found == call.Content.Stores.end()) throw Error{ErrorCode::General, "There is no such store"};
    return found->second;
}

// What the designers say about something, if anything.
template <class Record>
static Record ReadText(const std::string& name, const std::string& text) {
    // An empty text gives a record with its defaults, so callers can read the fields without
    // asking whether anything was written.
    return text.empty() ? Record() : ParseRecord<Record>(name, text);
}

// Items outside SoldOnce are never sold out, and for them the database isn't asked. The row is
// sought by store as well, so the same item may still be sold elsewhere.
static bool IsSoldOut(Transaction& call, const std::string& store, const std::string& item) {
    return std::ranges::count(call.Content.Rules.SoldOnce, item) > 0 &&
           call.Db.One<int64_t>(
               "SELECT day FROM purchase WHERE player = :1 AND store = :2 AND item = :3", call.Player, store, item);
}

static GetCatalogItemsResult GetCatalogItems(Transaction& call, const GetCatalogItemsRequest&) {
    return {call.Content.Catalog};
}

static GetStoreItemsResult GetStoreItems(Transaction& call, const GetStoreItemsRequest& request) {
    // A copy, as the next line removes what this player can't buy again.
    GetStoreItemsResult store = FindStore(call, request.StoreId);
    std::erase_if(store.Store, [&](const StoreItem& item) { return IsSoldOut(call, store.StoreId, item.ItemId); });
    // A store is never shown empty. This entry exists only in the answer: a purchase goes by the
    // content's own list, so it can't be bought unless the store lists it there.
    if (store.Store.empty()) store.Store.push_back({.ItemId = call.Content.Rules.EmptyStoreItemId});
    return store;
}

static StoreCustomData RemarksOn(const GetStoreItemsResult& store) {
    return ReadText<StoreCustomData>(store.StoreId, store.MarketingData.Metadata);
}
static StoreItemCustomData RemarksOn(const StoreItem& entry) {
    return ReadText<StoreItemCustomData>(entry.ItemId, entry.CustomData);
}

// In this build, and as long as its offer lasts.
static bool IsOpen(Transaction& call, const StoreItem& entry) {
    const StoreItemCustomData offer = RemarksOn(entry);
    // No names at all means every build. A name that ToEnum doesn't know matches none, so an entry
    // with only such names stays closed.
    const bool isForThisBuild = offer.Env.empty() || std::ranges::any_of(offer.Env, [&](const std::string& name) {
        return ToEnum<BuildEnvironment>(name) == call.Environment;
    });
    if (!offer.Visible || !isForThisBuild || !IsOfferOpen(offer.SpecialOfferInfo, call.Now)) return false;
    // The item may set a second limit, counted from the day the player was created, besides that
    // of the store's entry. Both have to be open.
    const auto& special = call.Content.CustomData(entry.ItemId).SpecialOfferInformation;
    if (!special.StartTimeFromCreated) return true;
    const auto created = call.Db.One<int64_t>("SELECT created FROM player WHERE id = :1", call.Player);
    return IsOfferOpen(special, TimeOf(std::get<0>(created.value())), call.Now);
}

// Whether the player has all of it that he could ever use.
static bool IsOwned(Transaction& call, const CatalogItem& item) {
    // A bundle is owned once all its parts are, and a part may be a bundle itself. Parts that the
    // catalogue doesn't know count as owned, or they would keep the bundle on sale for ever. An
    // empty bundle is treated like any other item.
    if (item.Bundle && !item.Bundle->BundledItems.empty())
        return std::ranges::all_of(item.Bundle->BundledItems, [&](const std::string& id) {
            const CatalogItem* part = call.Content.FindItem(id);
            return !part || IsOwned(call, *part);
        });
    // Whoever has the item that stands for all characters owns each of them, though none is in his
    // inventory.
    const bool isWithAllCharacters =
        call.Content.IsCharacter(item.ItemId) && Owns(call, call.Content.Rules.AllCharactersItemId);
    return isWithAllCharacters || IsSculptureTooMany(call, item.ItemId) ||
           !IsPurchasable(item, [&](const std::string& id) { return Owns(call, id); });
}

static std::vector<std::string> SoldToday(Transaction& call, const GetStoreItemsResult& store) {
    std::vector<DailyCandidate> all;
    for (const StoreItem& entry : store.Store)
        if (IsOpen(call, entry))
            all.push_back({entry.ItemId,
                ToEnum<CatalogItemType>(call.Content.CustomData(entry.ItemId).Type).value_or(CatalogItemType::None),
                call.Content.Rarity(entry.ItemId), !IsSculptureTooMany(call, entry.ItemId)});
    return DrawDailyItems(RemarksOn(store).Roulation, all, call.Now);
}

// Some items only stand for others while those are on sale. Counts one more that this player buys, if he finds it there now.
static bool TryTakeFromSale(Transaction& call, const GetStoreItemsResult& store, const std::string& normalItemId) {
    const auto type = ToEnum<PlayerTitleDataStoreTypes>(RemarksOn(store).StoreType);
    const auto* schedule = type ? FindSchedule(call.Config().Store, *type) : nullptr;
    if (!schedule) return false;
    // Holds the normal items, not those sold in their place: if A names B as its LinkedSaleItemId,
    // A is in this list and B is what the player buys.
    std::vector<std::string> itemsWithSale;
    for (const StoreItem& entry : store.Store)
        if (!RemarksOn(entry).LinkedSaleItemId.empty()) itemsWithSale.push_back(entry.ItemId);
    auto sales = ReadOnlyData<PlayerTitleDataStoreInfo>(call, SalesKey);
    // Refers into `sales`, so writing `sales` below saves what is changed here.
    PlayerTitleDataStoreSalesInfoDetails& sale = sales.SaleOf(*type);
    // Has to come before the amount is read, so that it is counted for the sale of this moment and
    // not for one saved earlier. If nothing is left, the renewed sale isn't saved.
    RenewSale(sale, *schedule, itemsWithSale, call.Player, call.Now);
    if (AmountLeftToBuy(sale, *schedule, normalItemId, call.Now) <= 0) return false;
    IncrementItemBought(sale, normalItemId);
    WriteReadOnlyData(call, SalesKey, sales);
    return true;
}

// Whether the store sells this item now, at this price, to this player. Who is refused changes nothing.
static const CatalogItem& TakeOffer(
    Transaction& call, const GetStoreItemsResult& store, const PurchaseItemRequest& request) {
    const auto entry = std::ranges::find(store.Store, request.ItemId, &StoreItem::ItemId);
    const CatalogItem* item = call.Content.FindItem(request.ItemId);
    if (entry == store.Store.end() || !item || IsSoldOut(call, store.StoreId, request.ItemId))
        throw Error{ErrorCode::General, "This store doesn't sell that"};
    if (!IsOpen(call, *entry)) throw Error{ErrorCode::General, "This offer is over"};
    // The request says which price the player has seen. With 100 in the store and 90 in the
    // request nothing is sold, nor does he ever pay more than he agreed to.
    const auto price = entry->VirtualCurrencyPrices.find(request.VirtualCurrency);
    if (price == entry->VirtualCurrencyPrices.end() || int64_t(price->second) != request.Price)
        throw Error{ErrorCode::General, "The price has changed"};
    if (IsOwned(call, *item)) throw Error{ErrorCode::General, "That is owned already"};
    // Looks for the entry that this item replaces during a sale. An item that no entry names this
    // way needs no sale.
    const auto normal = std::ranges::find_if(
        store.Store, [&](const StoreItem& each) { return RemarksOn(each).LinkedSaleItemId == request.ItemId; });
    // Must remain the last check, because it already writes down the purchase; a refusal after it
    // would come too late to change nothing.
    if (normal != store.Store.end() && !TryTakeFromSale(call, store, normal->ItemId))
        throw Error{ErrorCode::General, "That isn't on sale"};
    return *item;
}

static void Remember(Transaction& call, const PurchaseItemRequest& request) {
    // Keeps one row for each player, store and item. Buying again only moves the day, and
    // IsSoldOut asks merely whether the row exists.
    call.Db.Do(
        "INSERT INTO purchase (player, store, item, day) VALUES (:1, :2, :3, :4) "
        "ON CONFLICT (player, store, item) DO UPDATE SET day = excluded.day",
        call.Player, request.StoreId, request.ItemId, call.Day());
}

static bool Rotates(const GetStoreItemsResult& store) { return RemarksOn(store).Roulation.Enabled; }

static PurchaseItemResult PurchaseItem(Transaction& call, const PurchaseItemRequest& request) {
    const GetStoreItemsResult& store = FindStore(call, request.StoreId);
    // Otherwise this operation would be a way round the limit of one purchase a day that the other
    // one keeps.
    if (Rotates(store)) throw Error{ErrorCode::General, "This store sells an item once a day"};
    const CatalogItem& item = TakeOffer(call, store, request);
    // Payment comes after all checks of the offer and before the item is granted.
    if (!TryPay(call, request.VirtualCurrency, request.Price))
        throw Error{ErrorCode::InsufficientFunds, "There are too few coins"};
    if (std::ranges::count(call.Content.Rules.SoldOnce, item.ItemId)) Remember(call, request);
    return {Grant(call, item)};
}

static PurchaseRoulationStoreItemResult PurchaseRoulationStoreItem(
    Transaction& call, const PurchaseRoulationStoreItemRequest& request) {
    using Code = PurchaseRoulationStoreItemResultCode;
    const PurchaseItemRequest& purchase = request.PurchaseRequest;
    PurchaseRoulationStoreItemResult result;
    // Refusals that the game can explain to its player go into the result as a code, with Success
    // left unset. Requests that don't fit the offer are thrown as errors.
    const auto refuse = [&](Code code, const char* message) {
        result.ErrorDetail = code;
        result.Message = message;
        return result;
    };
    const auto store = call.Content.Stores.find(purchase.StoreId);
    if (store == call.Content.Stores.end() || !Rotates(store->second))
        return refuse(Code::NoRoulationStore, "This store has no daily offers");

    auto info = ReadOnlyData<PlayerTitleReadOnlyDataStoreInfo>(call, StoreInformationKey);
    auto entry =
        std::ranges::find(info.StoreInfo, purchase.StoreId, &PlayerTitleReadOnlyDataStoreDetailedInfo::StoreId);
    if (entry == info.StoreInfo.end()) entry = info.StoreInfo.insert(entry, {.StoreId = purchase.StoreId});
    const std::string today = FormatTime(std::chrono::floor<std::chrono::days>(call.Now));
    // Only the current day is remembered: an entry with yesterday's date and two items becomes one
    // of today with none, so both can be bought again.
    if (entry->BoughtAtDay != today) *entry = {purchase.StoreId, today, {}};
    if (std::ranges::count(entry->ItemIds, purchase.ItemId))
        return refuse(Code::AlreadyPurchased, "That was bought today already");

    // The selection is drawn again for each purchase, so what counts is what the service finds for
    // this moment, not what the request claims.
    if (!std::ranges::count(SoldToday(call, store->second), purchase.ItemId))
        throw Error{ErrorCode::General, "This store doesn't sell that today"};
    const CatalogItem& item = TakeOffer(call, store->second, purchase);
    if (!TryPay(call, purchase.VirtualCurrency, purchase.Price))
        return refuse(Code::InsufficientFunds, "There are too few coins");
    // `entry` points into `info`, so this also changes what is saved and what goes back to the
    // game.
    entry->ItemIds.push_back(item.ItemId);
    WriteReadOnlyData(call, StoreInformationKey, info);
    result.PurchaseResult = {Grant(call, item)};
    result.PlayerProfileStoreInfo = info;
    result.Success = true;
    return result;
}

void AddStoreOperations(Operations& operations) {
    operations.Add(GetCatalogItems);
    operations.Add(GetStoreItems);
    operations.Add(PurchaseItem);
    // This one is called by name through ExecuteCloudScript, so the text has to match the
    // FunctionName that games send.
    operations.AddFunction("PurchaseRoulationStoreItem", PurchaseRoulationStoreItem);
}

}  // namespace vorlan::accounts
