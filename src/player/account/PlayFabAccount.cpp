/*
 * Answers questions about the logged-in player and keeps copies of his inventory and characters on
 * the device. Inventory and CharacterInfo build their objects at the first call, from the copy if
 * one can be read, and hand out the same object from then on; StoreInventory and StoreCharacters
 * write the copies back. SetLastPlayer drops the copies and swaps the choices that are kept for
 * each player.
 */
#include "player/account/PlayFabAccount.h"

#include "app/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/StoredRecord.h"
#include "player/account/PlayFabManager.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

static constexpr const char* LastPlayerKey = "LastPlayer";
static constexpr const char* PLAYER_INVENTORY_KEY = "PlayerInventory";
static constexpr const char* PLAYER_CHARACTERS_KEY = "VZ-PC";

struct InventoryCopy {
    std::vector<accounts::CatalogItem> Catalog;
    std::vector<accounts::ItemInstance> Inventory;
};
VORLAN_DESCRIBE(InventoryCopy, (), (Catalog, Inventory))

PlayFabAccount& PlayFabAccount::Instance() {
    // One object for the whole run, apart from the session's own, so callers get a reference even
    // while there is no backend.
    static PlayFabAccount nobody;
    PlayFabManager* backend = PlayFabManager::Instance();
    return backend ? backend->Account : nobody;
}

std::string PlayFabAccount::LastPlayer() { return Preferences::Current().GetString(LastPlayerKey); }

// What a player has chosen waits for him until he is here again.
static void ExchangeChoices(const std::string& lastPlayer, const std::string& newPlayer) {
    Preferences& preferences = Preferences::Current();
    for (const std::string key : {VorlanManager::PLAYER_NAME_PREF_KEY, InventoryManager::SELECTED_CHARACTER,
             InventoryManager::INVENTORY_GEAR_ACTIVE}) {
        // The order matters: the plain key has to be free before the new player's value moves in.
        // From A to B, `key` becomes `key.A` and then `key.B` becomes `key`. When A comes back,
        // the same two steps return his value.
        preferences.Rename(key, key + "." + lastPlayer);
        preferences.Rename(key + "." + newPlayer, key);
    }
}

// The copies go even when the same player logs in again. With no last player, the choices stay
// under their plain keys and so become those of the first one who logs in. His id is written last,
// since LastPlayer must still name the former one for the exchange.
void PlayFabAccount::SetLastPlayer(const std::string& playFabId) {
    Preferences& preferences = Preferences::Current();
    for (const char* key : {PLAYER_INVENTORY_KEY, PLAYER_CHARACTERS_KEY}) preferences.DeleteKey(key);
    LeaderboardData::ForgetCopies();
    PlayerTitleData::ForgetCopy();
    if (const std::string lastPlayer = LastPlayer(); !lastPlayer.empty()) ExchangeChoices(lastPlayer, playFabId);
    preferences.SetString(LastPlayerKey, playFabId);
}

// For Supporter and a title "ab12" this gives "title.ab12.Supporter".
std::string TagText(PlayFabPlayerTags tag) {
    return "title." + PlayFabManager::Client().TitleId + "." + std::string(EnumName(tag));
}

bool PlayFabAccount::HasTag(PlayFabPlayerTags tag) const {
    return PlayerProfile && std::ranges::any_of(PlayerProfile->Tags, [&](const accounts::TagModel& each) {
        return EqualsIgnoreCase(each.TagValue, TagText(tag));
    });
}

bool PlayFabAccount::AdvertisementsDisabled() const {
    return TotalValueToDateInUSD() > 0 || Inventory().ContainsItem(PlayFabManager::Instance()->disableAdsItemId);
}

int PlayFabAccount::BalanceOf(const std::string& currency) const {
    // Unknown balances and a currency missing from them both read as 0; ask `Balance` itself to
    // tell them apart.
    if (!Balance) return 0;
    const auto found = Balance->find(currency);
    return found == Balance->end() ? 0 : found->second;
}

void PlayFabAccount::UpdateBalance(const std::string& currency, int amount) {
    if (Balance) Balance->insert_or_assign(currency, amount);
}

PlayFabAccountInventory& PlayFabAccount::Inventory() const {
    if (inventory) return *inventory;
    // Made before the copy is read, so that without a copy the player has an empty inventory and
    // the device isn't asked again at the next call.
    inventory.emplace();
    if (auto copy = ReadCopy<InventoryCopy>(PLAYER_INVENTORY_KEY)) {
        // SetInventory skips items that the catalogue lacks, so the stored catalogue has to be in
        // place first. One that is loaded already isn't replaced by the copy.
        if (!StoreManager::catalogData.IsLoaded())
            StoreManager::catalogData = CatalogData::CreateCatalog(copy->Catalog);
        inventory->SetInventory(std::move(copy->Inventory));
    }
    return *inventory;
}

void PlayFabAccount::StoreInventory() const {
    InventoryCopy copy{.Inventory = Inventory().ItemInstances};
    // The catalogue is stored along with the items, as the inventory can't be rebuilt from the
    // copy without it.
    for (const CatalogData::Item& item : StoreManager::catalogData.Items) copy.Catalog.push_back(item->catalogItem);
    WriteCopy(PLAYER_INVENTORY_KEY, copy);
}

bool PlayFabAccount::HasLoaded(const PlayFabAccountCharacters::Character& character) const {
    // Three things must hold: the service has listed him, the list of those to load exists, and he
    // is no longer in it. The comparison is by pointer, so another wrapper for the same fighter
    // doesn't count as the one in the list.
    return character->CharacterResult && CharactersToLoad &&
           std::ranges::none_of(*CharactersToLoad, [&](const auto& each) { return each.second == character; });
}

PlayFabAccountCharacters& PlayFabAccount::CharacterInfo() const {
    if (characterInfo) return *characterInfo;
    characterInfo.emplace();
    if (auto copy = ReadCopy<std::vector<accounts::CharacterResult>>(PLAYER_CHARACTERS_KEY))
        characterInfo->SetCharacters(std::move(*copy));
    return *characterInfo;
}

void PlayFabAccount::StoreCharacters() const {
    std::vector<accounts::CharacterResult> copy;
    // Relies on CharacterResult being set for whoever is in the map, as SetCharacters and
    // AddCharacter do. His level and rating aren't part of the copy.
    for (const auto& [type, character] : CharacterInfo().GetCharacters()) copy.push_back(*character->CharacterResult);
    WriteCopy(PLAYER_CHARACTERS_KEY, copy);
}

}  // namespace vorlan
