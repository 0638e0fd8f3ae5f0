/*
 * Fills the tiles, price tags and popups through which store items are seen and bought. A tile
 * takes its item from whoever fills it, or by its own id once its store has loaded, and hands a
 * click to the active store. The popup keeps a copy of its item, builds a button for each currency
 * and passes the chosen currency to the active store as well. Price tags compare themselves with
 * the player's balance on each frame.
 */
#include "menu/store/StoreCatalogItem.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/store/AbstractStoreUIManager.h"
#include "menu/store/CoinStoreCatalogItem.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CatologItemUIBase, Component, (background, linkedItemImage, displayName), ())
VORLAN_COMPONENT(StoreCatalogItemPrice, Component, (icon, price, oldPrice, button, payableColour, tooDearColour), ())
VORLAN_COMPONENT(SalesStoreCatalogItemSub, Component, (icon, amount, header), ())
VORLAN_COMPONENT(StoreCatalogItem, CatologItemUIBase,
    (itemTypeText, description, amountInBundleText, pricePrimary, priceSecondary, alreadyBought, itemId, platformStore,
        applyOnLoadListener),
    (OnItemClick))
VORLAN_COMPONENT(StoreCatalogItemPopup, Component,
    (displayName, description, image, itemRarityBackground, alreadyBoughtWrapper, bundleContent, pricesWrapper,
        priceTemplate, saleWrapper),
    ())

int CountInBundle(const CatalogItemWrapper& item) {
    // Counts the entries of a bundle. An item that is no bundle, or an empty one, counts as 1.
    const auto& bundle = item.catalogItem.Bundle;
    return bundle && !bundle->BundledItems.empty() ? int(bundle->BundledItems.size()) : 1;
}

bool IsWorn(const CatalogItemCustomData& data) {
    constexpr CatalogItemType Worn[] = {CatalogItemType::Head, CatalogItemType::Weapon, CatalogItemType::Back,
        CatalogItemType::Skin, CatalogItemType::ColorPalette};
    return std::ranges::count(Worn, data.ItemType()) > 0;
}

void CatologItemUIBase::Initialise(const CatalogItemWrapper& item) {
    StoreManager::LoadImagesprite(item, linkedItemImage.Get());
    SetText(displayName, ToUpper(item.DisplayName()));
    if (background && item.CustomData) background->look = ToLower(EnumName(item.CustomData->ItemLevel()));
}

void StoreCatalogItemPrice::Initialise(
    const std::string& ofCurrency, const ItemPrice& itemPrice, std::function<void(const std::string&)> buy) {
    currency = ofCurrency;
    amount = itemPrice.Price();
    if (icon) {
        icon->sprite = itemPrice.texture;
        // Without a texture the icon is made transparent, so that no blank picture stands there.
        icon->colour.a = itemPrice.texture ? 1 : 0;
    }
    SetText(price, InThousands(itemPrice.Price()));
    SetText(oldPrice, InThousands(itemPrice.OriginalPrice()));
    SetShown(oldPrice, itemPrice.HasDiscount());
    // With an empty function the tag only shows a price, as on the tiles; the popup passes a real
    // one.
    if (button && buy) clicked = button->onClick.Add([buy, ofCurrency] { buy(ofCurrency); });
    // Sets the colours at once instead of leaving those of an earlier price until the next frame.
    OnFrame();
}

// Green is what can be had now. Any other price leads to where the coins are.
void StoreCatalogItemPrice::OnFrame() {
    // Asked again each frame because the balance can change while the price is on screen.
    const bool isPayable = PlayFabAccount::Instance().BalanceOf(currency) >= amount;
    if (price) price->colour = isPayable ? payableColour : tooDearColour;
    if (Deck* deck = button ? button->Object().GetComponent<Deck>() : nullptr)
        deck->look = isPayable ? "green" : "violet";
}

bool CanBePaid(const StoreItemWrapper& item) {
    // One currency that suffices is enough. An item without prices can't be paid.
    return std::ranges::any_of(item.StoreItem.VirtualCurrencyPrices,
        [](const auto& price) { return PlayFabAccount::Instance().BalanceOf(price.first) >= int64_t(price.second); });
}

void ShowPriceButtons(const StoreItemWrapper& item, SceneObject& wrapper, const StoreCatalogItemPrice& priceTemplate,
    const std::function<void(const std::string&)>& buy) {
    // All children go, so a template kept among them would be destroyed too.
    for (SceneObject* old : wrapper.Children()) Destroy(old);
    bool isFirst = true;
    for (const auto& [currency, amount] : item.StoreItem.VirtualCurrencyPrices) {
        StoreCatalogItemPrice& price = Instantiate(priceTemplate, &wrapper);
        price.Object().SetActive(true);
        price.Initialise(currency, item.GetPrice(currency), buy);
        // The flag is used up by the first price even if that has no button; then none is
        // selected.
        if (std::exchange(isFirst, false) && price.button) price.button->Select();
    }
}

void ShowParts(const std::vector<BundlePart>& parts, const std::vector<Ref<SalesStoreCatalogItemSub>>& lines) {
    // The number of lines is fixed. With 4 lines, 2 parts hide the last two, and a fifth part
    // isn't shown.
    for (size_t i = 0; i < lines.size(); ++i) {
        const SalesStoreCatalogItemSub& line = *lines[i];
        line.Object().SetActive(i < parts.size());
        if (i >= parts.size()) continue;
        if (line.icon) line.icon->sprite = parts[i].Picture;
        SetText(line.amount, InThousands(parts[i].Amount));
        SetText(line.header, parts[i].Name);
    }
}

// Shoulders and wings end at the sides of a portrait, which a tile's own sides have to hide.
static void FillWithPortrait(const Ref<Image>& picture, const CatalogItemWrapper& item) {
    constexpr CatalogItemType Portraits[] = {
        CatalogItemType::Character, CatalogItemType::Skin, CatalogItemType::ColorPalette};
    const bool isPortrait = item.CustomData && std::ranges::count(Portraits, item.CustomData->ItemType()) > 0;
    // At 1.25 a picture 200 wide covers 250, 25 more on each side if it grows from its middle.
    // Others are set back to 1, since a tile can be filled again with another item.
    if (picture) picture->Object().transform.SetLocalScale(glm::vec3(isPortrait ? 1.25f : 1.0f));
}

void StoreCatalogItem::OnCreate() {
    CatologItemUIBase::OnCreate();
    if (!platformStore || !applyOnLoadListener) return;
    // Listens first and then takes what is already loaded, so the tile is filled whichever of the
    // two comes first.
    storeLoaded = platformStore->OnStoreLoaded.Add([this](const StoreData& store) { OnStoreLoaded(store); });
    if (platformStore->StoreData.IsInitialized) OnStoreLoaded(platformStore->StoreData);
}

// What isn't sold any more stays to be seen.
void StoreCatalogItem::OnStoreLoaded(const StoreData& storeData) {
    // Without a storeItem a click does nothing, though the pictures and texts remain.
    if (const StoreItemWrapper* item = storeData.Find(itemId)) Initialise(*item);
    else storeItem.reset();
}

void StoreCatalogItem::Initialise(const StoreItemWrapper& item) {
    // Must be set before ShowPrices, since ShowPrice reads the old price and whether it is bought
    // from storeItem.
    storeItem = item;
    const CatalogItemWrapper& sold = *item.CatalogItem;
    CatologItemUIBase::Initialise(sold);
    FillWithPortrait(linkedItemImage, sold);
    if (const CatalogItemLevelConfig* level = sold.LevelConfig(); itemTypeText && level && sold.CustomData) {
        itemTypeText->text = RarityName(sold.CustomData->ItemLevel());
        itemTypeText->colour = level->textColor;
    }
    SetText(description, sold.Description());
    SetText(amountInBundleText, InThousands(CountInBundle(sold)) + "x");
    SetShown(alreadyBought, item.AlreadyBought());
    ShowPrices(item);
}

void StoreCatalogItem::ShowPrices(const StoreItemWrapper& sold) {
    ShowPrice(sold, pricePrimary, accounts::VorlanCoins);
    ShowPrice(sold, priceSecondary, accounts::SilverCoins);
}

void StoreCatalogItem::ShowPrice(
    const StoreItemWrapper& sold, const Ref<StoreCatalogItemPrice>& place, const std::string& currency) const {
    if (!place) return;
    ItemPrice price = sold.GetPrice(currency);
    // The price asked comes from sold, the one to compare it with from the tile's own item. If
    // that costs 500 and sold costs 400, the tag gets 400 with 500 as the original. If both are
    // the same item, the two prices are equal.
    price.originalPrice = storeItem->GetPrice(currency).price;
    // A price of 0 hides the tag, and so does an item that is bought already.
    place->Object().SetActive(price.Price() > 0 && !storeItem->AlreadyBought());
    place->Initialise(currency, price, {});
}

// What is bought already has no popup; its tile can still be looked at.
void StoreCatalogItem::OnItemClick() {
    if (!storeItem || !StoreManager::ActiveStore) return;
    // Goes by the mark that can be seen, so a tile without such a mark is never taken as bought
    // here.
    const bool isBought = alreadyBought && alreadyBought->IsActiveInHierarchy();
    StoreManager::ActiveStore->UpdateDescriptionPopup(
        *storeItem, isBought || (button && button->programmaticallyClicked));
}

void StoreCatalogItemPopup::UpdatePopup(const StoreItemWrapper& storeItem) {
    // A copy is kept because a button is pressed long after this call, and OnBuyItem then needs
    // the item.
    StoreItem = storeItem;
    const CatalogItemWrapper& item = *storeItem.CatalogItem;
    Object().SetActive(true);
    SetText(displayName, ToUpper(item.DisplayName()));
    SetText(description, item.Description());
    StoreManager::LoadImagesprite(item, image.Get());
    if (itemRarityBackground) itemRarityBackground->look = ToLower(EnumName(item.CustomData->ItemLevel()));
    ShowSale(storeItem);
    const bool isBought = storeItem.AlreadyBought();
    SetShown(alreadyBoughtWrapper, isBought);
    ShowParts(GetBundleContent(item), bundleContent);
    pricesWrapper->SetActive(!isBought);
    ShowPriceButtons(
        storeItem, *pricesWrapper, *priceTemplate, [this](const std::string& chosen) { OnBuyItem(chosen); });
}

void StoreCatalogItemPopup::ShowSale(const StoreItemWrapper& sold) {
    const StoreData& store = StoreManager::KnownStore(sold.LinkedStoreId);
    const StoreItemWrapper* normalItem = FindNormalItem(store, sold.StoreItem.ItemId);
    // A sale needs a normal item under this id and a sale that is found for it. If either is
    // lacking, the wrapper is hidden.
    const auto sale = normalItem ? FindSale(store, *normalItem) : std::nullopt;
    SetShown(saleWrapper, sale.has_value());
    if (sale && saleWrapper) saleWrapper->UpdateValues(*normalItem, *sale);
}

void StoreCatalogItemPopup::OnBuyItem(const std::string& currency) {
    // Buying goes through the store that is active at the time of the press, not the one that was
    // when the popup was filled.
    if (!StoreItem || !StoreManager::ActiveStore) return;
    PlayFabManager::SetMessage("Buying Store item: " + StoreItem->StoreItem.ItemId, false);
    StoreManager::ActiveStore->OnPurchaseClick(*StoreItem, currency);
}

}  // namespace vorlan
