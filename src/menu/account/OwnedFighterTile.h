#pragma once

#include "engine/canvas/Image.h"
#include "menu/fighters/CharacterLevelElement.h"
#include "player/inventory/InventoryActiveCharacterGear.h"
#include "ui/Deck.h"

namespace vorlan {

// A fighter of any player, with the level that he has there.
class OwnedFighterTile : public Component {
public:
    Ref<Deck> background;
    Ref<Image> portrait;
    Ref<CharacterLevelElement> level;
    glm::vec4 missingColour{1};  // over the portrait of one whom the player still has to win

    void Initialise(const InventoryActiveCharacterGear& fighter, bool isOwned, int reachedLevel);  // none at 0
};

}  // namespace vorlan
