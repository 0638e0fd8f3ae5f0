/*
 * Loads a store, keeps its offers in Data and builds tiles for the visible items. Load waits for
 * the catalogue, then asks for the store; OnStoreDataRetrieved takes the answer, tells the
 * listeners and starts CRShowStore, which may spread the tiles over several frames. A missing
 * catalogue, a store error and a timeout all end in Fail. An enabled screen makes itself
 * StoreManager::ActiveStore, through which tiles and popups reach it.
 */
#include "store/screens/AbstractStoreUIManager.h"

#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "store/catalogue/DailyRotation.h"
#include "store/screens/FundsPopups.h"
#include "store/screens/StoreCatalogItem.h"
#include "store/screens/StoreMenuManager.h"
#include "ui/VorlanButton.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(AbstractStoreUIManager, Component,
    (debug, storeConfig, neverShowStoreItems, invokeButtonOnLoadStore, initialiseItemsFramesWaitTime,
        storeRoulateDayAppend),
    (Reload))

static void Show(const Ref<SceneObject>& object, bool isShown) {
    if (object) object->SetActive(isShown);
}

void AbstractStoreUIManager::OnEnable() {
    StoreManager::ActiveStore = this;
    Load(false);
}

void AbstractStoreUIManager::OnDisable() {
    // Another store may have been enabled before this one is disabled, and its entry must stay.
    if (StoreManager::ActiveStore == this) StoreManager::ActiveStore = nullptr;
}

void AbstractStoreUIManager::Load(bool force) {
    isRetrieved = false;
    // With items from an earlier load the old tiles stay in view while the new data comes.
    if (Data.StoreItems.empty()) Show(storeConfig.loadingCatalog, true);
    // Started before the requests, so that one time limit covers the catalogue and the store
    // together.
    StartRoutine(CRWaitForStore());
    PlayFabManager::Instance()->UpdateCatalog(
        [self = Ref(this), force](bool hasCatalog) {
            if (!self) return;
            if (!hasCatalog) return self->Fail({accounts::ErrorCode::Unavailable, "The catalogue didn't come"});
            StoreManager::Instance()->LoadStore(
                self->storeConfig.storeId,
                [self](const StoreData& store) {
                    if (self) self->OnStoreDataRetrieved(store);
                },
                [self](const accounts::Error& error) {
                    if (self) self->Fail(error);
                },
                force);
        },
        false);
}

// The store may still come later, and is shown then.
Routine AbstractStoreUIManager::CRWaitForStore() {
    co_await RealSeconds(StoreManager::Instance()->storeLoadTimeout);
    if (!isRetrieved) Fail({accounts::ErrorCode::Unavailable, "no answer"});
}

void AbstractStoreUIManager::Fail(const accounts::Error& error) {
    // Set on failure too, or the timeout would report a load that has already failed.
    isRetrieved = true;
    Show(storeConfig.loadingCatalog, false);
    vorlan::LogError("Store {0} can't be shown: {1}", storeConfig.storeId, error.GenerateErrorReport());
    ShowStoreError();
}

void AbstractStoreUIManager::OnStoreDataRetrieved(const StoreData& storeData) {
    isRetrieved = true;
    Show(storeConfig.loadingCatalog, false);
    Data = storeData;
    // The shift is in whole days: 0 gives the offers of today, 1 those of tomorrow. Only the copy
    // in Data is rotated, so the shared store stays whole.
    RotateDaily(Data, PlayFabManager::Instance()->ServerTime() + std::chrono::days(storeRoulateDayAppend));
    OnStoreLoaded.Call(Data);
    // An earlier build may still be waiting between two tiles; left running, it would go on adding
    // old tiles among the new ones.
    StopRoutine(building);
    if (!neverShowStoreItems && IsActiveAndEnabled()) building = StartRoutine(CRShowStore());
}

Routine AbstractStoreUIManager::CRShowStore() {
    if (!storeConfig.catalogWrapper || !storeConfig.catalogItem) co_return;
    for (SceneObject* tile : storeConfig.catalogWrapper->Children()) Destroy(tile);
    items.clear();
    // Goes over a copy, because Data may be replaced while the routine waits between tiles.
    for (const StoreItemWrapper& item : std::vector(Data.StoreItems)) {
        if (!item.IsVisible() || item.StoreItem.ItemId == StoreData::EmptyStoreItemId) continue;
        StoreCatalogItem& tile = Instantiate(*storeConfig.catalogItem, storeConfig.catalogWrapper.Get());
        tile.Object().SetActive(true);
        tile.Initialise(item);
        items.emplace_back(tile);
        // With 2 here the tiles come two frames apart; with 0 they are all built in one go.
        if (initialiseItemsFramesWaitTime > 0) co_await WaitForFrames(initialiseItemsFramesWaitTime);
    }
    Show(storeConfig.emptyStoreOverlay, items.empty());
    StoreManager::Instance()->SetStoreConfig(storeConfig.storeId, Data);
    co_await NextFrame();
    InvokeFirstItem();
}

// The tile that was looked at last, or else the first, so that keys and controllers have a place to start from.
void AbstractStoreUIManager::InvokeFirstItem() {
    if (items.empty() || !invokeButtonOnLoadStore) return;
    // A tile that is gone is passed over. If itemOpened has no tile any more, the search ends at
    // items.end() and the first tile is taken.
    const auto opened = std::ranges::find_if(items,
        [&](const auto& tile) { return tile && tile->storeItem && tile->storeItem->StoreItem.ItemId == itemOpened; });
    const Ref<StoreCatalogItem>& tile = opened == items.end() ? items.front() : *opened;
    if (tile && tile->button) tile->button->InvokeOnClick(true, true, true);
}

bool AbstractStoreUIManager::AlreadyBoughtItem(const CatalogItemWrapper& item) const {
    const auto& bought = PlayFabAccount::Instance().ReadOnlyTitleData.StoreInfo;
    // The limit holds only for stores with a daily rotation; elsewhere nothing counts as bought.
    if (!Data.CustomData.Roulation.Enabled || !bought) return false;
    const auto& stores = bought->StoreInfo;
    const auto store =
        std::ranges::find(stores, storeConfig.storeId, &accounts::PlayerTitleReadOnlyDataStoreDetailedInfo::StoreId);
    // The server's time is cut to the start of its day, so 17:20 becomes 00:00. BoughtAtDay has to
    // name exactly that moment to match.
    const auto today = std::chrono::floor<std::chrono::days>(PlayFabManager::Instance()->ServerTime());
    return store != stores.end() && ParseTime(store->BoughtAtDay) == today &&
           std::ranges::count(store->ItemIds, item.ItemId());
}

void AbstractStoreUIManager::UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically) {
    // Recorded for clicks made by code too, so that InvokeFirstItem can return to this item after
    // a rebuild.
    itemOpened = storeItem.StoreItem.ItemId;
    if (storeConfig.itemDescriptionPopup && !programmatically) storeConfig.itemDescriptionPopup->UpdatePopup(storeItem);
}

void AbstractStoreUIManager::OnPurchaseClick(const std::string& productId, const std::string& currency) {
    const StoreItemWrapper* item = Data.Find(productId);
    if (!item || (storeConfig.processingPurchase && storeConfig.processingPurchase->IsActive())) return;
    StoreManager::Instance()->PurchaseItem({.storeItem = *item,
        .currency = currency,
        .processingPurchaseOverlay = storeConfig.processingPurchase,
        .showSuccessPopup = true});
}

void AbstractStoreUIManager::AfterPurchase(const StorePurchaseItem& item, bool isUpdated) {
    // Starts from the whole store in StoresData, because Data has been rotated already. The tiles
    // are rebuilt even when isUpdated is false; only the popups depend on it.
    OnStoreDataRetrieved(StoreManager::StoresData[storeConfig.storeId]);
    if (!isUpdated) return;
    HideItemPopup();
    if (item.showSuccessPopup && storeConfig.purchaseSuccessPopup)
        storeConfig.purchaseSuccessPopup->ShowPopup(item.storeItem);
}

void AbstractStoreUIManager::HideItemPopup() {
    if (storeConfig.itemDescriptionPopup) storeConfig.itemDescriptionPopup->Object().SetActive(false);
}

}  // namespace vorlan
