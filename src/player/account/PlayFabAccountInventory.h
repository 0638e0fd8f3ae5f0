#pragma once

#include "player/catalogue/CatalogItemWrapper.h"

#include <map>
#include <memory>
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
    // By the service's ids: several of them may lead to one entry.
    const std::map<std::string, Entry, std::less<>>& GetInventoryAsInstances() const { return instances; }

    std::vector<accounts::ItemInstance> ItemInstances;  // as the service lists them
    // Items that the catalogue doesn't know are left out.
    void SetInventory(std::vector<accounts::ItemInstance> itemInstances);
    // However many there are of it. That is the game's copy alone: the service isn't asked, and may list it again.
    void RevokeItem(const Entry& entry);

    // Fighters, whether the player has them as an item or as a character of the service.
    std::vector<std::string> CharactersOnlyAsItemIds() const;
    std::vector<CharacterConfig*> CharactersOnlyAsCharacterConfig() const;

private:
    std::vector<Entry> list;
    std::map<std::string, Entry, std::less<>> items;
    std::map<std::string, Entry, std::less<>> instances;
};

}  // namespace vorlan
