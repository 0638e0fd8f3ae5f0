#pragma once

#include "player/catalogue/CatalogItemWrapper.h"
#include "player/catalogue/ItemPrice.h"
#include "services/accounts/Records.h"

#include <memory>
#include <string>
#include <vector>

namespace vorlan {

struct StoreData;

// Something that comes with a bundle.
struct BundlePart {
    Ref<Sprite> Picture;
    std::string Name;
    int Amount = 1;
};
std::vector<BundlePart> GetBundleContent(const CatalogItemWrapper& item);  // coins first, then items, each once

// Something that a store sells, with what the designers say about its place there.
struct StoreItemWrapper {
    accounts::StoreItem StoreItem;
    std::shared_ptr<const CatalogItemWrapper> CatalogItem;  // always there
    accounts::StoreItemCustomData CustomData;
    std::string LinkedStoreId;

    bool IsVisible() const;                   // in this build and version, and as long as its offer lasts
    std::optional<UtcTime> OfferEnd() const;  // none for what is always sold
    bool AlreadyBought() const;               // of a bundle: all that is in it; where offers are new each day: today
    const StoreItemWrapper* GetLinkedSaleItem(const StoreData& store) const;  // that stands for it while on sale
    ItemPrice GetPrice(const std::string& currency) const;
};

// A store as it was last loaded. Entries that nobody can read, or without an item in the catalogue, are left out.
struct StoreData {
    static constexpr std::string_view EmptyStoreItemId = "item.empty";  // the only entry of a store that is sold out

    bool IsInitialized = false;  // it was loaded
    std::vector<StoreItemWrapper> StoreItems;
    accounts::StoreCustomData CustomData;
    accounts::StoreMarketingModel MarketingData;

    StoreData() = default;
    explicit StoreData(const accounts::GetStoreItemsResult& result);

    bool IsEmpty() const;
    const StoreItemWrapper* Find(std::string_view itemId) const;
};

}  // namespace vorlan
