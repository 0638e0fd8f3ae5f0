#pragma once

#include "app/DebuggableComponent.h"
#include "base/Listeners.h"
#include "store/StoreManager.h"
#include "store/catalogue/StoreData.h"

#include <optional>
#include <string>
#include <vector>

namespace vorlan {

class StoreCatalogItem;
class StoreCatalogItemPopup;
class StorePurchaseSuccessfulPopup;
class VorlanButton;

// What a store's screen is made of. All but the id may be missing.
struct StoreUIConfig {
    std::string storeId;
    Ref<SceneObject> loadingCatalog;
    Ref<SceneObject> processingPurchase;  // as long as something is being bought
    Ref<StorePurchaseSuccessfulPopup> purchaseSuccessPopup;
    Ref<StoreCatalogItemPopup> itemDescriptionPopup;
    Ref<SceneObject> emptyStoreOverlay;
    Ref<SceneObject> catalogWrapper;    // of the tiles
    Ref<StoreCatalogItem> catalogItem;  // copied for each item
};
VORLAN_DESCRIBE(StoreUIConfig, (),
    (storeId, loadingCatalog, processingPurchase, purchaseSuccessPopup, itemDescriptionPopup, emptyStoreOverlay,
        catalogWrapper, catalogItem))

// A screen that sells the items of a store: a tile for each, and a popup for the one that was pressed.
class AbstractStoreUIManager : public DebuggableComponent {
public:
    StoreUIConfig storeConfig;
    bool neverShowStoreItems = false;      // the tiles stand in the scene already
    bool invokeButtonOnLoadStore = false;  // selects a tile once they are there
    int initialiseItemsFramesWaitTime = 0;
    int storeRoulateDayAppend = 0;  // shows the offers of a later day

    StoreData Data;  // its own copy: of daily offers only today's
    Listeners<const StoreData&> OnStoreLoaded;

    void Reload() { Load(true); }
    virtual void OnPurchaseClick(const std::string& productId, const std::string& currency);
    virtual void UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically);
    bool AlreadyBoughtItem(const CatalogItemWrapper& item) const;  // today, where that is the limit
    void AfterPurchase(const StorePurchaseItem& item, bool isUpdated);
    void HideItemPopup();

protected:
    void OnEnable() override;
    void OnDisable() override;
    virtual void OnStoreDataRetrieved(const StoreData& storeData);

private:
    void Load(bool force);
    void Fail(const accounts::Error& error);
    Routine CRWaitForStore();
    Routine CRShowStore();
    void InvokeFirstItem();

    bool isRetrieved = false;
    RoutineHandle building;
    std::vector<Ref<StoreCatalogItem>> items;
    std::string itemOpened;  // whose description was shown last
};

}  // namespace vorlan
