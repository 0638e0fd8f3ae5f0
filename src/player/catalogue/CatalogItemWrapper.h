#pragma once

#include "engine/pictures/Sprite.h"
#include "player/catalogue/CatalogItemCustomData.h"
#include "player/catalogue/CatalogItemLevelConfig.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

using accounts::RandomResultTableListing;

// A table that a chest draws from, some times.
struct CatalogItemContainerResultTable {
    int TimesInsideContainer = 1;
    RandomResultTableListing ResultTable;

    int Order() const;  // by rarity; tables of none come last
};

// An item of the catalogue with what the designers say about it.
class CatalogItemWrapper {
public:
    explicit CatalogItemWrapper(accounts::CatalogItem item);

    accounts::CatalogItem catalogItem;
    std::optional<CatalogItemCustomData> CustomData;  // none when nothing was said

    const std::string& ItemId() const { return catalogItem.ItemId; }
    // In the player's language, as far as the game knows the item; else as the service says it.
    std::string DisplayName() const;
    std::string NameFor(int amount) const;  // "Sculptures of Thor"
    std::string Description() const;
    std::string Information() const;  // who a fighter is
    bool IsCharacter() const;
    bool ItemPurchable() const;  // the player hasn't got it yet, or can have more of it
    bool AlreadyBought() const;
    bool IsSculptureTooMany() const;  // its fighter has all his stars
    int InventoryAmount() const;
    std::shared_ptr<const class CatalogItemInventoryWrapper> InventoryItem() const;  // none when he doesn't own it
    const CatalogItemLevelConfig* LevelConfig() const;                               // how its rarity looks
    Ref<Sprite> ItemImage() const;
    Ref<Template> GetTemplate() const;  // what it looks like in a scene

    // Of a chest:
    bool IsContainer() const { return catalogItem.Container && !catalogItem.Container->ItemContents.empty(); }
    std::vector<std::shared_ptr<const CatalogItemWrapper>> ItemContents() const;  // what always lies in it
    std::shared_ptr<const CatalogItemWrapper> KeyItem() const;                    // none where it opens without
    std::vector<CatalogItemContainerResultTable> ResultTables() const;            // in the order of their first draw
};

// The player's own of an item: all that he has of it.
class CatalogItemInventoryWrapper : public CatalogItemWrapper {
public:
    using CatalogItemWrapper::CatalogItemWrapper;
    explicit CatalogItemInventoryWrapper(const CatalogItemWrapper& item) : CatalogItemWrapper(item) {}

    accounts::ItemInstance ItemInstance;  // the first of them
    int Amount = 1;
    Ref<Sprite> colorPalettePortrait;

    vorlan::CharacterConfig* CharacterConfig() const;  // of a fighter's item
};

// All items, in the catalogue's order, by id and by type.
struct CatalogData {
    using Item = std::shared_ptr<const CatalogItemWrapper>;

    std::vector<Item> Items;
    std::map<std::string, Item, std::less<>> Catalog;
    std::map<CatalogItemType, std::vector<Item>> CatalogByItemType;  // only those that somebody said something about

    bool IsLoaded() const { return !Items.empty(); }
    Item Find(std::string_view itemId) const;  // none when the catalogue doesn't know it
    static CatalogData CreateCatalog(const std::vector<accounts::CatalogItem>& catalogItems);
};

}  // namespace vorlan
