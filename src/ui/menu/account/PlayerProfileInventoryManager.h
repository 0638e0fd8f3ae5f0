#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Label.h"
#include "services/accounts/ServerFunctions.h"
#include "sim/frame/Characters.h"

#include <vector>

namespace vorlan {

class CharacterConfig;

// The fighters that a player owns.
class PlayerProfileInventoryManager : public DebuggableComponent {
public:
    Ref<SceneObject> wrapper;
    Ref<Label> unlockedText;       // how many of all
    Ref<SceneObject> itemWrapper;  // the tiles are put below it
    Ref<SceneObject> item;         // what they are copied from

    Routine CRInitialiseUsingPlayer(std::string playFabId);

private:
    void OnCreate() override;
    void ShowCharacters(const accounts::GetUserInventoryAndCharactersResult& result);
    static std::vector<const CharacterConfig*> CharactersOf(
        const accounts::GetUserInventoryAndCharactersResult& result);
};

}  // namespace vorlan
