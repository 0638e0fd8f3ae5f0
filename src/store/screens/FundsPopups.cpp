/*
 * Drives the popups around a purchase and the display of balances. The convert popup works out the
 * price of the missing coins when it is shown and keeps it, with the callback, until OnConvert
 * hands both to StoreManager. The other funds popup picks a pack from the gem store to name. The
 * display of balances polls the account in OnFrame and sends a trail for a gain, but only once
 * countsFor names the current player.
 */
#include "store/screens/FundsPopups.h"

#include "app/LocalizationManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "store/screens/StoreMenuManager.h"
#include "ui/TrailTweenToTarget.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(InsufficientFundsConvertPopup, Component,
    (header, description, convertAmount, headerMls, descriptionMls), (OnConvert))
VORLAN_COMPONENT(InsufficientFundsPopup, Component, (description, descriptionMls), (OnGoToCoinsStore, OnClosePopup))
VORLAN_COMPONENT(StorePurchaseSuccessfulPopup, Component, (itemImage), ())
VORLAN_COMPONENT(AccountCurrencyInfoController, Component,
    (debug, vorlanGemsBalance, goldCoinsBalance, vorlanGemsTrail, goldCoinsTrail), ())

void InsufficientFundsConvertPopup::Show(const Ref<SceneObject>& overlay, const CurrencyConfiguration& currency,
    int coinsMissing, std::function<void(bool)> onConverted) {
    Object().SetActive(true);
    processingPurchaseOverlay = overlay;
    callback = std::move(onConverted);
    // Kept in a field, so that OnConvert passes on exactly the amount that is written on the
    // popup.
    convertAmountPremiumCurrency = StoreManager::CalculateConversionPrice(coinsMissing);
    header->text = Format(LocalizationManager::GetLocalizedValue(headerMls), {currency.Plural()});
    description->text =
        Format(LocalizationManager::GetLocalizedValue(descriptionMls), {coinsMissing, currency.Plural()});
    convertAmount->text = std::to_string(convertAmountPremiumCurrency);
}

// A second press finds the popup gone.
void InsufficientFundsConvertPopup::OnConvert() {
    if (!Object().IsActive()) return;
    Object().SetActive(false);
    // exchange leaves callback empty, so it is handed on once and the popup doesn't hold on to
    // what it captured.
    StoreManager::Instance()->ConvertCurrencies(
        convertAmountPremiumCurrency, processingPurchaseOverlay, std::exchange(callback, {}));
}

// A pack without a bundle or without Vorlan coins counts as 0 and so sorts to the front.
static uint32_t CoinsIn(const StoreItemWrapper& pack) {
    const auto& bundle = pack.CatalogItem->catalogItem.Bundle;
    if (!bundle) return 0;
    const auto coins = bundle->BundledVirtualCurrencies.find(accounts::VorlanCoins);
    return coins == bundle->BundledVirtualCurrencies.end() ? 0 : coins->second;
}

void InsufficientFundsPopup::Show(int gemsRequired) {
    Object().SetActive(true);
    const StoreData& store = StoreManager::StoresData[StoreManager::Instance()->gemStoreId];
    // A copy, because sorting must not change the order of the shared store.
    std::vector<StoreItemWrapper> packs = store.StoreItems;
    std::ranges::sort(packs, {}, CoinsIn);
    // The packs are in rising order, so the first that fits is the smallest. With packs of 100,
    // 500 and 1200, a need of 300 gives 500; a need of 2000 fits none and gives the last, 1200.
    const auto enough =
        std::ranges::find_if(packs, [=](const auto& pack) { return int(CoinsIn(pack)) >= gemsRequired; });
    // back() below needs at least one pack.
    if (packs.empty()) return;
    const StoreItemWrapper& pack = enough == packs.end() ? packs.back() : *enough;
    description->text =
        Format(LocalizationManager::GetLocalizedValue(descriptionMls), {pack.CatalogItem->catalogItem.DisplayName});
}

void InsufficientFundsPopup::OnGoToCoinsStore() {
    Object().SetActive(false);
    StoreMenuManager::Instance()->ShowCoinsStore();
}

void StorePurchaseSuccessfulPopup::ShowPopup(const StoreItemWrapper& storeItem) {
    if (itemImage) itemImage->Initialise(storeItem);
    Object().SetActive(true);
}

void AccountCurrencyInfoController::OnFrame() {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    Update(account.VorlanCoins(), oldVorlanGems, vorlanGemsBalance, vorlanGemsTrail);
    Update(account.SilverCoins(), oldGoldCoins, goldCoinsBalance, goldCoinsTrail);
    // isBeginning keeps later frames from starting another wait while the first still runs.
    if (countsFor != account.PlayFabId && !isBeginning && PlayFabManager::Instance()->FullyLoggedIn())
        StartRoutine(CRBeginToCount(account.PlayFabId));
}

void AccountCurrencyInfoController::Update(
    int balance, int& shown, const Ref<Label>& label, const Ref<TrailTweenToTarget>& trail) const {
    if (balance == shown) return;
    // Going from 100 to 150 sends a trail of 50. A loss, or a balance that comes before countsFor
    // is set, just changes the number.
    if (balance > shown && trail && countsFor == PlayFabAccount::Instance().PlayFabId) trail->Show(balance - shown);
    shown = balance;
    if (label) label->text = std::to_string(balance);
}

// player is a copy taken at the start. If the account changes during the wait, countsFor names the
// former one, and OnFrame begins again for the new.
Routine AccountCurrencyInfoController::CRBeginToCount(std::string player) {
    isBeginning = true;
    co_await Seconds(1);
    isBeginning = false;
    countsFor = player;
}

}  // namespace vorlan
