/*
 * Takes a chest from purchase to opening. A click buys the item through StoreManager; its success
 * callback sends the bought instance to OpenContainer, and the result of that goes to
 * ChestOpeningManager. Both answers come later, so the callbacks hold a Ref to the screen and
 * check it before they touch its fields.
 */
#include "store/chests/ChestStoreManager.h"

#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "store/chests/ChestOpeningManager.h"

namespace vorlan {

VORLAN_COMPONENT(ChestStoreManager, AbstractStoreUIManager, (chestInformationPopup), ())

void ChestStoreManager::UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically) {
    // A tile passes true when its button was clicked by code or its item is bought already; no
    // popup opens then.
    if (!programmatically) chestInformationPopup->ShowPopup(storeItem);
}

void ChestStoreManager::OnPurchaseClick(const std::string& productId, const std::string& currency) {
    const StoreItemWrapper* item = Data.Find(productId);
    if (!item || storeConfig.processingPurchase->IsActive()) return;
    // The callback takes its own copy of CatalogItem, because item points into Data, which a
    // reload replaces while the purchase runs.
    StoreManager::Instance()->PurchaseItem({.storeItem = *item,
        .currency = currency,
        .processingPurchaseOverlay = storeConfig.processingPurchase,
        .success = [self = Ref(this), chest = item->CatalogItem](const accounts::PurchaseItemResult& purchase) {
            if (self) self->OnPurchasedChest(purchase, chest);
        }});
}

// A chest that can't be opened now stays with the player.
void ChestStoreManager::OnPurchasedChest(const accounts::PurchaseItemResult& purchase, const CatalogData::Item& chest) {
    // front() below needs at least one item.
    if (purchase.Items.empty()) return;
    accounts::OpenContainerRequest request;
    request.ItemInstanceId = purchase.Items.front().ItemInstanceId;
    request.CatalogVersion = PlayFabManager::Instance()->catalogVersion;
    PlayFabCloudScriptManager::Instance()->OpenContainer(
        request,
        [self = Ref(this), chest](const accounts::OpenContainerResult& result) {
            if (!result.Success) return vorlan::LogError("The chest can't be opened: {0}", result.Message);
            if (self) self->storeConfig.processingPurchase->SetActive(false);
            if (self) self->chestInformationPopup->Object().SetActive(false);
            // The opening needs only chest and result, so it starts even if this screen is gone by
            // now.
            if (ChestOpeningManager* opening = ChestOpeningManager::Instance()) opening->OpenChest(chest, result, {});
        },
        [](const accounts::Error& error) {
            vorlan::LogError("The chest can't be opened: {0}", error.GenerateErrorReport());
        });
}

}  // namespace vorlan
