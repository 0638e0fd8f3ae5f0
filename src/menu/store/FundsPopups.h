#pragma once

#include "engine/canvas/Label.h"
#include "menu/store/CoinStoreCatalogItem.h"
#include "player/store/StoreManager.h"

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

// Names the smallest pack of Vorlan coins that would be enough, and sells it. Whoever can't pay for it is led to where he
// has some coins soonest: to the gift of the day and smaller packs, or else to a fight.
class InsufficientFundsPopup : public Component {
public:
    Ref<Label> title;
    std::string titleMls = "store.purchase.insufficient_funds.popup.header";
    std::string moreSilverTitleMls = "store.purchase.insufficient_funds.popup.more_silver_header";
    Ref<Label> description;
    std::string descriptionMls = "store.purchase.insufficient_funds.popup.description";
    std::string packTooDearMls = "store.purchase.insufficient_funds.popup.pack_too_dear";
    std::string laterMls = "store.purchase.insufficient_funds.popup.later";
    std::string silverMls = "store.purchase.insufficient_funds.popup.silver";
    std::string moreSilverMls = "store.purchase.insufficient_funds.popup.more_silver";
    Ref<Label> inSilver;            // what the same thing costs there
    Ref<SceneObject> fightWrapper;  // leads to where silver is
    Ref<SceneObject> coinsWrapper;  // leads to where Vorlan coins are
    Ref<SceneObject> packWrapper;
    Ref<CoinStoreCatalogItem> pack;
    Ref<Label> balanceAfter;  // what there is, and what comes
    Ref<SceneObject> pricesWrapper;
    Ref<StoreCatalogItemPrice> priceTemplate;
    Ref<SceneObject> processingPurchaseOverlay;

    void Show(const CurrencyConfiguration& currency, int coinsMissing, int priceInSilver);
    void ShowWhereSilverIs();

private:
    void OfferPack(const CurrencyConfiguration& currency, int coinsMissing);
    void OnBuyPack(const std::string& currency);
};

// What was bought, for a moment of joy. Fighters and what they wear can go into the next match at once.
class StorePurchaseSuccessfulPopup : public Component {
public:
    Ref<StoreCatalogItem> itemImage;
    Ref<SceneObject> useWrapper;
    Ref<Label> useText;
    Ref<SceneObject> successfulBoughtParticle;  // in its place while a lesson in the menu has its own to say

    void ShowPopup(const StoreItemWrapper& storeItem);
    void OnUse();

private:
    void ShowUse(const CatalogItemWrapper& item);
};

}  // namespace vorlan
