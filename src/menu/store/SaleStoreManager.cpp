#include "menu/store/SaleStoreManager.h"
#include "app/OptionalParts.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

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

bool SaleStoreManager::IsShown(const StoreItemWrapper& storeItem) const {
    return storeItem.StoreItem.ItemId != largeItemId && AbstractStoreUIManager::IsShown(storeItem);
}

void SaleStoreManager::OnTilesShown() { SetShown(storeConfig.emptyStoreOverlay, items.empty() && largeItemId.empty()); }

}  // namespace vorlan
