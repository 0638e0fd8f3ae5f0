#pragma once

#include "app/DebuggableComponent.h"
#include "base/Listeners.h"
#include "player/catalogue/StoreData.h"
#include "player/store/StoreManager.h"

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace vorlan {

class CharacterConfig;
class StoreCatalogItem;
class StoreCatalogItemPopup;
class StorePurchaseSuccessfulPopup;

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
    bool invokeButtonOnLoadStore = false;   // the first tile shows itself at once
    int initialiseItemsFramesWaitTime = 5;  // between two new tiles
    int storeRoulateDayAppend = 0;          // shows the offers of a later day
    Ref<CharacterConfig> customer;          // whose page it is; none where all come
    std::function<void()> DressCustomer;    // in all that he stands there in; none for a bot

    vorlan::StoreData StoreData;  // its own copy: of daily offers only today's
    Listeners<const vorlan::StoreData&> OnStoreLoaded;
    Listeners<const CatalogItemWrapper&> OnBought;  // once the player owns it

    void Load();
    bool IsLoading() const { return !StoreData.IsInitialized && waiting.IsRunning(); }
    void OnStoreDataRetrieved(const vorlan::StoreData& storeData);
    void OnPurchaseClick(const StoreItemWrapper& storeItem, const std::string& currency);
    // Tells more about an item. When no player has pressed it there is no popup.
    virtual void UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically);
    virtual void HideItemPopup();
    StoreCatalogItem* FindTile(const std::string& itemId) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    virtual bool IsShown(const StoreItemWrapper& storeItem) const;  // as one of the tiles
    virtual void UpdateItemPopup();  // its item may have another price by now, or be gone
    virtual void OnTilesShown() {}

    std::vector<Ref<StoreCatalogItem>> items;
    std::string storeItemConfigOpened;  // whose description was shown last

private:
    void Fail(const accounts::Error& error);
    Routine CRWaitForStore();
    Routine CRWaitForTomorrow();  // when other things are sold
    Routine CRShowStore();
    void RemoveTilesBut(const std::vector<StoreItemWrapper>& shown);
    bool AddTile(const StoreItemWrapper& storeItem);
    void InvokeFirstItem();
    void ShowUsefulFirst(std::vector<StoreItemWrapper>& items);

    std::optional<std::set<std::string>> payable;  // when the player came
    RoutineHandle waiting, building, waitingForTomorrow;
};

// Who would wear or be this: whom the player dresses or plays, or else another of his fighters. None if nobody of his can.
const CharacterConfig* FighterFor(const CatalogItemWrapper& item);

}  // namespace vorlan
