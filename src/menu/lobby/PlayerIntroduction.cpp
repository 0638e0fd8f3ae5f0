/*
 * Tells the room service who the local player is. The nickname goes out first and needs no
 * character; the properties follow only when the inventory exists and its selected character has a
 * config. Without one, the function returns early and leaves the properties untouched.
 */
#include "menu/lobby/PlayerIntroduction.h"

#include "app/VorlanManager.h"
#include "menu/lobby/LobbyManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"

namespace vorlan {

using namespace PhotonExtensionMethods;

void IntroducePlayer() {
    RoomClient& client = Realtime();
    client.SetNickName(LobbyManager::PlayerNickName());
    const InventoryManager* inventory = InventoryManager::Instance();
    const CharacterConfig* character =
        inventory ? VorlanManager::GetCharacterConfig(inventory->SelectedCharacter()) : nullptr;
    if (!character) return;
    // Both the introduction and the character request below are built from this one value, so they
    // describe the same gear.
    const InventoryActiveCharacterGear look = inventory->SelectedCharacterGear();
    const sim::PlayerConfig player = PlayerInMatch(look);
    client.SetLocalProperties(IntroductionOf(player));
    client.SetLocalProperties({{PlayerKeys::CharacterRequest, AsJson(AskFor(*character, false, look))},
        {PlayerKeys::ColorPalette, player.ColorPaletteIndex}, {PlayerKeys::SkinIndex, AsJson(player.SkinIndex)}});
}

}  // namespace vorlan
