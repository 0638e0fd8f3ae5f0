/*
 * Tells whether the player has what a menu entry stands for, and finds the item behind it.
 * Unlocked asks for direct ownership first and tries the wider rules, which hold only for
 * fighters, afterwards.
 */
#include "player/catalogue/UnlockableStoreItem.h"

#include "player/account/PlayFabManager.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreManager.h"

namespace vorlan {

std::shared_ptr<const CatalogItemWrapper> UnlockableStoreItem::Item() const {
    if (auto item = StoreManager::catalogData.Find(itemId)) return item;
    return PlayFabAccount::Instance().Inventory().GetInventoryItem(itemId);
}

bool UnlockableStoreItem::Unlocked() const {
    if (!enabled) return false;
    if (itemId.empty()) return true;
    const PlayFabAccount& account = PlayFabAccount::Instance();
    if (account.Inventory().ContainsItem(itemId) || account.CharacterInfo().ContainsCharacter(itemId)) return true;

    const auto item = Item();
    if (!item || !item->CustomData || !item->CustomData->IsCharacter()) return false;
    const PlayFabManager* backend = PlayFabManager::Instance();
    // One item opens all fighters at once.
    if (backend && account.Inventory().ContainsItem(backend->allCharactersItemId)) return true;
    const InventoryManager* selection = InventoryManager::Instance();
    // The default fighter is open without being owned, but only while the account lists no
    // characters that it has only as items.
    return selection && item->CustomData->CanEquip(selection->defaultCharacter) &&
           account.Inventory().CharactersOnlyAsItemIds().empty();
}

}  // namespace vorlan
