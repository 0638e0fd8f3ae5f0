/*
 * Ties the store's tiles to the chest popup and, once the tiles are shown, has ChestsToOpen take
 * up waiting chests. A visible popup is filled again from the store data on an update.
 */
#include "menu/chests/ChestStoreManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "menu/chests/ChestsToOpen.h"

namespace vorlan {

VORLAN_COMPONENT(ChestStoreManager, AbstractStoreUIManager, (chestInformationPopup), ())

void ChestStoreManager::UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically) {
    if (!programmatically) chestInformationPopup->ShowPopup(storeItem);
}

void ChestStoreManager::HideItemPopup() { chestInformationPopup->Object().SetActive(false); }

void ChestStoreManager::UpdateItemPopup() {
    if (!chestInformationPopup->Object().IsActiveInHierarchy()) return;
    const StoreItemWrapper* chest = StoreData.Find(chestInformationPopup->ItemId());
    // A chest that has left the store, or is hidden there now, takes its popup with it.
    if (chest && chest->IsVisible()) chestInformationPopup->ShowPopup(*chest);
    else HideItemPopup();
}

void ChestStoreManager::OnTilesShown() { ChestsToOpen::Instance()->OpenOthers(); }

}  // namespace vorlan
