#include "menu/store/SaleStoreManager.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "ui/EventSelector.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(SaleStoreManager, AbstractStoreUIManager, (largePacks), ())

void SaleStoreManager::OnCreate() {
    loaded = OnStoreLoaded.Add([this](const vorlan::StoreData& store) { ShowLargePack(store); });
}

void SaleStoreManager::ShowLargePack(const vorlan::StoreData& store) {
    largeItemId.clear();
    for (const Ref<SalesStoreCatalogItem>& pack : largePacks) {
        if (largeItemId.empty()) pack->OnStoreLoaded(store);
        else pack->Object().SetActive(false);
        if (pack->Object().IsActive()) largeItemId = pack->itemId;
    }
}

// What is cheaper on some days is an offer only then.
bool SaleStoreManager::IsShown(const StoreItemWrapper& storeItem) const {
    const bool waitsForSale = !storeItem.CustomData.LinkedSaleItemId.empty() && !FindSale(StoreData, storeItem);
    return storeItem.StoreItem.ItemId != largeItemId && !waitsForSale && AbstractStoreUIManager::IsShown(storeItem);
}

void SaleStoreManager::OnTilesShown() {
    SetShown(storeConfig.emptyStoreOverlay, items.empty() && largeItemId.empty());
    GoOnWithNext();
}

// What he has just bought may be no offer any more: then the selection comes back to another one.
void SaleStoreManager::GoOnWithNext() {
    auto* selector = Object().GetComponentInParents<EventSelector>();
    if (!selector || !selector->lastSelected) return;
    const SceneObject& chosen = selector->lastSelected->Object();
    if (!chosen.GetComponent<StoreCatalogItem>() || chosen.GetComponentInParents<SaleStoreManager>() != this) return;
    std::vector<Ref<StoreCatalogItem>> offers = items;
    for (const Ref<SalesStoreCatalogItem>& pack : largePacks)
        if (pack->Object().IsActive()) offers.emplace(offers.begin(), pack);
    const auto isChosen = [&](const Ref<StoreCatalogItem>& offer) { return &offer->Object() == &chosen; };
    if (!offers.empty() && std::ranges::none_of(offers, isChosen)) selector->lastSelected = offers.front()->button;
}

}  // namespace vorlan
