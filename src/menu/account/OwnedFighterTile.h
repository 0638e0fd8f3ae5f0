#pragma once

#include "engine/canvas/Image.h"
#include "player/fighters/CharacterLevelElement.h"
#include "ui/Deck.h"

namespace vorlan {

// A fighter of any player, with the level that he has there.
class OwnedFighterTile : public Component {
public:
    Ref<Deck> background;
    Ref<Image> portrait;
    Ref<CharacterLevelElement> level;

    void Initialise(const CharacterConfig& character, int reachedLevel);  // none at 0
};

}  // namespace vorlan
