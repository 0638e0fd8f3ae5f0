#pragma once

#include "match/view/CharacterPreviewController.h"
#include "menu/store/StoreCatalogItem.h"
#include "player/catalogue/StoreSales.h"

#include <vector>

namespace vorlan {

// What a tile says of a sale: how much cheaper it is, how long, and how many are left.
class CoinStoreCatalogItemSale : public Component {
public:
    Ref<Label> timerText;
    Ref<Label> leftText;
    Ref<Label> discountText;
    Ref<Label> originalPriceText;
    std::string leftMls = "store.sale.left";

    void UpdateValues(const StoreItemWrapper& originalItem, const RunningSale& sale);

private:
    Routine CRCountDown(UtcTime end);

    RoutineHandle counting;
};

// A pack of coins, or an offer: it may be on sale, and comes with something.
class CoinStoreCatalogItem : public StoreCatalogItem {
public:
    Ref<Label> amount;  // of the coins in it
    Ref<CoinStoreCatalogItemSale> saleWrapper;
    std::string itemIdToCheck;  // whoever has this item has no use for the pack any more

    std::optional<StoreItemWrapper> saleStoreItem;  // sold in its place as long as it is on sale

    void Initialise(const StoreItemWrapper& item) override;
    void OnStoreLoaded(const StoreData& storeData) override;
    void OnItemClick() override;
    const StoreItemWrapper& SoldItem() const { return saleStoreItem ? *saleStoreItem : *storeItem; }

protected:
    void ShowAsBought() const;

private:
    bool CanBuy() const;
};

// A special offer: what is in it and how long it lasts. It stands in the store, or opens by itself on Home.
class SalesStoreCatalogItem : public CoinStoreCatalogItem {
public:
    Ref<SceneObject> offerTimerWrapper;
    Ref<Label> timerLeft;
    Ref<CharacterPreviewController> characterPreview;  // whoever is in it, in the look that comes with him
    std::vector<Ref<Graphic>> coloredGraphics;         // in the colour of the offer
    std::vector<Ref<SalesStoreCatalogItemSub>> items;
    Ref<SceneObject> processingPurchaseOverlay;

    void Initialise(const StoreItemWrapper& item) override;
    // Hidden when the store doesn't sell it. One that the player has seen and bought stays, and says so.
    void OnStoreLoaded(const StoreData& storeData) override;
    void OnBuyClick();  // at once, without another question

private:
    void OnEnable() override;
    void ShowFighter(const CatalogItemCustomData& data) const;
    Routine CRUpdateTime(UtcTime end);

    RoutineHandle counting;
};

}  // namespace vorlan
