#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "player/catalogue/StoreData.h"
#include "ui/Deck.h"
#include "ui/VorlanButton.h"

#include <functional>
#include <optional>
#include <vector>

namespace vorlan {

class AbstractStoreUIManager;
class CoinStoreCatalogItemSale;

// A tile that shows an item of the catalogue.
class CatologItemUIBase : public Component {
public:
    Ref<Deck> background;  // in the colour of its rarity
    Ref<Image> linkedItemImage;
    Ref<Label> displayName;
    Ref<VorlanButton> button;

    void Initialise(const CatalogItemWrapper& item);

protected:
    void OnCreate() override { button = Object().GetComponent<VorlanButton>(); }
};

// What a store asks for an item in one currency. It shows whether the player has so much.
class StoreCatalogItemPrice : public Component {
public:
    Ref<Image> icon;
    Ref<Label> price;
    Ref<Label> oldPrice;  // while it is on sale
    Ref<VorlanButton> button;
    glm::vec4 payableColour{1}, tooDearColour{1};  // of the number

    void Initialise(
        const std::string& currency, const ItemPrice& itemPrice, std::function<void(const std::string&)> buy);
    const std::string& Currency() const { return currency; }

private:
    void OnFrame() override;

    Subscription clicked;
    std::string currency;
    int64_t amount = 0;
};

bool CanBePaid(const StoreItemWrapper& item);  // in one of its currencies

// Has a button for each currency that an item is sold for, in place of those from before. The first one is selected.
void ShowPriceButtons(const StoreItemWrapper& item, SceneObject& wrapper, const StoreCatalogItemPrice& priceTemplate,
    const std::function<void(const std::string&)>& buy);

bool IsWorn(const CatalogItemCustomData& data);  // by a fighter
int CountInBundle(const CatalogItemWrapper& item);

// A line of what is in a pack.
class SalesStoreCatalogItemSub : public Component {
public:
    Ref<Image> icon;
    Ref<Label> amount;
    Ref<Label> header;
};

void ShowParts(const std::vector<BundlePart>& parts, const std::vector<Ref<SalesStoreCatalogItemSub>>& lines);

// An item that a store sells.
class StoreCatalogItem : public CatologItemUIBase {
public:
    Ref<Label> itemTypeText;  // its rarity
    Ref<Label> description;
    Ref<Label> amountInBundleText;
    Ref<StoreCatalogItemPrice> pricePrimary;    // in Vorlan coins
    Ref<StoreCatalogItemPrice> priceSecondary;  // in silver
    Ref<SceneObject> alreadyBought;
    // Of a tile that has its own place and isn't filled by others: what it shows, and whose, as soon as that store is there.
    std::string itemId;
    Ref<AbstractStoreUIManager> platformStore;
    bool applyOnLoadListener = true;

    std::optional<StoreItemWrapper> storeItem;

    virtual void Initialise(const StoreItemWrapper& item);
    virtual void OnStoreLoaded(const StoreData& storeData);
    virtual void OnItemClick();

protected:
    void OnCreate() override;
    void ShowPrices(const StoreItemWrapper& sold);

private:
    void ShowPrice(
        const StoreItemWrapper& sold, const Ref<StoreCatalogItemPrice>& place, const std::string& currency) const;

    Subscription storeLoaded;
};

// Tells more about an item, and sells it.
class StoreCatalogItemPopup : public Component {
public:
    Ref<Label> displayName;
    Ref<Label> description;
    Ref<Image> image;
    Ref<Deck> itemRarityBackground;
    Ref<SceneObject> alreadyBoughtWrapper;
    std::vector<Ref<SalesStoreCatalogItemSub>> bundleContent;
    Ref<SceneObject> pricesWrapper;
    Ref<StoreCatalogItemPrice> priceTemplate;
    Ref<CoinStoreCatalogItemSale> saleWrapper;

    std::optional<StoreItemWrapper> StoreItem;

    virtual void UpdatePopup(const StoreItemWrapper& storeItem);
    void OnBuyItem(const std::string& currency);

private:
    void ShowSale(const StoreItemWrapper& sold);
};

}  // namespace vorlan
