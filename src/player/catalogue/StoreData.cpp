/*
 * Joins a store as the service sends it with the catalogue, and answers what menus ask of its
 * entries: whether they show, when their offer ends, whether they are bought and what they cost.
 * The constructor looks up each entry's catalogue item once and drops those without one, so the
 * methods use CatalogItem unchecked. For that the catalogue must be loaded before a store is
 * built. Purchases, profile and server time are read anew on each call, so answers can change
 * while the store stays the same.
 */
#include "player/catalogue/StoreData.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/platform/StoredRecord.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"
#include "services/accounts/Rules.h"

#include <algorithm>

namespace vorlan {

// What the designers say about something, if anything; none when nobody can read it.
template <class Record>
static std::optional<Record> ReadRemarks(const std::string& name, const std::string& text) {
    // Empty text gives a default record rather than none, so the constructor keeps an item that
    // has no remarks.
    return text.empty() ? Record() : ReadStored<Record>(name, text);
}

// An account that is only half known has no offers for new ones.
static bool IsOfferOpen(const StoreItemWrapper& item) {
    const UtcTime now = PlayFabManager::Instance()->ServerTime();
    const auto& special = item.CatalogItem->CustomData->SpecialOfferInformation;
    const auto& profile = PlayFabAccount::Instance().PlayerProfile;
    // Both offers must be open: the entry's own in this store and that of the catalogue item,
    // which also takes the account's creation time.
    return accounts::IsOfferOpen(item.CustomData.SpecialOfferInfo, now) &&
           accounts::IsOfferOpen(special, profile ? profile->Created : UtcTime(), now);
}

bool StoreItemWrapper::IsVisible() const {
    // An empty list fits every build. A name that isn't a known environment matches none, so a
    // list of only such names hides the item.
    const bool isForThisBuild =
        CustomData.Env.empty() || std::ranges::any_of(CustomData.Env, [](const std::string& name) {
            return ToEnum<BuildEnvironment>(name) == VorlanManager::Environment();
        });
    // The catalogue item's CustomData is tested before VersionSupported and IsOfferOpen, because
    // both read it unchecked.
    return CustomData.Visible && isForThisBuild && CatalogItem->CustomData &&
           CatalogItem->CustomData->VersionSupported() && IsOfferOpen(*this);
}

std::optional<UtcTime> StoreItemWrapper::OfferEnd() const {
    const accounts::StoreItemSpecialOfferInfo& offer = CustomData.SpecialOfferInfo;
    // A readable start of the store's own offer wins over one counted from the account's creation.
    // With HoursLife 48, a start on Monday at 10:00 ends on Wednesday at 10:00.
    if (const auto start = ParseTime(offer.StartTime)) return *start + std::chrono::hours(offer.HoursLife);
    const auto& profile = PlayFabAccount::Instance().PlayerProfile;
    const auto& special = CatalogItem->CustomData->SpecialOfferInformation;
    if (!special.StartTimeFromCreated || !profile) return std::nullopt;
    return profile->Created + std::chrono::hours(special.HoursLife);
}

// Stores with daily offers sell each of them once a day.
static bool IsBoughtToday(const std::string& storeId, const std::string& itemId) {
    const auto& bought = PlayFabAccount::Instance().ReadOnlyTitleData.StoreInfo;
    if (!bought) return false;
    // Cut down to the start of the day. BoughtAtDay must name exactly that moment to match; one
    // that can't be parsed never does.
    const auto today = std::chrono::floor<std::chrono::days>(PlayFabManager::Instance()->ServerTime());
    return std::ranges::any_of(bought->StoreInfo, [&](const auto& store) {
        return EqualsIgnoreCase(store.StoreId, storeId) && ParseTime(store.BoughtAtDay) == today &&
               std::ranges::count(store.ItemIds, itemId) > 0;
    });
}

bool StoreItemWrapper::AlreadyBought() const {
    if (IsBoughtToday(LinkedStoreId, StoreItem.ItemId)) return true;
    const auto& bundle = CatalogItem->catalogItem.Bundle;
    // A bundle of currencies alone must be settled here: all_of over no items would be true and
    // call it bought.
    if (!bundle || bundle->BundledItems.empty()) return CatalogItem->AlreadyBought();
    return std::ranges::all_of(bundle->BundledItems, [](const std::string& id) {
        const CatalogData::Item item = StoreManager::catalogData.Find(id);
        // An item that has left the catalogue counts as bought, so it can't keep the rest of the
        // bundle on sale.
        return !item || item->AlreadyBought();
    });
}

const StoreItemWrapper* StoreItemWrapper::GetLinkedSaleItem(const StoreData& store) const {
    return store.Find(CustomData.LinkedSaleItemId);
}

static std::string PriceText(const accounts::Prices& prices, const std::string& currency) {
    const auto found = prices.find(currency);
    // A currency without a price reads "0", the same as a price of zero.
    return found == prices.end() ? "0" : std::to_string(found->second);
}

ItemPrice StoreItemWrapper::GetPrice(const std::string& currency) const {
    const CurrencyConfiguration* config = StoreManager::CurrencyConfig(currency);
    // The store's price stands beside the catalogue's: 80 here and 100 there give "80" and "100".
    return {.texture = config ? config->texture : nullptr,
        .price = PriceText(StoreItem.VirtualCurrencyPrices, currency),
        .originalPrice = PriceText(CatalogItem->catalogItem.VirtualCurrencyPrices, currency)};
}

std::vector<BundlePart> GetBundleContent(const CatalogItemWrapper& item) {
    std::vector<BundlePart> parts;
    const auto& bundle = item.catalogItem.Bundle;
    if (!bundle) return parts;
    for (const auto& [code, amount] : bundle->BundledVirtualCurrencies)
        if (const CurrencyConfiguration* currency = StoreManager::CurrencyConfig(code))
            parts.push_back({currency->PictureOf(amount), InitCap(currency->NameFor(amount)), int(amount)});
    for (const std::string& id : bundle->BundledItems) {
        const CatalogData::Item content = StoreManager::catalogData.Find(id);
        if (!content || !content->CustomData || !content->CustomData->Active()) continue;
        // An id is listed once for each piece, so the amount is how often it occurs: a, a, b gives
        // two of a and one of b.
        const int amount = int(std::ranges::count(bundle->BundledItems, id));
        const BundlePart part{content->ItemImage(), content->NameFor(amount), amount};
        // Repeats are told by the shown name, not the id, so items with the same name become one
        // part with the amount of the first.
        if (std::ranges::find(parts, part.Name, &BundlePart::Name) == parts.end()) parts.push_back(part);
    }
    return parts;
}

// Unreadable remarks about the store itself fall back to defaults, while an entry with unreadable
// remarks is left out.
StoreData::StoreData(const accounts::GetStoreItemsResult& result)
    : IsInitialized(true),
      CustomData(ReadRemarks<accounts::StoreCustomData>(result.StoreId, result.MarketingData.Metadata)
              .value_or(accounts::StoreCustomData())),
      MarketingData(result.MarketingData) {
    for (const accounts::StoreItem& item : result.Store) {
        const CatalogData::Item known = StoreManager::catalogData.Find(item.ItemId);
        const auto remarks = ReadRemarks<accounts::StoreItemCustomData>(item.ItemId, item.CustomData);
        if (!known) LogError("Store {0} sells {1}, which the catalogue doesn't know", result.StoreId, item.ItemId);
        if (known && remarks) StoreItems.push_back({item, known, *remarks, result.StoreId});
    }
}

bool StoreData::IsEmpty() const {
    // A store that was never loaded is not empty, so the two states stay apart.
    return IsInitialized &&
           (StoreItems.empty() || (StoreItems.size() == 1 && StoreItems.front().StoreItem.ItemId == EmptyStoreItemId));
}

const StoreItemWrapper* StoreData::Find(std::string_view itemId) const {
    const auto found =
        std::ranges::find(StoreItems, itemId, [](const StoreItemWrapper& each) { return each.StoreItem.ItemId; });
    // Points into StoreItems, so it holds only until that vector changes.
    return found == StoreItems.end() ? nullptr : &*found;
}

}  // namespace vorlan
