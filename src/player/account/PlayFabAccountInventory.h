#pragma once

#include "player/catalogue/CatalogItemWrapper.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace vorlan {

class CharacterConfig;

// What the player owns: one entry for each item of the catalogue, however many of it there are.
class PlayFabAccountInventory {
public:
    using Entry = std::shared_ptr<CatalogItemInventoryWrapper>;

    bool ContainsItem(std::string_view itemId) const { return items.contains(itemId); }
    bool ContainsItemInstance(std::string_view instanceId) const { return instances.contains(instanceId); }
    Entry GetInventoryItem(std::string_view itemId) const;  // none when he doesn't own it
    const std::vector<Entry>& InventoryAsList() const { return list; }

    std::vector<accounts::ItemInstance> ItemInstances;  // as the service lists them
    // Items that the catalogue doesn't know are left out.
    void SetInventory(std::vector<accounts::ItemInstance> itemInstances);

    // Fighters, whether the player has them as an item or as a character of the service.
    std::vector<std::string> CharactersOnlyAsItemIds() const;
    std::vector<CharacterConfig*> CharactersOnlyAsCharacterConfig() const;

private:
    std::vector<Entry> list;
    std::map<std::string, Entry, std::less<>> items;
    std::set<std::string, std::less<>> instances;  // by the service's ids
};

}  // namespace vorlan
