/*
 * Asks the server what a player owns and shows one tile for each enabled fighter among it, with a
 * count above. Clear hides the list and raises `asked`; an answer is drawn only if that number is
 * still the one it was asked with. The routine ends when the answer or an error is there, so a
 * caller can wait for it.
 */
#include "menu/account/PlayerProfileInventoryManager.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"

#include <map>

namespace vorlan {

VORLAN_COMPONENT(PlayerProfileInventoryManager, Component, (debug, wrapper, unlockedText, itemWrapper, item), ())

void PlayerProfileInventoryManager::Clear() {
    ++asked;
    wrapper->SetActive(false);
}

Routine PlayerProfileInventoryManager::CRInitialiseUsingPlayer(std::string playFabId) {
    Clear();
    // Shared by both callbacks and the wait, because an answer may come when this routine has
    // already been stopped and its locals are gone.
    auto isAnswered = std::make_shared<bool>(false);
    PlayFabCloudScriptManager::Instance()->GetUserInventory(
        {.PlayFabId = playFabId},
        [self = Ref(this), isAnswered, number = asked](const accounts::GetUserInventoryAndCharactersResult& result) {
            // An outdated answer draws nothing, yet the flag below is still set, or the routine
            // would wait forever.
            if (self && self->asked == number) self->ShowCharacters(result);
            *isAnswered = true;
        },
        [isAnswered](const accounts::Error&) { *isAnswered = true; });
    co_await Until([isAnswered] { return *isAnswered; });
}

// Each once, whether he is listed as a character or as an item. Somebody without any has the first one.
std::vector<PlayerProfileInventoryManager::Fighter> PlayerProfileInventoryManager::FightersOf(
    const accounts::GetUserInventoryAndCharactersResult& result) {
    std::map<std::string, int> levels;
    // Items go first with level 0 and characters overwrite them. An id that is in both lists, with
    // level 7 as a character, thus ends at 7; the other way round it would fall to 0.
    for (const accounts::ItemInstance& each : result.Inventory) levels[each.ItemId] = 0;
    for (const accounts::CharacterUserInventoryResult& each : result.Characters)
        levels[each.CharacterType] =
            CharacterTitleData::FromCharacterDataResult(each.CharacterTitleData).CharacterLevel.Level;
    // One special item stands for all fighters. Those without an entry of their own then get level
    // 0.
    const bool ownsAll = levels.contains(PlayFabManager::Instance()->allCharactersItemId);
    const std::vector<CharacterConfig*> enabled = VorlanManager::EnabledCharacters();
    std::vector<Fighter> fighters;
    for (const CharacterConfig* each : enabled) {
        const auto owned = levels.find(each->itemId);
        if (ownsAll || owned != levels.end()) fighters.push_back({each, owned == levels.end() ? 0 : owned->second});
    }
    // With nothing enabled the list stays empty, as there is no first one to take.
    if (fighters.empty() && !enabled.empty()) fighters.push_back({enabled.front(), 0});
    return fighters;
}

void PlayerProfileInventoryManager::ShowCharacters(const accounts::GetUserInventoryAndCharactersResult& result) {
    for (SceneObject* old : itemWrapper->Children()) Destroy(old);
    const std::vector<Fighter> owned = FightersOf(result);
    for (const Fighter& fighter : owned) {
        OwnedFighterTile& tile = Instantiate(*item, itemWrapper.Get());
        tile.Object().SetActive(true);
        tile.Initialise(fighter.character->characterName, fighter.level);
    }
    // Three tiles out of twelve enabled fighters read "3/12" where the text has no translation.
    unlockedText->text = Format(LocalizationManager::GetLocalizedValue("menu.profile.owned", "{0}/{1}"),
        {owned.size(), VorlanManager::EnabledCharacters().size()});
    wrapper->SetActive(true);
}

}  // namespace vorlan
