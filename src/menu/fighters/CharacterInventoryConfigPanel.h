#pragma once

#include "menu/store/StoreCatalogItem.h"
#include "player/catalogue/StoreData.h"
#include "player/inventory/InventoryActiveGear.h"

#include <memory>
#include <optional>
#include <vector>

namespace vorlan {

class CharacterInventory;

// Something that a fighter can wear: it is the player's, or a store sells it, or it stands for nothing at all.
class InventoryCatalogItem : public CatologItemUIBase {
public:
    Ref<SceneObject> resetWrapper;   // on the tile that takes off what is worn
    Ref<SceneObject> lockedWrapper;  // with the price
    Ref<SceneObject> buyWrapper;     // while it is tried on
    Ref<Image> currencyIcon;
    Ref<Label> priceText;
    Ref<SceneObject> wornMark;

    void InitialiseAsReset(CatalogItemType type);
    void InitialiseAsUnlocked(const std::shared_ptr<const CatalogItemInventoryWrapper>& item);
    void InitialiseAsLocked(const StoreItemWrapper& item);
    void ShowWhetherWorn(const InventoryActiveCharacterGear& gear, const InventoryActiveCharacterGear& shown);

    // What is the player's is worn. The rest is only tried on by the first press, and the next one buys it. With a
    // controller the choice alone tries it on.
    void OnItemClick();
    void OnHover(bool hasFocus);

private:
    CatalogItemType type{};
    std::shared_ptr<const CatalogItemWrapper> catalogItem;  // none to take something off
    std::optional<StoreItemWrapper> storeItem;              // while it isn't the player's
};

// What is worn at one place of a fighter.
struct GearSection {
    CatalogItemType type{};
    Ref<SceneObject> section;  // hidden while there is nothing for it
    Ref<SceneObject> wrapper;  // of its tiles
    Ref<InventoryCatalogItem> gearItem;
    bool canBeEmpty = true;
};
VORLAN_DESCRIBE(GearSection, (), (type, section, wrapper, gearItem, canBeEmpty))

// All that the fighter of the page can wear.
class CharacterInventoryConfigPanel : public Component {
public:
    std::vector<GearSection> types;
    Ref<Label> lookName;  // "Thor in green", also while he only tries it on

private:
    void OnEnable() override;
    void OnDisable() override { news.clear(); }
    void Initialise();
    void Fill(const GearSection& section);
    void ShowWhatIsWorn();
    InventoryCatalogItem& AddTile(const GearSection& section, const std::string& name);

    std::vector<Ref<InventoryCatalogItem>> inventoryGearItems;
    std::vector<Ref<InventoryCatalogItem>> tilesBefore;  // while the panel is filled anew
    std::vector<Subscription> news;
};

}  // namespace vorlan
