/*
 * Fills the tiles of a store and the popup for one item. A tile stores its item, draws it and
 * passes a click to StoreManager::ActiveStore, which decides whether the popup opens. The popup
 * lists the contents and makes a price button for each currency; a press there goes through
 * OnBuyItem to the active store as a purchase. StoreCatalogItemPrice serves both: on a tile it
 * only shows a price, as no buy function is given.
 */
#include "store/screens/StoreCatalogItem.h"

#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "store/StoreManager.h"
#include "store/screens/AbstractStoreUIManager.h"

namespace vorlan {

VORLAN_COMPONENT(CatologItemUIBase, Component, (background, linkedItemImage, displayName), ())
VORLAN_COMPONENT(StoreCatalogItemPrice, Component, (icon, price, button), ())
VORLAN_COMPONENT(StoreCatalogItem, CatologItemUIBase,
    (itemTypeText, amountInBundleText, pricePrimary, priceSecondary, alreadyBought), (OnItemClick))
VORLAN_COMPONENT(StoreCatalogItemPopup, Component,
    (displayName, description, image, alreadyBoughtWrapper, bundleContent, pricesWrapper, priceTemplate), ())

static void Write(const Ref<Label>& label, const std::string& text) {
    if (label) label->text = text;
}

// A single item or a bundle without items counts as 1, so its tile says 1x; a bundle of three
// items says 3x. Currencies in a bundle aren't counted.
static size_t CountInBundle(const CatalogItemWrapper& item) {
    const auto& bundle = item.catalogItem.Bundle;
    return bundle && !bundle->BundledItems.empty() ? bundle->BundledItems.size() : 1;
}

void CatologItemUIBase::Initialise(const CatalogItemWrapper& item) {
    StoreManager::LoadImagesprite(item, linkedItemImage.Get(), *this);
    Write(displayName, item.catalogItem.DisplayName);
    if (background && item.CustomData) background->look = ToLower(EnumName(item.CustomData->ItemLevel()));
}

void StoreCatalogItemPrice::Initialise(
    const std::string& currency, const ItemPrice& itemPrice, std::function<void(const std::string&)> buy) {
    if (icon) {
        icon->sprite = itemPrice.texture;
        // Without a texture the icon is made transparent, so that no blank image shows.
        icon->colour.a = itemPrice.texture ? 1 : 0;
    }
    Write(price, itemPrice.price);
    // The handler copies buy and currency, since both parameters are gone when the press comes.
    if (button && buy) clicked = button->onClick.Add([buy, currency] { buy(currency); });
}

void StoreCatalogItem::Initialise(const StoreItemWrapper& item) {
    // Set first, because ShowPrice below reads it.
    storeItem = item;
    const CatalogItemWrapper& sold = *item.CatalogItem;
    const auto sculpture = sold.CustomData ? sold.CustomData->SculptureItem() : nullptr;
    // Name, picture and level come from the sculpture if there is one; the count, the bought mark
    // and the prices stay with the item that is sold.
    const CatalogItemWrapper& shown = sculpture ? *sculpture : sold;
    CatologItemUIBase::Initialise(shown);
    if (const CatalogItemLevelConfig* level = shown.LevelConfig(); itemTypeText && level && shown.CustomData) {
        itemTypeText->text = EnumName(shown.CustomData->ItemLevel());
        itemTypeText->colour = level->textColor;
    }
    Write(amountInBundleText, std::to_string(CountInBundle(sold)) + "x");
    if (alreadyBought) alreadyBought->SetActive(sold.AlreadyBought());
    ShowPrice(pricePrimary, accounts::VorlanCoins);
    ShowPrice(priceSecondary, accounts::SilverCoins);
}

void StoreCatalogItem::ShowPrice(const Ref<StoreCatalogItemPrice>& place, const std::string& currency) const {
    if (!place) return;
    const ItemPrice price = storeItem->GetPrice(currency);
    // A price of 0 is hidden, and both prices are once the item is bought.
    place->Object().SetActive(price.Price() > 0 && !storeItem->CatalogItem->AlreadyBought());
    place->Initialise(currency, price, {});
}

// What is bought already has no popup; its tile can still be looked at.
void StoreCatalogItem::OnItemClick() {
    if (!storeItem || !StoreManager::ActiveStore) return;
    const bool isBought = alreadyBought && alreadyBought->IsActiveInHierarchy();
    // A bought item goes in as if clicked by code: the store can remember it without opening the
    // popup.
    StoreManager::ActiveStore->UpdateDescriptionPopup(
        *storeItem, isBought || (button && button->programmaticallyClicked));
}

void StoreCatalogItemPopup::UpdatePopup(const StoreItemWrapper& storeItem) {
    // ShowPrices and a later OnBuyItem work from this copy.
    StoreItem = storeItem;
    const CatalogItemWrapper& item = *storeItem.CatalogItem;
    Object().SetActive(true);
    Write(displayName, item.catalogItem.DisplayName);
    Write(description, item.catalogItem.Description);
    StoreManager::LoadImagesprite(item, image.Get(), *this);
    if (alreadyBoughtWrapper) alreadyBoughtWrapper->SetActive(item.AlreadyBought());
    if (bundleContent) {
        bundleContent->text.clear();
        if (item.catalogItem.Bundle) {
            for (const auto& [code, amount] : item.catalogItem.Bundle->BundledVirtualCurrencies) {
                // A currency without a configuration is listed by its code: 500 of XY gives "* 500
                // XY".
                const CurrencyConfiguration* currency = StoreManager::CurrencyConfig(code);
                bundleContent->text +=
                    "* " + std::to_string(amount) + " " + (currency ? currency->Plural() : code) + "\n";
            }
            // Ids that the catalogue doesn't know are left out of the list.
            for (const std::string& id : item.catalogItem.Bundle->BundledItems)
                if (const CatalogData::Item content = StoreManager::catalogData.Find(id))
                    bundleContent->text += "* " + content->catalogItem.DisplayName + "\n";
        }
    }
    ShowPrices();
}

void StoreCatalogItemPopup::ShowPrices() {
    // Cleared before the check below, so that an item that can't be purchased doesn't keep the
    // buttons of the one before.
    for (SceneObject* old : pricesWrapper->Children()) Destroy(old);
    if (!StoreItem->CatalogItem->Purchasable()) return;
    bool isFirst = true;
    for (const auto& [currency, amount] : StoreItem->StoreItem.VirtualCurrencyPrices) {
        StoreCatalogItemPrice& price = Instantiate(*priceTemplate, pricesWrapper.Get());
        price.Object().SetActive(true);
        price.Initialise(
            currency, StoreItem->GetPrice(currency), [this](const std::string& chosen) { OnBuyItem(chosen); });
        // exchange yields true for the first price only, so at most one button is selected however
        // many there are.
        if (std::exchange(isFirst, false) && price.button) price.button->Select();
    }
}

void StoreCatalogItemPopup::OnBuyItem(const std::string& currency) {
    // Only the id and the currency go on; the store looks the item up again in its own Data.
    if (StoreItem && StoreManager::ActiveStore)
        StoreManager::ActiveStore->OnPurchaseClick(StoreItem->StoreItem.ItemId, currency);
}

}  // namespace vorlan
