#include "menu/store/SaleStoreManager.h"
#include "app/OptionalParts.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(SaleStoreManager, AbstractStoreUIManager, (welcomePacks), ())

void SaleStoreManager::OnCreate() {
    loaded = OnStoreLoaded.Add([this](const vorlan::StoreData& store) {
        for (const Ref<SalesStoreCatalogItem>& pack : welcomePacks) pack->OnStoreLoaded(store);
    });
}

bool SaleStoreManager::IsShown(const StoreItemWrapper& storeItem) const {
    const auto isHere = [&](const auto& pack) { return pack->itemId == storeItem.StoreItem.ItemId; };
    return std::ranges::none_of(welcomePacks, isHere) && AbstractStoreUIManager::IsShown(storeItem);
}

void SaleStoreManager::OnTilesShown() {
    const bool hasPack = std::ranges::any_of(welcomePacks, [](const auto& pack) { return pack->Object().IsActive(); });
    SetShown(storeConfig.emptyStoreOverlay, items.empty() && !hasPack);
}

}  // namespace vorlan
