/*
 * Sets up the player whose account this process holds, and later checks that the match shows him
 * so. GiveHimAPast draws a fighter, gear, a level and talents, stores them through the account and
 * the inventory, and returns a record with the same values for the service's books. FightsAsChosen
 * builds the player's configuration anew from the inventory and compares it with what the running
 * frame holds.
 */
#include "programs/meet/Past.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/objects/Random.h"
#include "match/flow/GameManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/GamePreferences.h"
#include "player/store/StoreManager.h"

namespace vorlan {

static InventoryActiveCharacterGear DrawLook(sim::Characters character) {
    InventoryActiveCharacterGear look = InventoryActiveGear::GetRandomCharacterGear(character);
    for (CatalogItemType type : {CatalogItemType::Head, CatalogItemType::Weapon, CatalogItemType::Back}) {
        std::vector<CatalogData::Item> pieces = StoreManager::catalogData.CatalogByItemType[type];
        // The list is a copy of the catalogue's, so erasing from it leaves the catalogue whole. A
        // slot for which nothing fits keeps what the random gear began with.
        std::erase_if(pieces, [=](const CatalogData::Item& piece) { return !piece->CustomData->CanEquip(character); });
        if (!pieces.empty()) UpdateGear(look, GetRandomElement(pieces)->ItemId(), type, 0);
    }
    return look;
}

accounts::MatchRecord GiveHimAPast() {
    const CharacterConfig& fighter = *GetRandomElement(VorlanManager::EnabledCharacters());
    const InventoryActiveCharacterGear look = DrawLook(fighter.characterName);
    PlayFabAccount& account = PlayFabManager::Instance()->Account;
    std::vector<accounts::ItemInstance> owned = account.Inventory().ItemInstances;
    // Everything that the fighter can equip joins what the account holds already. An item's id
    // doubles as the id of its instance.
    for (const CatalogData::Item& item : StoreManager::catalogData.Items)
        if (item->CustomData && item->CustomData->CanEquip(fighter.characterName))
            owned.push_back({.ItemId = item->ItemId(), .ItemInstanceId = item->ItemId()});
    account.Inventory().SetInventory(owned);

    CharacterTitleDataLevel level;
    level.Level = RandomInt(1, 51);
    level.Stars = sim::StarsOfBot(level.Level);
    CharacterTitleDataTalentTree talents;
    talents.ClaimedNodes.emplace();
    for (const auto& [guid, steps] :
        fighter.Growth().DrawTalents(level.Level + level.Stars, 0, Engine::Current().random))
        talents.ClaimedNodes->push_back({guid, steps});
    const auto known =
        account.CharacterInfo().AddCharacter({.CharacterId = fighter.itemId, .CharacterType = fighter.itemId});
    // AddCharacter has to come first, because the level and the talents are hung on the entry that
    // it returns.
    known->TitleData = {.dataRetrieved = true, .CharacterLevel = level, .TalentTree = talents};
    InventoryManager::Instance()->Wear({{fighter.characterName, look}});
    InventoryManager::Instance()->SetSelectedCharacter(fighter.characterName);
    GamePreferences rules = GamePreferences::Load();
    rules.rpgEnabled = RandomInt(0, 2) == 0;  // in rooms that he opens
    rules.Save();

    // The record must repeat what the account was given above, or the service and the client would
    // disagree about him.
    accounts::MatchRecord record{.Fighters = {{.Id = known->CharacterResult->CharacterId,
                                     .ItemId = fighter.itemId,
                                     .Level = level,
                                     .Talents = talents,
                                     .Skins = {0, 1},
                                     .ColorPalettes = {1, 2, 3}}}};
    for (const accounts::ItemInstance& item : owned) record.Items.push_back(item.ItemId);
    return record;
}

bool FightsAsChosen() {
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const bool haveLevels = GameManager::CurrentRuntimeConfig().GameConfig.AttributesOverrideConfiguration.Guid.empty();
    for (const sim::Character& character : frame.GetAllCharacters()) {
        const sim::PlayerConfig& fights = frame.GetPlayerConfig(character);
        if (fights.UserName != VorlanManager::PlayerName()) continue;
        sim::PlayerConfig chosen = PlayerInMatch(InventoryManager::Instance()->SelectedCharacterGear(), haveLevels);
        // His place and his team come from the match and not from his choice, so they are taken
        // over before comparing. Any other difference in the JSON means that he doesn't fight as
        // chosen.
        chosen.IndexInRoom = fights.IndexInRoom;
        chosen.TeamId = fights.TeamId;
        if (WriteJson(fights) == WriteJson(chosen)) return true;
        LogInfo("fights as {0}\nin place of {1}", boost::json::serialize(WriteJson(fights)),
            boost::json::serialize(WriteJson(chosen)));
        return false;
    }
    // No fighter in the frame bears his name.
    return false;
}

}  // namespace vorlan
