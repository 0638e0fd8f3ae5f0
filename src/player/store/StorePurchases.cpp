/*
 * Takes a purchase from the button to the refreshed account. PurchaseItem checks the balance and
 * either offers a conversion or notes the item in `purchases` and sends the request. Success
 * refreshes the player's belongings before the item is free to be bought again, while a refusal
 * frees it at once and then finds out the reason. A request without an answer is repeated under
 * the same request id until its outcome is known. Changing premium coins into silver runs through
 * the same map and the same steps, and a successful change leads back to PurchaseItem.
 */
#include "app/OptionalParts.h"
#include "engine/objects/SceneObject.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/catalogue/StoreSales.h"
#include "player/store/StoreManager.h"
#include "player/store/StoreMenu.h"

#include <cmath>
#include <set>

namespace vorlan {
namespace {

// Without an answer nobody knows whether something was paid. The same request is sent again until there is one, but for
// this price, which nothing has: what was done is told once more, and what wasn't is refused.
constexpr int NoPrice = -1;

}  // namespace

// A currency in which the item has no price gives 0, which the popup for missing coins takes as no
// offer in silver.
static int PriceOf(const StoreItemWrapper& item, const std::string& currency) {
    const auto price = item.StoreItem.VirtualCurrencyPrices.find(currency);
    return price == item.StoreItem.VirtualCurrencyPrices.end() ? 0 : int(price->second);
}

// Only the player who has asked hears an answer. What he has bought waits for him at the service.
static auto ForThisPlayer(const Ref<SceneObject>& processingPurchaseOverlay, auto hear) {
    // The id is taken when the request is sent and compared when the answer comes. For another
    // player only the overlay is hidden, as ForgetStores has already cleared `purchases`.
    return [=, player = PlayFabAccount::Instance().PlayFabId](const auto& answer) {
        if (PlayFabAccount::Instance().PlayFabId == player) hear(answer);
        else SetShown(processingPurchaseOverlay, false);
    };
}

static void ShowStoreError(const std::string& key) {
    if (StoreMenu* menu = StoreMenu::Instance()) menu->ShowStoreError(key);
}

static void TellOfRefresh() {
    if (StoreMenu* menu = StoreMenu::Instance()) menu->OnStoreRefreshed();
}

// Whose sculptures an item is, or brings.
static std::set<CharacterConfig*> SculpturesIn(const CatalogItemWrapper& item) {
    // A set, so that a bundle with two sculptures of one character names him once.
    std::set<CharacterConfig*> characters;
    const auto add = [&](const CatalogItemWrapper& each) {
        CharacterConfig* character =
            each.CustomData && each.CustomData->IsSculpture() ? each.CustomData->CharacterConfig() : nullptr;
        if (character) characters.insert(character);
    };
    add(item);
    if (!item.catalogItem.Bundle) return characters;
    // Only one level is opened: a bundle within the bundle counts as an item, but its own parts
    // aren't looked at. Ids that the catalogue doesn't know are skipped.
    for (const std::string& id : item.catalogItem.Bundle->BundledItems)
        if (const CatalogData::Item part = StoreManager::catalogData.Find(id)) add(*part);
    return characters;
}

// One purchase of each thing at a time. Whoever presses again hears when the first one has no answer yet.
bool StoreManager::BeginPurchase(const std::string& what, const Ref<SceneObject>& processingPurchaseOverlay) {
    // An entry that is already there isn't changed by emplace, so its state can still be read
    // below. While it is IsAsked, a second press does nothing. Whoever gets true must see to it
    // that EndPurchase is called with the same key, or the thing stays blocked until the account
    // changes.
    const bool isFirst = purchases.emplace(what, PurchaseState::IsAsked).second;
    if (isFirst) SetShown(processingPurchaseOverlay, true);
    else if (purchases[what] == PurchaseState::HasNoAnswer) ShowStoreError("store.error.unanswered");
    return isFirst;
}

void StoreManager::EndPurchase(const std::string& what, const Ref<SceneObject>& processingPurchaseOverlay) {
    purchases.erase(what);
    SetShown(processingPurchaseOverlay, false);
}

void StoreManager::OnNoAnswer(const std::string& what, const Ref<SceneObject>& processingPurchaseOverlay) {
    // Each repeated request that fails comes here again, but only the first change from IsAsked
    // tells the player. The entry stays, so the thing can't be bought a second time while the
    // outcome is open, though the overlay is gone.
    if (std::exchange(purchases[what], PurchaseState::HasNoAnswer) == PurchaseState::HasNoAnswer) return;
    SetShown(processingPurchaseOverlay, false);
    ShowStoreError("store.error.unanswered");
}

void StoreManager::PurchaseItem(const StorePurchaseItem& item) {
    const int price = PriceOf(item.storeItem, item.currency);
    const std::string& id = item.storeItem.StoreItem.ItemId;
    // With a price of 100 and a balance of 60 a conversion is offered. A purchase that is still
    // open skips this check, because its coins may already be spent. BeginPurchase then deals with
    // the second press instead of offering coins for something perhaps paid.
    if (!purchases.contains(id) && PlayFabAccount::Instance().BalanceOf(item.currency) < price) {
        SetShown(item.processingPurchaseOverlay, false);
        return OfferConversion(item);
    }
    // The request id is made once for each purchase, and all its repetitions carry it on.
    if (BeginPurchase(id, item.processingPurchaseOverlay))
        SendPurchase(item, price, accounts::AccountsClient::NewRequestId());
}

void StoreManager::SendPurchase(const StorePurchaseItem& item, int price, const std::string& requestId) {
    const accounts::PurchaseItemRequest request{.CatalogVersion = PlayFabManager::Instance()->catalogVersion,
        .StoreId = item.storeItem.LinkedStoreId,
        .ItemId = item.storeItem.StoreItem.ItemId,
        .VirtualCurrency = item.currency,
        .Price = price};
    const Ref<SceneObject>& overlay = item.processingPurchaseOverlay;
    auto succeed = [this, item](const accounts::PurchaseItemResult& result) { OnSuccessfulPurchase(item, result); };
    auto fail = [this, item, requestId](const accounts::Error& error) {
        // Only Unavailable leaves the outcome open. Any other code is a refusal, also the one that
        // a repetition at NoPrice gets when the first request was never carried out, and it ends
        // the purchase.
        if (error.Code != accounts::ErrorCode::Unavailable) return OnErrorPurchase(item, error);
        OnNoAnswer(item.storeItem.StoreItem.ItemId, item.processingPurchaseOverlay);
        SendPurchase(item, NoPrice, requestId);
    };
    if (!KnownStore(item.storeItem.LinkedStoreId).CustomData.Roulation.Enabled)
        return PlayFabManager::Client().Call(
            request, ForThisPlayer(overlay, succeed), ForThisPlayer(overlay, fail), requestId);
    auto hear = [succeed, fail](const accounts::PurchaseRoulationStoreItemResult& result) {
        // The script reports a refusal inside an answer that did arrive. It is turned into an
        // Error so that both ways of buying share `fail`. Missing funds keep their own code, since
        // OnErrorPurchase treats them differently, and the rest becomes General, which is never
        // sent again.
        if (!result.Success) {
            using Code = accounts::PurchaseRoulationStoreItemResultCode;
            const bool isPoor = result.ErrorDetail == Code::InsufficientFunds;
            return fail(
                {isPoor ? accounts::ErrorCode::InsufficientFunds : accounts::ErrorCode::General, result.Message});
        }
        // Updated before `succeed`, so that those who hear of the purchase there already find the
        // new store info.
        PlayFabAccount::Instance().ReadOnlyTitleData.UpdateStoreInfo(result.PlayerProfileStoreInfo);
        succeed(result.PurchaseResult);
    };
    PlayFabCloudScriptManager::Instance()->ExecuteCloudScript<accounts::PurchaseRoulationStoreItemResult>(
        "PurchaseRoulationStoreItem", accounts::PurchaseRoulationStoreItemRequest{request},
        ForThisPlayer(overlay, hear), ForThisPlayer(overlay, fail), requestId);
}

void StoreManager::OnSuccessfulPurchase(const StorePurchaseItem& item, const accounts::PurchaseItemResult& result) {
    CountSaleItem(item.storeItem);
    OnPurchased.Call(item, result);
    // The purchase ends only in OnAccountRefreshed. Until then its entry in `purchases` keeps the
    // item from being bought again by a game that doesn't yet know it is owned. The callbacks
    // below don't wait for this, so they can't count on refreshed belongings.
    PlayFabManager::Instance()->UpdateBelongings([self = Ref(this), item](bool) {
        if (self) self->OnAccountRefreshed(item);
    });
    const auto tags = buyerTags.find(item.storeItem.StoreItem.ItemId);
    if (tags != buyerTags.end()) PlayFabManager::Instance()->AddTags(tags->second);
    if (!successfulPurchaseAudio.empty()) VorlanManager::PlayAudio(successfulPurchaseAudio, this);
    if (const CatalogItemLevelConfig* level = item.storeItem.CatalogItem->LevelConfig()) level->PlayUnlockAudio(this);
    if (item.success) item.success(result);
    if (item.onPurchaseComplete) item.onPurchaseComplete(true);
}

// Or as far as it could be: what was paid is his all the same, and shall not be sold to him again.
void StoreManager::OnAccountRefreshed(const StorePurchaseItem& item) {
    EndPurchase(item.storeItem.StoreItem.ItemId, item.processingPurchaseOverlay);
    if (StoreMenu* menu = StoreMenu::Instance()) menu->OnItemBought(item);
    for (CharacterConfig* character : SculpturesIn(*item.storeItem.CatalogItem)) SculpturesBought.Call(*character);
    TellOfRefresh();  // at once, with what is known to be owned now
    // The load is forced because the copy in memory is from before the purchase. When the new one
    // comes, the menu is told a second time.
    LoadStore(item.storeItem.LinkedStoreId, [](const StoreData&) { TellOfRefresh(); }, {}, true);
}

void StoreManager::OnErrorPurchase(const StorePurchaseItem& item, const accounts::Error& error) {
    // This has to come before PurchaseItem is tried again below. With the entry still there the
    // balance wouldn't be checked and BeginPurchase would turn the new try away.
    EndPurchase(item.storeItem.StoreItem.ItemId, item.processingPurchaseOverlay);
    if (error.Code == accounts::ErrorCode::InsufficientFunds) {
        // The game thought that there were more coins. With the true balance it can say how many are missing.
        PlayFabManager::Instance()->UpdateBelongings([self = Ref(this), item](bool isUpdated) {
            // If the game believed in 120 coins but there are 70, a price of 100 now leads to the
            // offer for the missing 30.
            if (isUpdated && self) self->PurchaseItem(item);
            else ShowStoreError("store.error.text");
        });
    } else {
        PlayFabManager::SetMessage("Error while making purchase of item: " + item.storeItem.CatalogItem->ItemId() +
                                       ", message: " + error.Message,
            true);
        TellWhyNotBought(item);
    }
    // This also runs for missing funds, while the new try is still to come. A listener can
    // therefore hear false first and true later for the same item.
    if (item.onPurchaseComplete) item.onPurchaseComplete(false);
}

// The first reason that fits is told. Owning comes first, since an item that is owned may be gone
// from the store as well. If the button said 100 and the store now says 120, it is the price, and
// without any difference the general text remains.
static const char* ReasonNotToSell(const StoreData& store, const StorePurchaseItem& item) {
    const StoreItemWrapper* now = store.Find(item.storeItem.StoreItem.ItemId);
    if (item.storeItem.CatalogItem->AlreadyBought()) return "store.error.owned";
    if (!now || !now->IsVisible()) return "store.error.gone";
    const bool hasNewPrice = PriceOf(*now, item.currency) != PriceOf(item.storeItem, item.currency);
    return hasNewPrice ? "store.error.price" : "store.error.text";
}

// Another device may have bought it, or what was left of a sale. The store as it is now knows the rest, and then stands there.
void StoreManager::TellWhyNotBought(const StorePurchaseItem& item) {
    PlayFabManager::Instance()->UpdatePlayerTitleData();
    // Belongings are refreshed before the store, because ReasonNotToSell asks both whether the
    // item is owned and what the store sells now. If the refresh fails, it goes on with what is
    // known.
    PlayFabManager::Instance()->UpdateBelongings([self = Ref(this), item](bool) {
        const auto tell = [item](const StoreData& store) {
            TellOfRefresh();
            ShowStoreError(ReasonNotToSell(store, item));
        };
        const auto fail = [](const accounts::Error&) { ShowStoreError("store.error.text"); };
        // Forced, since the copy in memory may be the very one that the refused price came from.
        if (self) self->LoadStore(item.storeItem.LinkedStoreId, tell, fail, true);
    });
}

void StoreManager::OfferConversion(const StorePurchaseItem& item) {
    const CurrencyConfiguration* currency = CurrencyConfig(item.currency);
    if (!currency) return ShowStoreError("store.error.text");
    ShowInsufficientFundsPopup(
        item.processingPurchaseOverlay, *currency, PlayFabAccount::Instance().BalanceOf(item.currency),
        PriceOf(item.storeItem, item.currency),
        [self = Ref(this), item](bool isConverted) {
            // The purchase starts from the beginning, so the balance is checked again with the
            // coins that the conversion brought.
            if (isConverted && self) self->PurchaseItem(item);
            else ShowStoreError("store.error.text");
        },
        currency->premium ? PriceOf(item.storeItem, accounts::SilverCoins) : 0);
}

// A ratio of 0 or less counts as 1, which keeps the division below from failing.
static int CoinsPerPremiumCoin() { return std::max(1, PlayFabManager::Instance()->StoreConfig().CoinsPerGemRatio); }

// Rounded up, so that the coins always suffice: at 10 for one, 25 missing coins cost 3 premium
// coins, and CoinsForConversion(3) gives 30.
int StoreManager::CalculateConversionPrice(int coinsMissing) {
    return int(std::ceil(float(coinsMissing) / float(CoinsPerPremiumCoin())));
}

int StoreManager::CoinsForConversion(int premiumCoins) { return premiumCoins * CoinsPerPremiumCoin(); }

void StoreManager::ShowInsufficientFundsPopup(const Ref<SceneObject>& processingPurchaseOverlay,
    const CurrencyConfiguration& currency, int balance, int price, std::function<void(bool)> conversionCallback,
    int priceInSilver) {
    StoreMenu* menu = StoreMenu::Instance();
    // Outside the menu nothing happens, and the callback isn't called either.
    if (!menu) return;
    const int missing = std::max(0, price - balance);
    // Only silver can be had by conversion, and only if the premium coins cover all that is
    // missing. Otherwise the plain popup is shown and conversionCallback is dropped.
    const bool canConvert = currency.code == accounts::SilverCoins &&
                            PlayFabAccount::Instance().VorlanCoins() >= CalculateConversionPrice(missing);
    if (canConvert)
        menu->ShowInsufficientFundsConvertPopup(
            processingPurchaseOverlay, currency, missing, std::move(conversionCallback));
    else menu->ShowInsufficientFundsPopup(currency, missing, priceInSilver);
}

void StoreManager::ConvertCurrencies(int convertAmountPremiumCurrency,
    const Ref<SceneObject>& processingPurchaseOverlay, std::function<void(bool)> callback) {
    // The key is the currency and not the amount, so only one conversion runs at a time. The
    // callback of a second one is never called.
    if (BeginPurchase(accounts::SilverCoins, processingPurchaseOverlay))
        SendConversion(convertAmountPremiumCurrency, processingPurchaseOverlay, std::move(callback),
            accounts::AccountsClient::NewRequestId());
}

void StoreManager::SendConversion(int amount, const Ref<SceneObject>& processingPurchaseOverlay,
    std::function<void(bool)> callback, const std::string& requestId) {
    accounts::ConvertPremiumToFreemiumCoinsRequest request;
    request.AmountToConvert = amount;
    auto hear = [=, this](const accounts::ConvertPremiumToFreemiumCoinsResult& result) {
        PlayFabAccount& account = PlayFabAccount::Instance();
        // Both balances are taken over whether or not the change succeeded, and before the
        // callback, which may go straight to PurchaseItem and its balance check.
        account.UpdateBalance(accounts::VorlanCoins, result.PremiumCurrencyAfterConvert);
        account.UpdateBalance(accounts::SilverCoins, result.FreemiumCurrencyAfterConvert);
        EndPurchase(accounts::SilverCoins, processingPurchaseOverlay);
        // After a repetition at NoPrice, Success tells whether the first request had been carried
        // out. The popup below would make no sense then, as -1 less the balance never shows
        // missing coins. For a real amount of 5 with 3 coins left it names 2, and the callback
        // isn't called.
        if (result.Success || amount == NoPrice) return callback(result.Success);
        const CurrencyConfiguration* premium = CurrencyConfig(accounts::VorlanCoins);
        StoreMenu* menu = StoreMenu::Instance();
        const int missing = std::max(0, amount - account.VorlanCoins());
        if (premium && menu) menu->ShowInsufficientFundsPopup(*premium, missing, 0);
    };
    auto fail = [=, this](const accounts::Error& error) {
        if (error.Code == accounts::ErrorCode::Unavailable) {
            OnNoAnswer(accounts::SilverCoins, processingPurchaseOverlay);
            return SendConversion(NoPrice, processingPurchaseOverlay, callback, requestId);
        }
        EndPurchase(accounts::SilverCoins, processingPurchaseOverlay);
        callback(false);
    };
    PlayFabCloudScriptManager::Instance()->ExecuteCloudScript<accounts::ConvertPremiumToFreemiumCoinsResult>(
        "ConvertPremiumToFreemiumCoins", request, ForThisPlayer(processingPurchaseOverlay, hear),
        ForThisPlayer(processingPurchaseOverlay, fail), requestId);
}

}  // namespace vorlan
