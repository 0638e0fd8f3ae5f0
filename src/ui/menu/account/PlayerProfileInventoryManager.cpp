/*
 * Turns a player's inventory into a row of character tiles and a count such as "3/12".
 * CRInitialiseUsingPlayer asks the cloud script and waits for either answer; a result goes to
 * ShowCharacters, which lets CharactersOf pick the characters and builds the tiles. The wrapper is
 * hidden from creation until a first result has been laid out, and an error hides it again.
 */
#include "ui/menu/account/PlayerProfileInventoryManager.h"

#include "app/VorlanManager.h"
#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/canvas/Image.h"
#include "engine/objects/AuthoredType.h"
#include "progression/characters/CharacterConfig.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(PlayerProfileInventoryManager, Component, (debug, wrapper, unlockedText, itemWrapper, item), ())

void PlayerProfileInventoryManager::OnCreate() { wrapper->SetActive(false); }

Routine PlayerProfileInventoryManager::CRInitialiseUsingPlayer(std::string playFabId) {
    // Shared, because the callbacks and the waiting routine each need the flag and either may
    // outlive the other. Both answers set it even when the component is gone, otherwise the
    // routine would wait on.
    auto isAnswered = std::make_shared<bool>(false);
    PlayFabCloudScriptManager::Instance()->GetUserInventory(
        {.PlayFabId = playFabId},
        [self = Ref(this), isAnswered](const accounts::GetUserInventoryAndCharactersResult& result) {
            if (self && !*isAnswered) self->ShowCharacters(result);
            *isAnswered = true;
        },
        [self = Ref(this), isAnswered](const accounts::Error&) {
            if (self) self->wrapper->SetActive(false);
            *isAnswered = true;
        });
    co_await Until([isAnswered] { return *isAnswered; });
}

// Each once, whether he is listed as a character or as an item. Somebody without any has the first one.
std::vector<const CharacterConfig*> PlayerProfileInventoryManager::CharactersOf(
    const accounts::GetUserInventoryAndCharactersResult& result) {
    const std::vector<CharacterConfig*> enabled = VorlanManager::EnabledCharacters();
    std::vector<std::string> owned;
    for (const accounts::CharacterUserInventoryResult& character : result.Characters)
        owned.push_back(character.CharacterType);
    for (const accounts::ItemInstance& each : result.Inventory) owned.push_back(each.ItemId);
    const bool ownsAll = std::ranges::count(owned, PlayFabManager::Instance()->allCharactersItemId) > 0;
    std::vector<const CharacterConfig*> characters;
    // Going through the enabled characters gives their order and drops duplicates and ids of other
    // items: with A, B, C enabled, the owned ids C, A, A, X give A, C.
    for (const CharacterConfig* each : enabled)
        if (ownsAll || std::ranges::count(owned, each->itemId) > 0) characters.push_back(each);
    if (characters.empty() && !enabled.empty()) characters.push_back(enabled.front());
    return characters;
}

void PlayerProfileInventoryManager::ShowCharacters(const accounts::GetUserInventoryAndCharactersResult& result) {
    // Tiles of an earlier call would otherwise stay beside the new ones.
    for (SceneObject* old : itemWrapper->Children()) Destroy(old);
    const std::vector<const CharacterConfig*> characters = CharactersOf(result);
    for (const CharacterConfig* character : characters) {
        SceneObject& tile = Instantiate(*item, itemWrapper.Get());
        tile.SetActive(true);
        tile.name = EnumName(character->characterName);
        if (auto* picture = tile.Find("Picture")) picture->GetComponent<Image>()->sprite = character->previewImage;
    }
    // The first character that CharactersOf lends to an empty inventory counts too, so with twelve
    // enabled such a player reads "1/12".
    unlockedText->text =
        std::to_string(characters.size()) + "/" + std::to_string(VorlanManager::EnabledCharacters().size());
    wrapper->SetActive(true);
}

}  // namespace vorlan
