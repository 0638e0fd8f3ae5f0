#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/SceneObject.h"
#include "store/StoreManager.h"
#include "store/screens/FundsPopups.h"
#include "store/screens/StoreMenuManager.h"

#include <cmath>
#include <cstdlib>

namespace vorlan {
namespace {

void Show(const Ref<SceneObject>& object, bool isShown) {
    if (object) object->SetActive(isShown);
}

int PriceOf(const StoreItemWrapper& item, const std::string& currency) {
    const auto price = item.StoreItem.VirtualCurrencyPrices.find(currency);
    return price == item.StoreItem.VirtualCurrencyPrices.end() ? 0 : int(price->second);
}

}  // namespace

void StoreManager::PurchaseItem(const StorePurchaseItem& item) {
    const int price = PriceOf(item.storeItem, item.currency);
    if (PlayFabAccount::Instance().BalanceOf(item.currency) < price) {
        OfferConversion(item);
        Show(item.processingPurchaseOverlay, false);
        return;
    }
    Show(item.processingPurchaseOverlay, true);
    const accounts::PurchaseItemRequest request{.CatalogVersion = PlayFabManager::Instance()->catalogVersion,
        .StoreId = item.storeItem.LinkedStoreId,
        .ItemId = item.storeItem.CatalogItem->ItemId(),
        .VirtualCurrency = item.currency,
        .Price = price};
    auto fail = [self = Ref(this), item](const accounts::Error& error) {
        if (self) self->OnErrorPurchase(item, error);
    };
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
            if (!result.Success) {
                using Code = accounts::PurchaseRoulationStoreItemResultCode;
                const bool isPoor = result.ErrorDetail == Code::InsufficientFunds;
                return fail(
                    {isPoor ? accounts::ErrorCode::InsufficientFunds : accounts::ErrorCode::General, result.Message});
            }
            PlayFabAccount::Instance().ReadOnlyTitleData.UpdateStoreInfo(result.PlayerProfileStoreInfo);
            if (self) self->OnSuccessfulPurchase(item, result.PurchaseResult);
        },
        fail);
}

void StoreManager::OnSuccessfulPurchase(const StorePurchaseItem& item, const accounts::PurchaseItemResult& result) {
    PlayFabManager::Instance()->UpdateAccount(
        [item](bool isUpdated) {
            Show(item.processingPurchaseOverlay, false);
            if (ActiveStore) ActiveStore->AfterPurchase(item, isUpdated);
            const auto& bought = item.storeItem.CatalogItem->CustomData;
            CharacterConfig* character = bought && bought->IsSculpture() ? bought->CharacterConfig() : nullptr;
            if (character && Instance()) Instance()->SculpturesBought.Call(*character);
        },
        false, true);
    PlayFabManager::Instance()->AddTags(item.tags);
    if (!successfulPurchaseAudio.empty()) VorlanManager::PlayAudio(successfulPurchaseAudio, this);
    if (const CatalogItemLevelConfig* level = item.storeItem.CatalogItem->LevelConfig()) level->PlayUnlockAudio(this);
    if (item.success) item.success(result);
    if (item.onPurchaseComplete) item.onPurchaseComplete(true);
}

// The price on the button may be an old one: then nothing was bought, and the store is shown as it is now.
void StoreManager::OnErrorPurchase(const StorePurchaseItem& item, const accounts::Error& error) {
    Show(item.processingPurchaseOverlay, false);
    if (error.Code == accounts::ErrorCode::InsufficientFunds) {
        PlayFabManager::Instance()->UpdateAccount({}, false, true);
        OfferConversion(item);
    } else {
        PlayFabManager::SetMessage("Error while making purchase of item: " + item.storeItem.CatalogItem->ItemId() +
                                       ", message: " + error.Message,
            true);
        ShowStoreError();
        if (ActiveStore) ActiveStore->Reload();
    }
    if (item.onPurchaseComplete) item.onPurchaseComplete(false);
}

void StoreManager::OfferConversion(const StorePurchaseItem& item) {
    const CurrencyConfiguration* currency = CurrencyConfig(item.currency);
    if (!currency) return ShowStoreError();
    ShowInsufficientFundsPopup(item.processingPurchaseOverlay, *currency,
        PlayFabAccount::Instance().BalanceOf(item.currency), PriceOf(item.storeItem, item.currency),
        [self = Ref(this), item](bool isConverted) {
            if (isConverted && self) self->PurchaseItem(item);
            else ShowStoreError();
        });
}

int StoreManager::CalculateConversionPrice(int coinsMissing) {
    const int ratio = std::max(1, PlayFabManager::Instance()->StoreConfig().CoinsPerGemRatio);
    return int(std::ceil(float(coinsMissing) / float(ratio)));
}

void StoreManager::ShowInsufficientFundsPopup(const Ref<SceneObject>& processingPurchaseOverlay,
    const CurrencyConfiguration& currency, int balance, int price, std::function<void(bool)> conversionCallback) {
    auto* convertPopup = FindInMenu<InsufficientFundsConvertPopup>();
    auto* fundsPopup = FindInMenu<InsufficientFundsPopup>();
    if (!convertPopup || !fundsPopup) return;
    if (ActiveStore) ActiveStore->HideItemPopup();
    const int missing = std::abs(balance - price);
    const bool isSilver = currency.code == accounts::SilverCoins;
    const int gemsRequired = isSilver ? CalculateConversionPrice(missing) : missing;
    if (isSilver && PlayFabAccount::Instance().VorlanCoins() >= gemsRequired)
        convertPopup->Show(processingPurchaseOverlay, currency, missing, std::move(conversionCallback));
    else fundsPopup->Show(gemsRequired);
}

void StoreManager::ConvertCurrencies(int convertAmountPremiumCurrency,
    const Ref<SceneObject>& processingPurchaseOverlay, std::function<void(bool)> callback) {
    Show(processingPurchaseOverlay, true);
    const auto refuse = [=] {
        Show(processingPurchaseOverlay, false);
        if (auto* popup = FindInMenu<InsufficientFundsPopup>()) popup->Show(convertAmountPremiumCurrency);
    };
    accounts::ConvertPremiumToFreemiumCoinsRequest request;
    request.AmountToConvert = convertAmountPremiumCurrency;
    PlayFabCloudScriptManager::Instance()->ConvertPremiumToFreemiumCoins(
        request,
        [=](const accounts::ConvertPremiumToFreemiumCoinsResult& result) {
            PlayFabAccount& account = PlayFabAccount::Instance();
            account.UpdateBalance(accounts::VorlanCoins, result.PremiumCurrencyAfterConvert);
            account.UpdateBalance(accounts::SilverCoins, result.FreemiumCurrencyAfterConvert);
            if (!result.Success) return refuse();
            Show(processingPurchaseOverlay, false);
            callback(true);
        },
        [=](const accounts::Error&) { refuse(); });
}

}  // namespace vorlan
