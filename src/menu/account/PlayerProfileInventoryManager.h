#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Label.h"
#include "menu/account/OwnedFighterTile.h"
#include "player/account/PlayerTitleData.h"
#include "services/accounts/ServerFunctions.h"

#include <vector>

namespace vorlan {

class CharacterConfig;

// All fighters: first those that a player owns, then, in the shade, those that he can still win.
class PlayerProfileInventoryManager : public DebuggableComponent {
public:
    Ref<SceneObject> wrapper;
    Ref<Label> unlockedText;       // how many of all
    Ref<SceneObject> itemWrapper;  // the tiles are put below it
    Ref<OwnedFighterTile> item;    // what they are copied from

    Routine CRInitialiseUsingPlayer(std::string playFabId, PlayerTitleDataProfile profile);

private:
    void OnCreate() override;
    void ShowCharacters(
        const accounts::GetUserInventoryAndCharactersResult& result, const PlayerTitleDataProfile& profile);

    struct Fighter {
        const CharacterConfig* character;
        int level;  // 0 when he is only known as an item
    };
    static std::vector<Fighter> FightersOf(const accounts::GetUserInventoryAndCharactersResult& result);
};

}  // namespace vorlan
