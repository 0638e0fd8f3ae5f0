/*
 * Builds three views of one list of instances: entries in order of first appearance, by item id
 * and by instance id. They share the same entries, and SetInventory rebuilds them together, which
 * RevokeItem uses as well. The functions for fighters join these items with the characters of the
 * account.
 */
#include "player/account/PlayFabAccountInventory.h"

#include "app/VorlanManager.h"
#include "player/account/PlayFabAccount.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

PlayFabAccountInventory::Entry PlayFabAccountInventory::GetInventoryItem(std::string_view itemId) const {
    const auto found = items.find(itemId);
    return found == items.end() ? nullptr : found->second;
}

// The catalogue has to be there first, since an instance without an item in it gets no entry.
// ItemInstances still keeps such instances, and bundles too.
void PlayFabAccountInventory::SetInventory(std::vector<accounts::ItemInstance> itemInstances) {
    ItemInstances = std::move(itemInstances);
    list.clear();
    items.clear();
    instances.clear();
    for (const accounts::ItemInstance& instance : ItemInstances) {
        const CatalogData::Item item = StoreManager::catalogData.Find(instance.ItemId);
        if (!item || !instance.BundleContents.empty()) continue;  // a bundle's items stand for themselves
        Entry& entry = items[instance.ItemId];
        if (entry) {
            // Two hats without RemainingUses make one entry: the first sets Amount to 1, the
            // second raises it to 2, and both instance ids lead to it.
            ++entry->Amount;
        } else {
            entry = std::make_shared<CatalogItemInventoryWrapper>(*item);
            entry->ItemInstance = instance;
            entry->Amount = instance.RemainingUses.value_or(1);
            list.push_back(entry);
        }
        instances[instance.ItemInstanceId] = entry;
    }
}

void PlayFabAccountInventory::RevokeItem(const Entry& entry) {
    std::vector<accounts::ItemInstance> others = ItemInstances;
    // The id is copied because `entry` may refer to an element of `list`, which SetInventory
    // clears. Nothing may use `entry` after that call.
    std::erase_if(others, [id = entry->ItemId()](const auto& instance) { return instance.ItemId == id; });
    SetInventory(std::move(others));
}

std::vector<std::string> PlayFabAccountInventory::CharactersOnlyAsItemIds() const {
    std::vector<std::string> ids;
    for (const Entry& entry : list)
        if (entry->CustomData && entry->CustomData->IsCharacter()) ids.push_back(entry->ItemId());
    // Items come first; a character is added when his type isn't among them yet, so one owned in
    // both ways under the same id is listed once.
    for (const auto& [type, character] : PlayFabAccount::Instance().CharacterInfo().GetCharacters())
        if (!std::ranges::count(ids, type)) ids.push_back(type);
    return ids;
}

std::vector<CharacterConfig*> PlayFabAccountInventory::CharactersOnlyAsCharacterConfig() const {
    std::vector<CharacterConfig*> characters;
    for (const std::string& id : CharactersOnlyAsItemIds())
        if (CharacterConfig* config = VorlanManager::GetCharacterConfigUsingItemId(id)) characters.push_back(config);
    return characters;
}

}  // namespace vorlan
