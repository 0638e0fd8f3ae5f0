/*
 * Fills store tiles from a StoreItemWrapper: a pack, a pack on sale, and an offer with parts,
 * colour, fighter and timer. Initialise calls its base class first. A sale that it finds goes into
 * saleStoreItem, which SoldItem prefers over storeItem, so the popup and the purchase both use the
 * reduced item. Countdowns are routines on server time: each fill stops the one before, and a
 * finished one calls Load on the active store.
 */
#include "menu/store/CoinStoreCatalogItem.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "menu/store/AbstractStoreUIManager.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"

namespace vorlan {

VORLAN_COMPONENT(
    CoinStoreCatalogItemSale, Component, (timerText, leftText, discountText, originalPriceText, leftMls), ())
VORLAN_COMPONENT(CoinStoreCatalogItem, StoreCatalogItem, (amount, saleWrapper, itemIdToCheck), ())
VORLAN_COMPONENT(SalesStoreCatalogItem, CoinStoreCatalogItem,
    (offerTimerWrapper, timerLeft, characterPreview, coloredGraphics, items, processingPurchaseOverlay), (OnBuyClick))

static std::chrono::milliseconds TimeUntil(UtcTime end) { return end - PlayFabManager::Instance()->ServerTime(); }

// The text is wrapped as a JSON string value so that the ordinary JSON reader for vectors can
// parse it. Empty or malformed text gives nullopt, the latter with a line in the log, and the
// caller then leaves the graphics in the colours they have.
static std::optional<glm::vec4> ReadColour(const std::string& text) {
    if (text.empty()) return std::nullopt;
    try {
        glm::vec4 colour;
        ReadJson(JsonPlace(JsonDocument{"the colour of an offer", {}, boost::json::value(text)}), colour);
        return colour;
    } catch (const JsonError& error) {
        LogError("{0}", error.what());
        return std::nullopt;
    }
}

// The store without what is over now.
static void ShowStoreAnew() {
    // A countdown can also run out with no store active, and then there is nothing to load.
    if (StoreManager::ActiveStore) StoreManager::ActiveStore->Load();
}

void CoinStoreCatalogItemSale::UpdateValues(const StoreItemWrapper& originalItem, const RunningSale& sale) {
    for (const auto& [currency, price] : sale.SaleItem.StoreItem.VirtualCurrencyPrices) {
        const ItemPrice reduced{.price = std::to_string(price), .originalPrice = originalItem.GetPrice(currency).price};
        SetText(originalPriceText, InThousands(reduced.OriginalPrice()));
        SetText(discountText, "-" + std::to_string(reduced.DiscountPercentage()) + "%");
    }
    SetText(leftText, LocalizationManager::FormatLocalizedValue(leftMls, {sale.AmountLeft}));
    // A refill may bring another end, and two routines would write to the same label. An inactive
    // tile gets its texts but no countdown.
    StopRoutine(counting);
    if (Object().IsActiveInHierarchy()) counting = StartRoutine(CRCountDown(sale.End));
}

// With 2.5 seconds left it writes at about 2.5, 1.5 and 0.5, then leaves the loop and reloads. An
// end already past goes straight to the reload.
Routine CoinStoreCatalogItemSale::CRCountDown(UtcTime end) {
    while (TimeUntil(end).count() > 0) {
        SetText(timerText, ToUserString(TimeUntil(end)));
        co_await RealSeconds(1);
    }
    ShowStoreAnew();
}

void CoinStoreCatalogItem::Initialise(const StoreItemWrapper& item) {
    StoreCatalogItem::Initialise(item);
    const auto sale =
        item.AlreadyBought() ? std::nullopt : FindSale(StoreManager::KnownStore(item.LinkedStoreId), item);
    // Assigned on each fill, also with nullopt, so that a tile filled again without a sale goes
    // back to selling storeItem.
    saleStoreItem = sale ? std::optional(sale->SaleItem) : std::nullopt;
    const CatalogItemCustomData& data = *item.CatalogItem->CustomData;
    // An Amount of 500 with a Bonus of 50 reads as "+" and 550. With an Amount of 0 the label is
    // blank, whatever the bonus.
    SetText(amount, data.Amount > 0 ? "+" + InThousands(data.Amount + data.Bonus) : "");
    if (!CanBuy()) return ShowAsBought();
    SetShown(saleWrapper, sale.has_value());
    if (!sale) return;
    ShowPrices(sale->SaleItem);
    if (saleWrapper) saleWrapper->UpdateValues(item, *sale);
}

void CoinStoreCatalogItem::OnStoreLoaded(const StoreData& storeData) {
    StoreCatalogItem::OnStoreLoaded(storeData);
    if (!storeItem) LogError("Unable to find StoreItem with ItemId: {0}", itemId);
}

// Asks about itemIdToCheck and not about the tile's own item. An id that the catalogue doesn't
// know leaves the pack for sale.
bool CoinStoreCatalogItem::CanBuy() const {
    const CatalogData::Item other = StoreManager::catalogData.Find(itemIdToCheck);
    return !other || other->ItemPurchable();
}

// Changes only what is visible. storeItem stays, so a click on a bought tile still brings up its
// description.
void CoinStoreCatalogItem::ShowAsBought() const {
    SetShown(alreadyBought, true);
    for (const auto& price : {pricePrimary, priceSecondary}) SetShown(price, false);
    SetShown(saleWrapper, false);
}

void CoinStoreCatalogItem::OnItemClick() {
    if (!storeItem || !StoreManager::ActiveStore) return;
    // A bought tile passes the same flag as a click made by code. The visible mark counts too,
    // since CanBuy knows nothing of the tile's own item.
    const bool isBought = !CanBuy() || (alreadyBought && alreadyBought->IsActiveInHierarchy());
    StoreManager::ActiveStore->UpdateDescriptionPopup(
        SoldItem(), isBought || (button && button->programmaticallyClicked));
}

void SalesStoreCatalogItem::OnEnable() {
    // Initialise starts no countdown on an inactive tile, so it is filled again here when it
    // becomes active, from whichever store has the item.
    const StoreItemWrapper* item = itemId.empty() ? nullptr : StoreManager::Instance()->FindInStores(itemId);
    if (item) Initialise(*item);
}

void SalesStoreCatalogItem::OnStoreLoaded(const StoreData& storeData) {
    const StoreItemWrapper* item = storeData.Find(itemId);
    // An item that is there but not visible makes both flags false and hides the tile. Bought
    // means gone from the store with storeItem still set from before.
    const bool isSold = item && item->IsVisible(), isBought = !item && storeItem;
    // Comes before Initialise, which needs an active tile to start the countdown.
    Object().SetActive(isSold || isBought);
    if (isSold) return Initialise(*item);
    ShowAsBought();
    SetShown(offerTimerWrapper, false);
}

void SalesStoreCatalogItem::Initialise(const StoreItemWrapper& item) {
    CoinStoreCatalogItem::Initialise(item);
    const std::vector<BundlePart> parts = GetBundleContent(*item.CatalogItem);
    ShowParts(parts, items);
    if (parts.size() > 1) SetText(amountInBundleText, "");
    if (const auto colour = ReadColour(item.CatalogItem->CustomData->SpecialOfferInformation.HexColor))
        for (const Ref<Graphic>& graphic : coloredGraphics) graphic->colour = *colour;

    ShowFighter(*item.CatalogItem->CustomData);

    const auto end = item.OfferEnd();
    SetShown(offerTimerWrapper, end && !item.AlreadyBought());
    StopRoutine(counting);
    // A bought offer counts down too, behind its hidden timer, and so leaves when its time is
    // over.
    if (end && Object().IsActiveInHierarchy()) counting = StartRoutine(CRUpdateTime(*end));
}

void SalesStoreCatalogItem::ShowFighter(const CatalogItemCustomData& data) const {
    if (!characterPreview) return;
    CharacterPreviewUpdate offered{.characters = data.GetCharactersParsed(false),
        .showLockedPalettes = true,
        .colorPalette = data.ColorPaletteIndex,
        .skinIndex = data.GetSkinIndex()};
    if (offered.characters.empty()) characterPreview->ResetPreview();
    else characterPreview->UpdateCharacter(std::move(offered), 0);
}

Routine SalesStoreCatalogItem::CRUpdateTime(UtcTime end) {
    while (TimeUntil(end).count() >= 0) {  // its last moment belongs to an offer
        SetText(timerLeft, ToUserString(TimeUntil(end), true));
        co_await RealSeconds(1);
    }
    ShowStoreAnew();
    Object().SetActive(false);
}

void SalesStoreCatalogItem::OnBuyClick() {
    if (!storeItem) return;
    const StoreItemWrapper& sold = SoldItem();
    // The purchase takes the first currency in the map, which must therefore have one.
    if (sold.StoreItem.VirtualCurrencyPrices.empty()) return;
    StoreManager::Instance()->PurchaseItem({.storeItem = sold,
        .currency = sold.StoreItem.VirtualCurrencyPrices.begin()->first,
        .processingPurchaseOverlay = processingPurchaseOverlay,
        .onPurchaseComplete = [self = Ref(this)](bool isBought) {
            // The answer may come after the tile is gone, hence the test of self. A failed
            // purchase leaves the offer in place.
            if (isBought && self) self->Object().SetActive(false);
        }});
}

}  // namespace vorlan
