#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Label.h"
#include "menu/account/OwnedFighterTile.h"
#include "services/accounts/ServerFunctions.h"

#include <vector>

namespace vorlan {

class CharacterConfig;

// The fighters that a player owns.
class PlayerProfileInventoryManager : public DebuggableComponent {
public:
    Ref<SceneObject> wrapper;
    Ref<Label> unlockedText;       // how many of all
    Ref<SceneObject> itemWrapper;  // the tiles are put below it
    Ref<OwnedFighterTile> item;    // what they are copied from

    void Clear();  // a list that is on its way comes too late
    Routine CRInitialiseUsingPlayer(std::string playFabId);

private:
    void OnCreate() override { Clear(); }
    void ShowCharacters(const accounts::GetUserInventoryAndCharactersResult& result);

    struct Fighter {
        const CharacterConfig* character;
        int level;  // 0 when he is only known as an item
    };
    static std::vector<Fighter> FightersOf(const accounts::GetUserInventoryAndCharactersResult& result);

    int asked = 0;  // how many lists so far: only the last one counts
};

}  // namespace vorlan
