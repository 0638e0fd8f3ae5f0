#pragma once

#include "menu/store/StoreCatalogItem.h"

namespace vorlan {

// One line of what a chest holds.
class ChestStoreInformationPopupItem : public Component {
public:
    Ref<Image> icon;
    Ref<Label> amountText;
    Ref<Label> rarityText;     // only sculptures have one
    Ref<Label> orTextElement;  // between things of which there is one
    std::string suffix;        // behind the amount

    void Initialise(const Ref<Sprite>& sprite, const std::string& amount);
};

// What is in a chest for certain, what may be, and what it costs or, once it was won, when it opens.
class ChestInformationPopup : public Component {
public:
    Ref<Label> chestName;
    Ref<Image> chestImage;
    Ref<Deck> itemRarityBackground;
    Ref<Image> chestHeaderSprite;
    std::vector<Ref<Label>> textElementToSyncWithColor;
    Ref<Label> stackAmountText;  // how many draws there are
    Ref<SceneObject> guaranteedWrapper;
    Ref<SceneObject> canContainWrapper;
    Ref<SceneObject> nothingNew;  // over it, for whoever has no use for any of its sculptures
    Ref<ChestStoreInformationPopupItem> sculptureItem;
    Ref<ChestStoreInformationPopupItem> currencyItem;
    Ref<SceneObject> pricesWrapper;
    Ref<StoreCatalogItemPrice> storeCatalogItemPrice;
    Ref<Label> whenItOpens;

    void ShowPopup(const StoreItemWrapper& item);
    // Closes once there is nothing to tell any more.
    void ShowWon(const CatalogData::Item& won, std::function<std::string()> tellWhenItOpens);
    void OnBuyItem(const std::string& currency);
    const std::string& ItemId() const { return storeItem->StoreItem.ItemId; }

private:
    void OnFrame() override;
    void Show(const CatalogData::Item& shown);
    void ShowContents();
    void AddTable(const CatalogItemContainerResultTable& table, const Ref<SceneObject>& list);
    void AddSculptures(CatalogItemLevel rarity, int times, const Ref<SceneObject>& list);

    CatalogData::Item chest;
    std::optional<StoreItemWrapper> storeItem;
    std::function<std::string()> TellWhenItOpens;
    int totalRandomResultTables = 0;
};

}  // namespace vorlan
