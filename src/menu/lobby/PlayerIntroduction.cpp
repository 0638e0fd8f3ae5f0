#include "menu/lobby/PlayerIntroduction.h"

#include "app/VorlanManager.h"
#include "match/flow/MatchManager.h"
#include "menu/lobby/LobbyManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"

namespace vorlan {

using namespace PhotonExtensionMethods;

void IntroducePlayer() {
    RoomClient& client = Realtime();
    client.SetNickName(LobbyManager::PlayerNickName());
    const PlayFabAccount& account = PlayFabAccount::Instance();
    client.SetLocalProperties({{PlayerKeys::PlayerName, VorlanManager::PlayerName()},
        {PlayerKeys::UserId, account.PlayFabId}, {PlayerKeys::Rating, MatchManager::PlayerElo()},
        {PlayerKeys::ValueToDate, int64_t(account.TotalValueToDateInUSD())}});

    const InventoryManager* inventory = InventoryManager::Instance();
    const CharacterConfig* character =
        inventory ? VorlanManager::GetCharacterConfig(inventory->SelectedCharacter()) : nullptr;
    if (!character) return;
    const bool isRandom = character->IsRandom();
    if (isRandom) character = VorlanManager::UnlockedRandomCharacterConfig();
    const RoomCharacterRequest request =
        AskFor(*character, isRandom, inventory->GetCharacterGear(character->characterName));
    const sim::NullableInt skin = character->GetSkinIndex(request.Gear.SkinItemId);
    client.SetLocalProperties(
        {{PlayerKeys::CharacterRequest, AsJson(request)}, {PlayerKeys::ColorPalette, request.Gear.ColorPaletteIndex},
            {PlayerKeys::SkinIndex, AsJson(skin)}, {PlayerKeys::RpgValues, AsJson(RpgValuesOf(*character))}});
}

}  // namespace vorlan
