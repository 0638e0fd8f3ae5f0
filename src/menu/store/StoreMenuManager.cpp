/*
 * Turns a wish for a store or an item into a slide to the store screen and onto the right pages,
 * and passes finished purchases and errors to the popups. ShowStore and ShowItem give LeaveFor a
 * callback that finds the store among the children and hands it to Open, which starts CRTurnTo for
 * the pages. ShowItem then starts CRShowItem, which waits until purchase and popups are over and
 * leads back. Open stops the CRShowItem of an earlier request first, so the handle in showing has
 * to be set after Open has returned.
 */
#include "menu/store/StoreMenuManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneObject.h"
#include "menu/store/FundsPopups.h"
#include "menu/store/SaleStoreManager.h"
#include "menu/store/StoreCatalogItem.h"
#include "player/account/PlayFabManager.h"
#include "ui/PopupScreen.h"
#include "ui/SharedScreenManager.h"
#include "ui/TabContainer.h"

namespace vorlan {

VORLAN_COMPONENT(StoreMenuManager, Component, (storeContent, salesToggle, coinsToggle), (ShowCoinsStore, ShowStore))

// A gift that waits comes first, whatever was looked at last time.
void StoreMenuManager::OnEnable() {
    const SharedScreenManager* frame = SharedScreenManager::Instance();
    // Open sets the skip flag before it slides here, because CRTurnTo will choose the page; a way
    // back to this screen keeps its page, too. In both cases the gift must not pull the player to
    // another tab.
    const bool isLedElsewhere =
        storeContent->skipOnEnableSetActiveTab || (frame && frame->onWayBackTo == Object().GetComponent<MenuScreen>());
    storesChanged = StoreManager::OnStoreLoaded.Add([this] {
        ShowSalesToggle();
        const AbstractStoreUIManager* open = StoreManager::ActiveStore.Get();
        // OnStoreRefreshed looks up the data by the open store's own id, so the arrival of some
        // other store changes nothing here.
        if (open && !open->StoreData.IsInitialized) OnStoreRefreshed();  // it may have been given up
    });
    ShowSalesToggle();
    if (!isLedElsewhere && PlayFabAccount::Instance().TitleData.IsGiftWaiting())
        storeContent->SetActiveTab(salesToggle->Object().IsActive() ? salesToggle.Get() : coinsToggle.Get());
}

void StoreMenuManager::ShowSalesToggle() {
    const std::string& sales = FindInMenu<SaleStoreManager>()->storeConfig.storeId;
    const bool isEmpty = StoreManager::KnownStore(sales).IsEmpty();
    // The page is left before its toggle is hidden, or the player would stay on a page that has no
    // tab any more.
    if (isEmpty && salesToggle->isOn) storeContent->SetActiveTab(coinsToggle.Get());
    SetShown(salesToggle, !isEmpty);
}

AbstractStoreUIManager* StoreMenuManager::FindStore(std::string_view storeId) const {
    // Inactive children are searched as well, since the page of a store may still be hidden when
    // it is asked for.
    for (AbstractStoreUIManager* store : Object().GetComponentsInChildren<AbstractStoreUIManager>(true))
        if (store->storeConfig.storeId == storeId) return store;
    return nullptr;
}

bool StoreMenuManager::Open(AbstractStoreUIManager* store) {
    const auto* screen = Object().GetComponent<MenuScreen>();
    if (!screen->screenConfig.IsOpenToPlayer()) return false;
    if (!store) {
        // A missing store is reported only while some stores haven't loaded. Once all have, the
        // request ends without a word, and false keeps ShowItem from waiting for it.
        if (!StoreManager::Instance()->AllStoresLoaded()) ShowStoreError("store.error.loading");
        return false;
    }
    // An earlier CRShowItem would call OnBack when its popups are closed, and so take the player
    // out of the store that is opened now.
    StopRoutine(showing);
    storeContent->skipOnEnableSetActiveTab = true;
    if (MenuScreen::Current() != screen)  // it may still be on its way out
        MenuManager::Instance()->SlideTo(Object());
    StartRoutine(CRTurnTo(store));
    return true;
}

// Pages may only be turned once they are there; some stores are a page within another.
Routine StoreMenuManager::CRTurnTo(Ref<AbstractStoreUIManager> store) {
    // The flag has to stay set for these frames, so that OnEnable still sees it when the slide
    // brings the screen up.
    co_await WaitForFrames(2);
    storeContent->skipOnEnableSetActiveTab = false;
    std::vector<Ref<TabContainer>> pages;
    // Climbing from the store to this screen and inserting at the front puts the outermost
    // container first. An inner page can only be seen once the one around it is shown.
    for (SceneObject* object = &store->Object(); object != &Object(); object = object->Parent())
        if (auto* page = object->GetComponent<TabContainer>()) pages.insert(pages.begin(), page);
    for (const Ref<TabContainer>& page : pages) {
        page->ShowContainer();
        co_await WaitForFrames(2);
    }
}

void StoreMenuManager::ShowStore(std::string storeId) {
    // The callback holds its own copy of the id, so it may run after this call has returned.
    MenuManager::LeaveFor([=, this] { Open(FindStore(storeId)); });
}

void StoreMenuManager::ShowCoinsStore() { ShowStore(StoreManager::Instance()->gemStoreId); }

void StoreMenuManager::ShowItem(const std::string& itemId) {
    MenuManager::LeaveFor([=, this] {
        // The lookup happens when the callback runs, not when it is made. An unknown item gives no
        // store, and Open then decides whether there is an error to show.
        const StoreItemWrapper* item = StoreManager::Instance()->FindInStores(itemId);
        AbstractStoreUIManager* store = item ? FindStore(item->LinkedStoreId) : nullptr;
        if (Open(store)) showing = StartRoutine(CRShowItem(store, itemId));
    });
}

// Buying it may bring other popups, one after the other. Each may also lead elsewhere, as into a friend's room. A store
// that doesn't come says so in one, too, and may still come while that is read.
Routine StoreMenuManager::CRShowItem(Ref<AbstractStoreUIManager> store, std::string itemId) {
    // Both conditions count: between two popups of one purchase none may be open, while the
    // overlay shows that it is still being processed.
    const auto hasDone = [purchase = store->storeConfig.processingPurchase] {
        return Engine::Current().Running<PopupScreen>().empty() && !purchase->IsActive();
    };
    co_await Until([store] { return store->IsActiveAndEnabled() && !store->IsLoading(); });
    // Goes on when the data is there, or without it when the player has closed the popups
    // meanwhile.
    co_await Until([store, hasDone] { return store->StoreData.IsInitialized || hasDone(); });
    co_await Until(hasDone);  // with what he has opened meanwhile
    // There are three ways on. A found item gets its popup and then the way back; a loaded store
    // without the item stays open; a store that never came leads straight back.
    const StoreItemWrapper* item = store->StoreData.Find(itemId);
    if (item) store->UpdateDescriptionPopup(*item, false);
    else if (store->StoreData.IsInitialized) co_return;
    co_await Until(hasDone);
    // If a popup has led the player to another screen, OnBack would take him away from there.
    if (MenuScreen::Current() == Object().GetComponent<MenuScreen>()) SharedScreenManager::Instance()->OnBack();
}

// Whatever store is open: others sell the same things, or show what is owned.
void StoreMenuManager::OnStoreRefreshed() {
    AbstractStoreUIManager* open = StoreManager::ActiveStore.Get();
    const auto store = StoreManager::StoresData.find(open ? open->storeConfig.storeId : "");
    if (store != StoreManager::StoresData.end()) open->OnStoreDataRetrieved(store->second);
}

// A chest may have taken the place of the store that sold it.
void StoreMenuManager::OnItemBought(const StorePurchaseItem& item) {
    if (AbstractStoreUIManager* seller = FindStore(item.storeItem.LinkedStoreId)) seller->HideItemPopup();
    AbstractStoreUIManager* open = StoreManager::ActiveStore.Get();
    // Without an open store neither listeners nor the success popup are reached, for both belong
    // to the open store and not to the seller.
    if (!open) return;
    open->HideItemPopup();
    open->OnBought.Call(*item.storeItem.CatalogItem);
    if (item.showSuccessPopup && open->storeConfig.purchaseSuccessPopup)
        open->storeConfig.purchaseSuccessPopup->ShowPopup(item.storeItem);
}

void StoreMenuManager::ShowStoreError(const std::string& key) {
    SceneObject* popup = MenuManager::Instance()->Object().Find("StoreError");
    popup->Find("Panel/Text")->GetComponent<Label>()->text = LocalizationManager::GetLocalizedValue(key);
    popup->SetActive(true);
    shownError = key;
}

void StoreMenuManager::TakeBackStoreError(const std::string& key) {
    // Only the error shown last can be taken back: if another key has replaced it in the popup,
    // that message stays.
    if (shownError == key) MenuManager::Instance()->Object().Find("StoreError")->SetActive(false);
}

void StoreMenuManager::ShowInsufficientFundsPopup(
    const CurrencyConfiguration& currency, int coinsMissing, int priceInSilver) {
    if (StoreManager::ActiveStore) StoreManager::ActiveStore->HideItemPopup();
    FindInMenu<InsufficientFundsPopup>()->Show(currency, coinsMissing, priceInSilver);
}

void StoreMenuManager::ShowInsufficientFundsConvertPopup(const Ref<SceneObject>& processingPurchaseOverlay,
    const CurrencyConfiguration& currency, int coinsMissing, std::function<void(bool)> callback) {
    if (StoreManager::ActiveStore) StoreManager::ActiveStore->HideItemPopup();
    FindInMenu<InsufficientFundsConvertPopup>()->Show(
        processingPurchaseOverlay, currency, coinsMissing, std::move(callback));
}

}  // namespace vorlan
