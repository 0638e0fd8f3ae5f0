/*
 * Joins what a store sells with what the catalogue knows about it, and answers whether an item is
 * shown, owned and at what price. The constructor reads the answer of the backend and keeps the
 * items it finds in the catalogue. The methods of StoreItemWrapper rely on that and use
 * CatalogItem without a check, so an item made elsewhere needs one as well.
 */
#include "store/catalogue/StoreData.h"

#include "app/VorlanManager.h"
#include "backend/PlayFabManager.h"
#include "services/accounts/Rules.h"
#include "store/StoreManager.h"

#include <algorithm>

namespace vorlan {

// Texts of designers, which may be missing.
template <class Record>
static Record ReadText(const std::string& name, const std::string& text) {
    Record record;
    // An empty text leaves the record with its default values.
    if (!text.empty()) ReadJson(JsonPlace(ParseJson(name, text)), record);
    return record;
}

bool StoreItemWrapper::IsVisible() const {
    // An empty list means all builds. A name that isn't a BuildEnvironment matches none.
    const bool isForThisBuild =
        CustomData.Env.empty() || std::ranges::any_of(CustomData.Env, [](const std::string& name) {
            return ToEnum<BuildEnvironment>(name) == VorlanManager::Environment();
        });
    return CustomData.Visible && isForThisBuild && CatalogItem->CustomData &&
           CatalogItem->CustomData->VersionSupported() &&
           accounts::IsOfferOpen(CustomData.SpecialOfferInfo, PlayFabManager::Instance()->ServerTime());
}

// A bundle counts as bought when the player has all its parts; with one still missing it can be
// sold. An item without parts answers for itself.
bool StoreItemWrapper::AlreadyBought() const {
    const auto& bundle = CatalogItem->catalogItem.Bundle;
    if (!bundle || bundle->BundledItems.empty()) return CatalogItem->AlreadyBought();
    return std::ranges::all_of(bundle->BundledItems, [](const std::string& id) {
        const CatalogData::Item item = StoreManager::catalogData.Find(id);
        // A part that the catalogue doesn't know counts as bought, or the bundle could never be
        // complete.
        return !item || item->AlreadyBought();
    });
}

const StoreItemWrapper* StoreItemWrapper::GetLinkedSaleItem(const StoreData& store) const {
    return store.Find(CustomData.LinkedSaleItemId);
}

static std::string PriceText(const accounts::Prices& prices, const std::string& currency) {
    const auto found = prices.find(currency);
    // No price gives an empty text, which differs from a price of "0".
    return found == prices.end() ? "" : std::to_string(found->second);
}

// The price is the store's, the original one the catalogue's. An item listed at 500 and sold here
// for 400 gives "400" and "500". An unknown currency just has no texture.
ItemPrice StoreItemWrapper::GetPrice(const std::string& currency) const {
    const CurrencyConfiguration* config = StoreManager::CurrencyConfig(currency);
    return {.texture = config ? config->texture : nullptr,
        .price = PriceText(StoreItem.VirtualCurrencyPrices, currency),
        .originalPrice = PriceText(CatalogItem->catalogItem.VirtualCurrencyPrices, currency)};
}

StoreData::StoreData(const accounts::GetStoreItemsResult& result)
    : CustomData(ReadText<accounts::StoreCustomData>(result.StoreId, result.MarketingData.Metadata)),
      MarketingData(result.MarketingData) {
    for (const accounts::StoreItem& item : result.Store) {
        const CatalogData::Item known = StoreManager::catalogData.Find(item.ItemId);
        if (known) {
            StoreItems.push_back({.StoreItem = item,
                .CatalogItem = known,
                .CustomData = ReadText<accounts::StoreItemCustomData>(item.ItemId, item.CustomData),
                .LinkedStoreId = result.StoreId});
        } else {
            LogError("Store {0} sells {1}, which the catalogue doesn't know", result.StoreId, item.ItemId);
        }
    }
}

// A store whose single item is the one with EmptyStoreItemId counts as empty too.
bool StoreData::IsEmpty() const {
    return StoreItems.empty() || (StoreItems.size() == 1 && StoreItems.front().StoreItem.ItemId == EmptyStoreItemId);
}

// The pointer leads into StoreItems and lasts until the store is loaded again or changed.
const StoreItemWrapper* StoreData::Find(std::string_view itemId) const {
    const auto found =
        std::ranges::find(StoreItems, itemId, [](const StoreItemWrapper& each) { return each.StoreItem.ItemId; });
    return found == StoreItems.end() ? nullptr : &*found;
}

}  // namespace vorlan
