/*
 * Takes a purchase from the press of the button to the refreshed store, and exchanges VorlanCoins
 * for SilverCoins when those run short. PurchaseItem compares price and balance first and either
 * offers a conversion or asks the backend. A success goes through OnSuccessfulPurchase and an
 * update of the account to OnAccountRefreshed, a failure to OnErrorPurchase. The item's id stays
 * in itemsBeingBought from the request until one of these last two removes it, so a new way out of
 * a purchase must remove it too. The answers come later, which is why the callbacks hold a Ref to
 * the manager and check it.
 */
#include "app/OptionalParts.h"
#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/SceneObject.h"
#include "store/StoreManager.h"
#include "store/StoreMenu.h"
#include "store/catalogue/StoreSales.h"

#include <cmath>
#include <set>

namespace vorlan {
namespace {

// An item that has no price in this currency counts as 0, just like a free one.
int PriceOf(const StoreItemWrapper& item, const std::string& currency) {
    const auto price = item.StoreItem.VirtualCurrencyPrices.find(currency);
    return price == item.StoreItem.VirtualCurrencyPrices.end() ? 0 : int(price->second);
}

// Answers of the backend can come when there is no store menu; then the error is dropped.
void ShowStoreError(const std::string& key) {
    if (StoreMenu* menu = StoreMenu::Instance()) menu->ShowStoreError(key);
}

void TellOfRefresh() {
    if (StoreMenu* menu = StoreMenu::Instance()) menu->OnStoreRefreshed();
}

// Whose sculptures an item is, or brings.
std::set<CharacterConfig*> SculpturesIn(const CatalogItemWrapper& item) {
    // A set, so a character is told of once even if several parts of a bundle are his sculptures.
    std::set<CharacterConfig*> characters;
    const auto add = [&](const CatalogItemWrapper& each) {
        CharacterConfig* character =
            each.CustomData && each.CustomData->IsSculpture() ? each.CustomData->CharacterConfig() : nullptr;
        if (character) characters.insert(character);
    };
    add(item);
    if (!item.catalogItem.Bundle) return characters;
    // Looks one level deep: a bundle inside the bundle isn't opened. Parts that the catalogue
    // doesn't know are skipped.
    for (const std::string& id : item.catalogItem.Bundle->BundledItems)
        if (const CatalogData::Item part = StoreManager::catalogData.Find(id)) add(*part);
    return characters;
}

}  // namespace

void StoreManager::PurchaseItem(const StorePurchaseItem& item) {
    const int price = PriceOf(item.storeItem, item.currency);
    // Checked before the id goes into itemsBeingBought, so this way out has nothing to release and
    // the purchase can start afresh after a conversion.
    if (PlayFabAccount::Instance().BalanceOf(item.currency) < price) {
        SetShown(item.processingPurchaseOverlay, false);
        return OfferConversion(item);
    }
    // The insertion fails if the id is already there. The second press then ends here, without a
    // call of onPurchaseComplete.
    if (!itemsBeingBought.insert(item.storeItem.StoreItem.ItemId).second) return;  // pressed twice
    SetShown(item.processingPurchaseOverlay, true);
    // The price sent is the one the player was shown. If the store has changed it since, the
    // purchase is refused and TellWhyNotBought can say why.
    const accounts::PurchaseItemRequest request{.CatalogVersion = PlayFabManager::Instance()->catalogVersion,
        .StoreId = item.storeItem.LinkedStoreId,
        .ItemId = item.storeItem.StoreItem.ItemId,
        .VirtualCurrency = item.currency,
        .Price = price};
    auto fail = [self = Ref(this), item](const accounts::Error& error) {
        if (self) self->OnErrorPurchase(item, error);
    };
    // Stores without Roulation are served by PlayFab's own purchase call, the others by a cloud
    // function.
    if (!StoresData[item.storeItem.LinkedStoreId].CustomData.Roulation.Enabled) {
        PlayFabManager::Client().Call(
            request,
            [self = Ref(this), item](const accounts::PurchaseItemResult& result) {
                if (self) self->OnSuccessfulPurchase(item, result);
            },
            fail);
        return;
    }
    PlayFabCloudScriptManager::Instance()->PurchaseRoulationStoreItem(
        {request},
        [self = Ref(this), item, fail](const accounts::PurchaseRoulationStoreItemResult& result) {
            // The cloud function can answer properly and still refuse. The refusal is turned into
            // an error, so both ways end in OnErrorPurchase.
            if (!result.Success) {
                using Code = accounts::PurchaseRoulationStoreItemResultCode;
                // This one reason keeps its own code, because OnErrorPurchase then fetches the
                // balance and tries again instead of just reporting.
                const bool isPoor = result.ErrorDetail == Code::InsufficientFunds;
                return fail(
                    {isPoor ? accounts::ErrorCode::InsufficientFunds : accounts::ErrorCode::General, result.Message});
            }
            // The account is brought up to date even if the manager is gone by now.
            PlayFabAccount::Instance().ReadOnlyTitleData.UpdateStoreInfo(result.PlayerProfileStoreInfo);
            if (self) self->OnSuccessfulPurchase(item, result.PurchaseResult);
        },
        fail);
}

void StoreManager::OnSuccessfulPurchase(const StorePurchaseItem& item, const accounts::PurchaseItemResult& result) {
    CountSaleItem(item.storeItem);
    OnPurchased.Call(item, result);
    // The item stays locked until this has answered, so it can't be bought a second time while the
    // account is still the old one.
    PlayFabManager::Instance()->UpdateAccount(
        [self = Ref(this), item](bool isUpdated) {
            if (self) self->OnAccountRefreshed(item, isUpdated);
        },
        false, true);
    PlayFabManager::Instance()->AddTags(item.tags);
    if (!successfulPurchaseAudio.empty()) VorlanManager::PlayAudio(successfulPurchaseAudio, this);
    if (const CatalogItemLevelConfig* level = item.storeItem.CatalogItem->LevelConfig()) level->PlayUnlockAudio(this);
    if (item.success) item.success(result);
    if (item.onPurchaseComplete) item.onPurchaseComplete(true);
}

// The lock and the overlay go even if the update failed, or the item could not be bought again.
// The menu hears OnItemBought just when the new account data is there.
void StoreManager::OnAccountRefreshed(const StorePurchaseItem& item, bool isUpdated) {
    itemsBeingBought.erase(item.storeItem.StoreItem.ItemId);
    SetShown(item.processingPurchaseOverlay, false);
    StoreMenu* menu = StoreMenu::Instance();
    if (isUpdated && menu) menu->OnItemBought(item);
    for (CharacterConfig* character : SculpturesIn(*item.storeItem.CatalogItem)) SculpturesBought.Call(*character);
    TellOfRefresh();  // at once, with what is known to be owned now
    // Forced, because the copy in StoresData would otherwise be handed back as it is. If the
    // request fails, the refresh above remains the last one.
    LoadStore(item.storeItem.LinkedStoreId, [](const StoreData&) { TellOfRefresh(); }, {}, true);
}

void StoreManager::OnErrorPurchase(const StorePurchaseItem& item, const accounts::Error& error) {
    // Must come before the new attempt below, which would otherwise be taken for a second press.
    itemsBeingBought.erase(item.storeItem.StoreItem.ItemId);
    SetShown(item.processingPurchaseOverlay, false);
    if (error.Code == accounts::ErrorCode::InsufficientFunds) {
        // The game thought that there were more coins. With the true balance it can say how many are missing.
        PlayFabManager::Instance()->UpdateAccount(
            [self = Ref(this), item](bool isUpdated) {
                if (isUpdated && self) self->PurchaseItem(item);
                else ShowStoreError("store.error.text");
            },
            false, true);
    } else {
        PlayFabManager::SetMessage("Error while making purchase of item: " + item.storeItem.CatalogItem->ItemId() +
                                       ", message: " + error.Message,
            true);
        // Without an answer nobody knows whether it was bought after all.
        if (error.Code == accounts::ErrorCode::Unavailable) PlayFabManager::Instance()->UpdateAccount({}, false, true);
        TellWhyNotBought(item);
    }
    // Doesn't wait for the update of the balance. If that leads to another attempt which succeeds,
    // the caller gets false first and true later.
    if (item.onPurchaseComplete) item.onPurchaseComplete(false);
}

// The store as it is now knows it, and then stands there.
void StoreManager::TellWhyNotBought(const StorePurchaseItem& item) {
    // Forced, since the copy at hand is the one that has just led to the error.
    LoadStore(
        item.storeItem.LinkedStoreId,
        [item](const StoreData& store) {
            const StoreItemWrapper* now = store.Find(item.storeItem.StoreItem.ItemId);
            const bool isSold = now && now->IsVisible();
            // An item shown for 100 that now costs 120 gives the price error. At an unchanged
            // price it is the general text, and an item that is missing or hidden is reported as
            // gone.
            const bool hasNewPrice = isSold && PriceOf(*now, item.currency) != PriceOf(item.storeItem, item.currency);
            TellOfRefresh();
            ShowStoreError(hasNewPrice ? "store.error.price" : isSold ? "store.error.text" : "store.error.gone");
        },
        [](const accounts::Error&) { ShowStoreError("store.error.text"); }, true);
}

// After a conversion the whole purchase runs again. ConvertCurrencies has set the new balances
// before it reports success, so the check of the balance sees them.
void StoreManager::OfferConversion(const StorePurchaseItem& item) {
    const CurrencyConfiguration* currency = CurrencyConfig(item.currency);
    if (!currency) return ShowStoreError("store.error.text");
    ShowInsufficientFundsPopup(item.processingPurchaseOverlay, *currency,
        PlayFabAccount::Instance().BalanceOf(item.currency), PriceOf(item.storeItem, item.currency),
        [self = Ref(this), item](bool isConverted) {
            if (isConverted && self) self->PurchaseItem(item);
            else ShowStoreError("store.error.text");
        });
}

int StoreManager::CalculateConversionPrice(int coinsMissing) {
    // At least 1, so a ratio of zero or below can't spoil the division.
    const int ratio = std::max(1, PlayFabManager::Instance()->StoreConfig().CoinsPerGemRatio);
    // Rounded up, so the coins bought cover what is missing: 250 coins at 100 for a gem are 2.5,
    // which makes 3. Dividing whole numbers would give 2 and leave 50 missing.
    return int(std::ceil(float(coinsMissing) / float(ratio)));
}

void StoreManager::ShowInsufficientFundsPopup(const Ref<SceneObject>& processingPurchaseOverlay,
    const CurrencyConfiguration& currency, int balance, int price, std::function<void(bool)> conversionCallback) {
    StoreMenu* menu = StoreMenu::Instance();
    if (!menu) return;
    const int missing = std::max(0, price - balance);
    // Conversion is offered for SilverCoins alone, and if the player can pay for it. With a price
    // of 300, a balance of 50 and a ratio of 100, 250 are missing and he needs 3 VorlanCoins.
    const bool canConvert = currency.code == accounts::SilverCoins &&
                            PlayFabAccount::Instance().VorlanCoins() >= CalculateConversionPrice(missing);
    // The callback goes along with the popup that can convert. In the other case, as without a
    // menu, it is dropped and not called.
    if (canConvert)
        menu->ShowInsufficientFundsConvertPopup(
            processingPurchaseOverlay, currency, missing, std::move(conversionCallback));
    else menu->ShowInsufficientFundsPopup(currency, missing);
}

void StoreManager::ConvertCurrencies(int convertAmountPremiumCurrency,
    const Ref<SceneObject>& processingPurchaseOverlay, std::function<void(bool)> callback) {
    // Sets the flag and looks at its old value in one step. The second call returns without using
    // its callback.
    if (std::exchange(isConverting, true)) return;  // pressed twice
    SetShown(processingPurchaseOverlay, true);
    // Both answers must call this, or isConverting would stay set and block further conversions.
    const auto finish = [self = Ref(this), processingPurchaseOverlay] {
        if (self) self->isConverting = false;
        SetShown(processingPurchaseOverlay, false);
    };
    accounts::ConvertPremiumToFreemiumCoinsRequest request;
    request.AmountToConvert = convertAmountPremiumCurrency;
    PlayFabCloudScriptManager::Instance()->ConvertPremiumToFreemiumCoins(
        request,
        [=](const accounts::ConvertPremiumToFreemiumCoinsResult& result) {
            PlayFabAccount& account = PlayFabAccount::Instance();
            // The balances come first, because the callback may be a purchase that checks them at
            // once. They are taken over from a refusal too, and the missing amount below is
            // counted with them.
            account.UpdateBalance(accounts::VorlanCoins, result.PremiumCurrencyAfterConvert);
            account.UpdateBalance(accounts::SilverCoins, result.FreemiumCurrencyAfterConvert);
            finish();
            if (result.Success) return callback(true);
            const CurrencyConfiguration* premium = CurrencyConfig(accounts::VorlanCoins);
            StoreMenu* menu = StoreMenu::Instance();
            const int missing = std::max(0, convertAmountPremiumCurrency - account.VorlanCoins());
            if (premium && menu) menu->ShowInsufficientFundsPopup(*premium, missing);
        },
        [=](const accounts::Error&) {
            finish();
            // An error leaves open whether the coins were exchanged, so the true balance is
            // fetched.
            PlayFabManager::Instance()->UpdateAccount({}, false, true);
            callback(false);
        });
}

}  // namespace vorlan
