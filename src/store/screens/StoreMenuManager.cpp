/*
 * Opens the store screen at a certain store or item. Both ways in look up the store by its id
 * among the children, inactive ones too, and give it to ShowStore, which turns the tabs in a
 * routine of its own. For an item a second routine runs beside that one, waits until the store is
 * active and has the item's data, and only then fills the popup.
 */
#include "store/screens/StoreMenuManager.h"

#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "ui/TabContainer.h"

namespace vorlan {

VORLAN_COMPONENT(StoreMenuManager, Component, (storeContent), (ShowCoinsStore, ShowItem))

AbstractStoreUIManager* StoreMenuManager::FindStore(std::string_view storeId) const {
    for (AbstractStoreUIManager* store : Object().GetComponentsInChildren<AbstractStoreUIManager>(true))
        if (store->storeConfig.storeId == storeId) return store;
    return nullptr;
}

// The tabs may only be turned once their panel is there.
void StoreMenuManager::ShowStore(AbstractStoreUIManager* store) {
    // ShowCoinsStore passes on what FindStore gave without looking, so null has to end here.
    if (!store || PlayFabManager::Instance()->CheckAccountBanned()) return;
    storeContent->skipOnEnableSetActiveTab = true;
    if (!Object().IsActive())
        MenuManager::Instance()->TweenObjects(&Object(), nullptr, {.horizontal = true}, true, true);
    StartRoutine([this, store = Ref(store)]() -> Routine {
        // The store may go away during these frames, so it is held by a Ref and looked at again.
        co_await WaitForFrames(2);
        if (store) storeContent->SetActiveTab(store->Object().GetComponentInParents<TabContainer>());
    });
}

void StoreMenuManager::ShowCoinsStore() { ShowStore(FindStore(StoreManager::Instance()->gemStoreId)); }

void StoreMenuManager::ShowItem(std::string itemId) {
    const StoreItemWrapper* item = StoreManager::Instance()->FindInStores(itemId);
    AbstractStoreUIManager* store = item ? FindStore(item->LinkedStoreId) : nullptr;
    if (!store) return;
    ShowStore(store);
    StartRoutine(CRShowPopup(store, itemId));
}

Routine StoreMenuManager::CRShowPopup(Ref<AbstractStoreUIManager> store, std::string itemId) {
    // A store that is gone ends the wait too, or this would poll for ever.
    co_await Until([store, itemId] { return !store || (store->IsActiveAndEnabled() && store->Data.HasItem(itemId)); });
    if (store) store->UpdateDescriptionPopup(*store->Data.Find(itemId), false);
}

void ShowStoreError() {
    MenuManager* menu = MenuManager::Instance();
    if (SceneObject* popup = menu ? menu->Object().Find("StoreError") : nullptr) popup->SetActive(true);
}

}  // namespace vorlan
