#pragma once

#include "menu/store/AbstractStoreUIManager.h"
#include "player/store/StoreMenu.h"
#include "ui/MenuManager.h"
#include "ui/TabPanel.h"

#include <string>

namespace vorlan {

// What the menu has one of, whether it is shown or not. None outside the menu.
template <class T>
T* FindInMenu() {
    MenuManager* menu = MenuManager::Instance();
    return menu ? menu->Object().GetComponentInChildren<T>(true) : nullptr;
}

// The screen with all stores. Other screens lead here:
//
//     StoreMenuManager::Instance()->ShowItem("character.thor");
class StoreMenuManager : public Component, public StoreMenu {
public:
    static StoreMenuManager* Instance() { return FindInMenu<StoreMenuManager>(); }

    Ref<TabPanel> storeContent;
    Ref<VorlanToggle> salesToggle;  // there is none while nothing is offered
    Ref<VorlanToggle> coinsToggle;  // its page has the gift, too

    void ShowStore(std::string storeId);
    void ShowCoinsStore();
    void ShowItem(const std::string& itemId);  // in its popup, and then leads back to where the player was

    void OnStoreRefreshed() override;
    void OnItemBought(const StorePurchaseItem& item) override;
    void ShowStoreError(const std::string& key) override;
    void TakeBackStoreError(const std::string& key) override;
    void ShowInsufficientFundsPopup(
        const CurrencyConfiguration& currency, int coinsMissing, int priceInSilver) override;
    void ShowInsufficientFundsConvertPopup(const Ref<SceneObject>& processingPurchaseOverlay,
        const CurrencyConfiguration& currency, int coinsMissing, std::function<void(bool)> callback) override;

private:
    void OnEnable() override;
    void OnDisable() override { storesChanged.Cancel(); }
    void ShowSalesToggle();
    AbstractStoreUIManager* FindStore(std::string_view storeId) const;
    bool Open(AbstractStoreUIManager* store);  // or tells the player why it can't; none while it isn't known yet
    Routine CRTurnTo(Ref<AbstractStoreUIManager> store);
    Routine CRShowItem(Ref<AbstractStoreUIManager> store, std::string itemId);

    RoutineHandle showing;
    std::string shownError;
    Subscription storesChanged;
};

}  // namespace vorlan
