/*
 * Runs the popups around a purchase: changing Vorlan coins into silver, offering a pack of coins
 * or another way to get some, and showing what was bought. They change no balance or gear
 * themselves but hand that to StoreManager, InventoryManager or the page's DressCustomer. What a
 * button does depends on what the Show call before it has stored, such as the amount to convert or
 * the item in the pack tile.
 */
#include "menu/store/FundsPopups.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/store/AbstractStoreUIManager.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"

#include <algorithm>
#include <map>

namespace vorlan {

VORLAN_COMPONENT(InsufficientFundsConvertPopup, Component,
    (header, description, convertAmount, headerMls, descriptionMls), (OnConvert))
VORLAN_COMPONENT(InsufficientFundsPopup, Component,
    (title, titleMls, moreSilverTitleMls, description, descriptionMls, packTooDearMls, laterMls, silverMls,
        moreSilverMls, inSilver, fightWrapper, coinsWrapper, packWrapper, pack, balanceAfter, pricesWrapper,
        priceTemplate, processingPurchaseOverlay),
    (ShowWhereSilverIs))
VORLAN_COMPONENT(
    StorePurchaseSuccessfulPopup, Component, (itemImage, useWrapper, useText, successfulBoughtParticle), (OnUse))

void InsufficientFundsConvertPopup::Show(const Ref<SceneObject>& overlay, const CurrencyConfiguration& currency,
    int coinsMissing, std::function<void(bool)> onConverted) {
    Object().SetActive(true);
    processingPurchaseOverlay = overlay;
    callback = std::move(onConverted);
    // Kept for OnConvert, so that the amount charged is the one shown.
    convertAmountPremiumCurrency = StoreManager::CalculateConversionPrice(coinsMissing);
    header->text = ToUpper(LocalizationManager::FormatLocalizedValue(headerMls, {currency.Plural()}));
    const std::string price = InThousands(convertAmountPremiumCurrency);
    // Worked out back from the price in whole coins, so it can differ from coinsMissing. The text
    // therefore names both.
    const int gained = StoreManager::CoinsForConversion(convertAmountPremiumCurrency);
    const CurrencyConfiguration& premium = *StoreManager::CurrencyConfig(accounts::VorlanCoins);
    description->text = LocalizationManager::FormatLocalizedValue(descriptionMls,
        {InThousands(coinsMissing), currency.NameFor(coinsMissing), price,
            premium.NameFor(convertAmountPremiumCurrency), InThousands(gained), currency.NameFor(gained)});
    convertAmount->text = price;
}

// A second press finds the popup gone.
void InsufficientFundsConvertPopup::OnConvert() {
    if (!Object().IsActive()) return;
    // Hidden before the conversion starts, which is what makes the check above stop a second
    // press.
    Object().SetActive(false);
    // The exchange leaves the member empty: the callback is handed on once, and the popup doesn't
    // hold on to what it captured.
    StoreManager::Instance()->ConvertCurrencies(
        convertAmountPremiumCurrency, processingPurchaseOverlay, std::exchange(callback, {}));
}

// Gives 0 for an item without a bundle as well as for a bundle without Vorlan coins, so Show can
// use it to tell packs of coins from the rest.
static int CoinsIn(const StoreItemWrapper& pack) {
    const auto& bundle = pack.CatalogItem->catalogItem.Bundle;
    if (!bundle) return 0;
    const auto coins = bundle->BundledVirtualCurrencies.find(accounts::VorlanCoins);
    return coins == bundle->BundledVirtualCurrencies.end() ? 0 : int(coins->second);
}

void InsufficientFundsPopup::Show(const CurrencyConfiguration& currency, int coinsMissing, int priceInSilver) {
    Object().SetActive(true);
    SetShown(inSilver, priceInSilver > 0);
    SetText(inSilver, LocalizationManager::FormatLocalizedValue(
                          "store.purchase.insufficient_funds.popup.in_silver", {InThousands(priceInSilver)}));
    SetText(title, LocalizationManager::GetLocalizedValue(titleMls));
    // The store may not be loaded yet. An empty one then stands in, no pack is found, and the
    // popup points elsewhere.
    const auto known = StoreManager::StoresData.find(StoreManager::Instance()->gemStoreId);
    const StoreData store = known == StoreManager::StoresData.end() ? StoreData() : known->second;
    std::multimap<int, StoreItemWrapper> packs;  // by the coins in them
    for (const StoreItemWrapper& item : store.StoreItems)
        if (CoinsIn(item) > 0 && item.IsVisible() && !FindNormalItem(store, item.StoreItem.ItemId))
            packs.emplace(CoinsIn(item), item);
    // With packs of 100, 500 and 1200, 300 missing coins lead to 500, and exactly 500 also do.
    // 2000 are more than any pack has, so the step back picks 1200. Without packs, best stays at
    // the end.
    const auto enough = packs.lower_bound(coinsMissing);
    const auto best = enough == packs.end() && !packs.empty() ? std::prev(enough) : enough;
    // Has to come before the next line, because SoldItem reads what Initialise puts into the tile,
    // a sale included.
    if (best != packs.end()) pack->Initialise(best->second);
    const bool isPayable = currency.premium && best != packs.end() && CanBePaid(pack->SoldItem());
    const auto canPay = [](const auto& each) { return CanBePaid(each.second); };
    // True when a gift waits or some pack can be paid, even one smaller than best. It is false for
    // silver, whatever the packs cost.
    const bool hasSome = currency.premium &&
                         (PlayFabAccount::Instance().TitleData.IsGiftWaiting() || std::ranges::any_of(packs, canPay));
    // Exactly one of the three wrappers ends up visible: the pack if it can be paid, else the way
    // to coins, else the way to a fight.
    packWrapper->SetActive(isPayable);
    SetShown(coinsWrapper, !isPayable && hasSome);
    SetShown(fightWrapper, !isPayable && !hasSome);
    if (isPayable) return OfferPack(currency, coinsMissing);
    const std::string& way = !currency.premium ? silverMls : hasSome ? packTooDearMls : laterMls;
    description->text =
        LocalizationManager::FormatLocalizedValue(way, {InThousands(coinsMissing), currency.NameFor(coinsMissing)});
}

// Shares the popup with Show but has no amount to name. Each of the two sets title, description
// and wrappers anew, so they can follow one another in any order.
void InsufficientFundsPopup::ShowWhereSilverIs() {
    Object().SetActive(true);
    SetText(title, LocalizationManager::GetLocalizedValue(moreSilverTitleMls));
    SetShown(inSilver, false);
    packWrapper->SetActive(false);
    SetShown(coinsWrapper, false);
    SetShown(fightWrapper, true);
    description->text = LocalizationManager::GetLocalizedValue(moreSilverMls);
}

void InsufficientFundsPopup::OfferPack(const CurrencyConfiguration& currency, int coinsMissing) {
    const StoreItemWrapper& sold = pack->SoldItem();
    description->text = LocalizationManager::FormatLocalizedValue(
        descriptionMls, {sold.CatalogItem->DisplayName(), InThousands(coinsMissing), currency.NameFor(coinsMissing)});
    // Written as a sum and not added up: 40 coins and a pack of 500 read "40 + 500".
    balanceAfter->text = InThousands(PlayFabAccount::Instance().VorlanCoins()) + " + " + InThousands(CoinsIn(sold));
    ShowPriceButtons(sold, *pricesWrapper, *priceTemplate, [this](const std::string& chosen) { OnBuyPack(chosen); });
}

void InsufficientFundsPopup::OnBuyPack(const std::string& currency) {
    StoreManager::Instance()->PurchaseItem({.storeItem = pack->SoldItem(),
        .currency = currency,
        .processingPurchaseOverlay = processingPurchaseOverlay,
        .success = [self = Ref(this)](const accounts::PurchaseItemResult&) { SetShown(self, false); }});
}

void StorePurchaseSuccessfulPopup::ShowPopup(const StoreItemWrapper& storeItem) {
    // During such a step the particle is all that shows: the popup stays as it is, and itemImage
    // isn't filled.
    if (TutorialManager::HasHelperScreen()) {
        SetShown(successfulBoughtParticle, false);  // it may still be there from the last time
        return SetShown(successfulBoughtParticle, true);
    }
    Object().SetActive(true);
    if (itemImage) itemImage->Initialise(storeItem);
    ShowUse(*storeItem.CatalogItem);
}

// An active store without a customer counts as none, so both callers fall back to the fighter that
// the item itself is for.
static const AbstractStoreUIManager* FightersPage() {
    const AbstractStoreUIManager* store = StoreManager::ActiveStore.Get();
    return store && store->customer ? store : nullptr;
}

void StorePurchaseSuccessfulPopup::ShowUse(const CatalogItemWrapper& item) {
    const bool isFighter = item.CustomData->IsCharacter();
    const AbstractStoreUIManager* page = FightersPage();
    // A page with a customer but no DressCustomer. Hiding the button for it matters, because OnUse
    // calls DressCustomer without a test.
    const bool isForBot = page && !page->DressCustomer;
    SetShown(useWrapper, (isFighter || IsWorn(*item.CustomData)) && FighterFor(item) && !isForBot);
    SetText(
        useText, LocalizationManager::GetLocalizedValue(isFighter ? "store.purchase.choose" : "store.purchase.equip"));
}

static void Use(const CatalogItemWrapper& item) {
    if (const CharacterConfig* user = FighterFor(item))
        InventoryManager::Instance()->EquipGear(user->characterName, &item, item.CustomData->ItemType());
}

// On a page with a customer the page does the dressing. Elsewhere the item is taken from
// itemImage, which ShowPopup must have filled before.
void StorePurchaseSuccessfulPopup::OnUse() {
    if (const AbstractStoreUIManager* page = FightersPage()) page->DressCustomer();
    else Use(*itemImage->storeItem->CatalogItem);
    Object().SetActive(false);
}

}  // namespace vorlan
