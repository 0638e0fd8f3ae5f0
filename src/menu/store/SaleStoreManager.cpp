/*
 * Runs the store of special offers, where two welcome packs have fixed tiles and the others get
 * tiles from the base class. It passes each loaded store on to the fixed tiles and empties them
 * when the account changes.
 */
#include "menu/store/SaleStoreManager.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

VORLAN_COMPONENT(SaleStoreManager, AbstractStoreUIManager, (welcomePackx5, welcomePackx4), ())

void SaleStoreManager::OnCreate() {
    loaded = OnStoreLoaded.Add([this](const vorlan::StoreData& store) {
        for (const auto& pack : {welcomePackx5, welcomePackx4}) pack->OnStoreLoaded(store);
    });
    playerChanged = PlayFabManager::Instance()->OnAccountChanged.Add([this] {
        for (const auto& pack : {welcomePackx5, welcomePackx4}) pack->storeItem.reset();
    });
}

bool SaleStoreManager::IsShown(const StoreItemWrapper& storeItem) const {
    const std::string& id = storeItem.StoreItem.ItemId;
    // Left to the base class, the two packs would appear a second time among the tiles.
    return id != welcomePackx5->itemId && id != welcomePackx4->itemId && AbstractStoreUIManager::IsShown(storeItem);
}

void SaleStoreManager::OnTilesShown() {
    const bool showsWelcomePack = welcomePackx5->Object().IsActive() || welcomePackx4->Object().IsActive();
    // The fixed tiles aren't counted in items, so they are asked separately before the store is
    // called empty.
    SetShown(storeConfig.emptyStoreOverlay, items.empty() && !showsWelcomePack);
}

}  // namespace vorlan
