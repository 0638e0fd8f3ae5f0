#pragma once

#include "engine/canvas/Label.h"
#include "store/StoreManager.h"
#include "store/screens/StoreCatalogItem.h"

#include <functional>

namespace vorlan {

// Offers to change Vorlan coins into the silver that is missing.
class InsufficientFundsConvertPopup : public Component {
public:
    Ref<Label> header;
    Ref<Label> description;
    Ref<Label> convertAmount;
    std::string headerMls = "store.purchase.insufficient_funds.convert.header";
    std::string descriptionMls = "store.purchase.insufficient_funds.convert.description";

    void Show(const Ref<SceneObject>& overlay, const CurrencyConfiguration& currency, int coinsMissing,
        std::function<void(bool)> onConverted);
    void OnConvert();

private:
    int convertAmountPremiumCurrency = 0;
    Ref<SceneObject> processingPurchaseOverlay;
    std::function<void(bool)> callback;
};

// Names the smallest pack of Vorlan coins that would be enough.
class InsufficientFundsPopup : public Component {
public:
    Ref<Label> description;
    std::string descriptionMls = "store.purchase.insufficient_funds.popup.description";

    void Show(int gemsRequired);
    void OnGoToCoinsStore();
    void OnClosePopup() { Object().SetActive(false); }
};

// What was bought, for a moment of joy.
class StorePurchaseSuccessfulPopup : public Component {
public:
    Ref<StoreCatalogItem> itemImage;

    void ShowPopup(const StoreItemWrapper& storeItem);
};

// The player's coins at the top of the menu. What he earns flies in.
class AccountCurrencyInfoController : public DebuggableComponent {
public:
    Ref<Label> vorlanGemsBalance;
    Ref<Label> goldCoinsBalance;
    Ref<class TrailTweenToTarget> vorlanGemsTrail;
    Ref<class TrailTweenToTarget> goldCoinsTrail;

private:
    void OnFrame() override;
    void Update(int balance, int& shown, const Ref<Label>& label, const Ref<TrailTweenToTarget>& trail) const;
    Routine CRBeginToCount(std::string player);

    std::string countsFor;  // balances that come with a log-in don't fly
    bool isBeginning = false;
    int oldVorlanGems = -1;
    int oldGoldCoins = -1;
};

}  // namespace vorlan
