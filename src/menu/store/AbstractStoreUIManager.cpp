/*
 * Loads what a store sells, puts it in order and shows a tile for each item that should be seen.
 * OnEnable calls Load, which asks for the catalogue and then for the store, while CRWaitForStore
 * watches the time. What arrives goes through OnStoreDataRetrieved, which keeps a copy, tells the
 * listeners and starts CRShowStore. A store with daily offers passes through there again when the
 * server's day changes. Tiles hang under catalogWrapper and are found by item id, so a second load
 * renews them instead of building them anew.
 */
#include "menu/store/AbstractStoreUIManager.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "menu/store/FundsPopups.h"
#include "menu/store/StoreCatalogItem.h"
#include "player/account/PlayFabManager.h"
#include "player/catalogue/StoreSales.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreMenu.h"
#include "ui/VorlanButton.h"

#include <algorithm>
#include <functional>
#include <map>

namespace vorlan {

VORLAN_COMPONENT(AbstractStoreUIManager, Component,
    (debug, storeConfig, invokeButtonOnLoadStore, initialiseItemsFramesWaitTime, storeRoulateDayAppend), (Load))

void AbstractStoreUIManager::OnEnable() {
    StoreManager::ActiveStore = this;
    // Makes ShowUsefulFirst note anew what he can pay, once for each visit.
    payable.reset();
    Load();
}

void AbstractStoreUIManager::OnDisable() {
    // Another store may have been enabled before this one was disabled, and its entry must stay.
    if (StoreManager::ActiveStore == this) StoreManager::ActiveStore = nullptr;
    SetShown(storeConfig.loadingCatalog, false);
}

void AbstractStoreUIManager::Load() {
    if (!StoreData.IsInitialized) SetShown(storeConfig.loadingCatalog, true);
    // The clock starts before the request. Were it the other way round, an answer that came at
    // once would find no clock to stop, and an error would follow a store that is already shown.
    StopRoutine(waiting);
    waiting = StartRoutine(CRWaitForStore());
    PlayFabManager::Instance()->UpdateCatalog(
        [self = Ref(this)](bool hasCatalog) {
            // The screen may be destroyed before an answer comes, so each callback checks its Ref
            // first.
            if (!self) return;
            if (!hasCatalog) return self->Fail({accounts::ErrorCode::Unavailable, "The catalogue didn't come"});
            StoreManager::Instance()->LoadStore(
                self->storeConfig.storeId,
                [self](const vorlan::StoreData& store) {
                    if (self) self->OnStoreDataRetrieved(store);
                },
                [self](const accounts::Error& error) {
                    if (self) self->Fail(error);
                },
                false);
        },
        false);
}

// The store may still come later, and is shown then. Where the service has told what there is, it may only be slow.
Routine AbstractStoreUIManager::CRWaitForStore() {
    const float patience = StoreManager::Instance()->storeLoadTimeout;
    co_await RealSeconds(patience);
    // With a timeout of 10 seconds this gives up after 10, or after 15 if the catalogue has come
    // by then.
    if (StoreManager::catalogData.IsLoaded()) co_await RealSeconds(patience / 2);
    Fail({accounts::ErrorCode::Unavailable, "no answer"});
}

void AbstractStoreUIManager::Fail(const accounts::Error& error) {
    vorlan::LogError("Store {0} can't be shown: {1}", storeConfig.storeId, error.GenerateErrorReport());
    SetShown(storeConfig.loadingCatalog, false);
    const bool isAskedFor = IsActiveAndEnabled() && storeConfig.catalogWrapper;  // else it only knows some prices
    if (isAskedFor) StoreMenu::Instance()->ShowStoreError("store.error.loading");
    // Keeps the clock from reporting a second error after one that came from the service. It
    // stands last because CRWaitForStore calls Fail from the very routine that is stopped here.
    StopRoutine(waiting);
}

// What the chosen fighter can wear comes first, what nobody of the player's can wear last.
static int UsefulnessOf(const StoreItemWrapper& item) {
    const auto& data = item.CatalogItem->CustomData;
    // Items without data and items that aren't worn count as useful to everybody, so they stand
    // beside what the chosen fighter can wear.
    if (!data || !IsWorn(*data) || data->CanEquip(InventoryManager::Instance()->SelectedCharacter())) return 0;
    const auto canWear = [&](const CharacterConfig* fighter) { return data->CanEquip(fighter->characterName); };
    return std::ranges::any_of(VorlanManager::UnlockedCharacters(), canWear) ? 1 : 2;
}

// Of equal use what he can pay stands before the rest. While he is here all keeps its place.
void AbstractStoreUIManager::ShowUsefulFirst(std::vector<StoreItemWrapper>& items) {
    // Noted at the first sorting after OnEnable and kept from then on, so a purchase that changes
    // the balance doesn't move the tiles. An id that isn't noted counts as too dear until the next
    // visit.
    if (!payable) {
        payable.emplace();
        for (const StoreItemWrapper& item : items)
            if (CanBePaid(item)) payable->insert(item.StoreItem.ItemId);
    }
    // False sorts before true, so the order is (0, payable), (0, too dear), (1, payable) and so
    // on: something dear for the chosen fighter still stands before something cheap for another. A
    // multimap keeps equal keys in the order they were inserted, which preserves the store's own
    // order among them.
    std::multimap<std::pair<int, bool>, StoreItemWrapper> inOrder;
    for (const StoreItemWrapper& item : items)
        inOrder.emplace(std::pair(UsefulnessOf(item), !payable->contains(item.StoreItem.ItemId)), item);
    items.clear();
    for (auto& [usefulness, item] : inOrder) items.push_back(std::move(item));
}

void AbstractStoreUIManager::OnStoreDataRetrieved(const vorlan::StoreData& storeData) {
    StopRoutine(waiting);
    SetShown(storeConfig.loadingCatalog, false);
    StoreData = storeData;
    // Goes by the server's clock, not the device's. It leaves only the day's offers in this copy,
    // which is why CRWaitForTomorrow has to begin again from KnownStore.
    RotateDaily(StoreData, PlayFabManager::Instance()->ServerTime() + std::chrono::days(storeRoulateDayAppend));
    // Daily offers keep the order that RotateDaily gave them.
    if (!StoreData.CustomData.Roulation.Enabled) ShowUsefulFirst(StoreData.StoreItems);
    UpdateItemPopup();
    OnStoreLoaded.Call(StoreData);
    StopRoutine(building);
    StopRoutine(waitingForTomorrow);
    // A screen that isn't active still knows its prices and has told its listeners by now, but
    // builds no tiles. The old routines are stopped before this, so none goes on with outdated
    // items.
    if (!IsActiveAndEnabled()) return;
    building = StartRoutine(CRShowStore());
    if (StoreData.CustomData.Roulation.Enabled) waitingForTomorrow = StartRoutine(CRWaitForTomorrow());
}

// The device may sleep until then, and has no line yet when it wakes: what the store knows is enough.
Routine AbstractStoreUIManager::CRWaitForTomorrow() {
    const auto today = [] { return std::chrono::floor<std::chrono::days>(PlayFabManager::Instance()->ServerTime()); };
    // The day is noted when the waiting begins. Begun at 23:59:50 server time, it ends about ten
    // seconds later, when the rounded day changes.
    co_await Until([today, shown = today()] { return today() != shown; });
    OnStoreDataRetrieved(StoreManager::KnownStore(storeConfig.storeId));
}

// What another item becomes while it is on sale has no place of its own.
bool AbstractStoreUIManager::IsShown(const StoreItemWrapper& storeItem) const {
    const std::string& id = storeItem.StoreItem.ItemId;
    return storeItem.IsVisible() && id != StoreData::EmptyStoreItemId && !FindNormalItem(StoreData, id);
}

// Tiles that are there already stay, so that a player who has chosen one finds it where it was. New ones come one by one, and
// the first is looked at meanwhile.
Routine AbstractStoreUIManager::CRShowStore() {
    if (!storeConfig.catalogWrapper || !storeConfig.catalogItem) co_return;  // a fighter's page only knows the prices
    StoreMenu::Instance()->TakeBackStoreError("store.error.loading");
    StoreManager::Instance()->SetStoreConfig(storeConfig.storeId, StoreData);
    // A copy, because the items left out here must stay in StoreData: UpdateItemPopup still looks
    // up sale items there.
    std::vector<StoreItemWrapper> shown = StoreData.StoreItems;
    std::erase_if(shown, [this](const StoreItemWrapper& item) { return !IsShown(item); });
    RemoveTilesBut(shown);
    items.clear();
    bool isLookedAt = false;
    for (const StoreItemWrapper& item : shown) {
        const bool isNew = AddTile(item);
        // The exchange is only reached once a tile stands, so if the first item fails, the second
        // is the one that sets this off. It happens once per run.
        if (!items.empty() && !std::exchange(isLookedAt, true)) {
            co_await NextFrame();
            InvokeFirstItem();
        }
        // Only new tiles cost time: at 5 frames, 12 new ones take about 60 frames, while tiles
        // that were there already are renewed without a pause.
        if (isNew && initialiseItemsFramesWaitTime > 0) co_await WaitForFrames(initialiseItemsFramesWaitTime);
    }
    SetShown(storeConfig.emptyStoreOverlay, items.empty());
    OnTilesShown();
}

void AbstractStoreUIManager::RemoveTilesBut(const std::vector<StoreItemWrapper>& shown) {
    for (SceneObject* child : storeConfig.catalogWrapper->Children()) {
        const auto* tile = child->GetComponent<StoreCatalogItem>();
        const auto isIts = [tile](const StoreItemWrapper& item) {
            // Children that aren't tiles, or have no item yet, match nothing and are removed too.
            return tile && tile->storeItem && tile->storeItem->StoreItem.ItemId == item.StoreItem.ItemId;
        };
        if (std::ranges::none_of(shown, isIts)) Destroy(child);
    }
}

// Whether there was none yet.
bool AbstractStoreUIManager::AddTile(const StoreItemWrapper& storeItem) {
    StoreCatalogItem* known = FindTile(storeItem.StoreItem.ItemId);
    StoreCatalogItem& tile = known ? *known : Instantiate(*storeConfig.catalogItem, storeConfig.catalogWrapper.Get());
    try {
        tile.Object().SetActive(true);
        tile.Initialise(storeItem);
        // The count of tiles so far is the place of this one: the first gets 0, the next 1. A tile
        // that fails isn't counted, so the next one takes its place without a gap.
        tile.Object().SetSiblingIndex(int(items.size()));
        items.emplace_back(tile);
    } catch (const std::exception& error) {  // the others can still be sold
        vorlan::LogError("{0} can't be shown in its store: {1}", storeItem.StoreItem.ItemId, error.what());
        // Also removes a tile that stood there before, rather than leave it half renewed.
        Destroy(&tile.Object());
    }
    return !known;
}

StoreCatalogItem* AbstractStoreUIManager::FindTile(const std::string& itemId) const {
    for (SceneObject* child : storeConfig.catalogWrapper->Children()) {
        auto* tile = child->GetComponent<StoreCatalogItem>();
        if (tile && tile->storeItem && tile->storeItem->StoreItem.ItemId == itemId) return tile;
    }
    return nullptr;
}

// The tile that was looked at last, or else the first.
void AbstractStoreUIManager::InvokeFirstItem() {
    if (items.empty() || !invokeButtonOnLoadStore) return;
    StoreCatalogItem* opened = FindTile(storeItemConfigOpened);
    StoreCatalogItem* tile = opened ? opened : items.front().Get();
    // CRShowStore lets a frame pass before it calls this, and the tile may be gone by then.
    if (tile && tile->button) tile->button->InvokeOnClick();
}

void AbstractStoreUIManager::UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically) {
    // Remembered even when no player pressed it, so that InvokeFirstItem returns to the same item
    // after the next load.
    storeItemConfigOpened = storeItem.StoreItem.ItemId;
    if (storeConfig.itemDescriptionPopup && !programmatically) storeConfig.itemDescriptionPopup->UpdatePopup(storeItem);
}

// Stores share their popup, and a fighter's page shows in it what several of them sell.
void AbstractStoreUIManager::UpdateItemPopup() {
    const Ref<StoreCatalogItemPopup>& popup = storeConfig.itemDescriptionPopup;
    if (!popup || !popup->Object().IsActiveInHierarchy() || !popup->StoreItem) return;
    const std::string& seller = popup->StoreItem->LinkedStoreId;
    // Its own copy is asked first because it holds only today's offers: an item that has rotated
    // out isn't found there, and the popup closes.
    const vorlan::StoreData& store = seller == storeConfig.storeId ? StoreData : StoreManager::KnownStore(seller);
    const std::string& id = popup->StoreItem->StoreItem.ItemId;
    const StoreItemWrapper* item = store.Find(id);
    const StoreItemWrapper* normalItem = FindNormalItem(store, id);
    // If the popup shows what A becomes on sale, that item may still be in the store after the
    // sale has ended. It is A that tells whether the sale still runs.
    const bool isSaleOver = normalItem && !FindSale(store, *normalItem);
    if (item && item->IsVisible() && !isSaleOver) popup->UpdatePopup(*item);
    else HideItemPopup();
}

void AbstractStoreUIManager::OnPurchaseClick(const StoreItemWrapper& storeItem, const std::string& currency) {
    StoreManager::Instance()->PurchaseItem({.storeItem = storeItem,
        .currency = currency,
        .processingPurchaseOverlay = storeConfig.processingPurchase,
        .showSuccessPopup = storeConfig.purchaseSuccessPopup.Get() != nullptr});
}

void AbstractStoreUIManager::HideItemPopup() { SetShown(storeConfig.itemDescriptionPopup, false); }

// The item must have CustomData. The customer of the open store comes first and isn't looked up
// among the unlocked fighters. Otherwise, with A, B and C unlocked and an item that fits B and C,
// the answer is C if C is selected, but B if A is.
const CharacterConfig* FighterFor(const CatalogItemWrapper& item) {
    const auto fits = [&](const CharacterConfig* each) { return item.CustomData->CanEquip(each->characterName); };
    const AbstractStoreUIManager* store = StoreManager::ActiveStore.Get();
    if (store && store->customer && fits(store->customer.Get())) return store->customer.Get();
    std::vector<CharacterConfig*> fighters = VorlanManager::UnlockedCharacters();
    std::erase_if(fighters, std::not_fn(fits));
    const auto played =
        std::ranges::find(fighters, InventoryManager::Instance()->SelectedCharacter(), &CharacterConfig::characterName);
    if (played != fighters.end()) return *played;
    return fighters.empty() ? nullptr : fighters.front();
}

}  // namespace vorlan
