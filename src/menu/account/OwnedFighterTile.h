#pragma once

#include "engine/canvas/Image.h"
#include "menu/fighters/CharacterLevelElement.h"
#include "sim/frame/Characters.h"
#include "ui/Deck.h"

namespace vorlan {

// A fighter of any player, with the level that he has there.
class OwnedFighterTile : public Component {
public:
    Ref<Deck> background;
    Ref<Image> portrait;
    Ref<CharacterLevelElement> level;

    void Initialise(sim::Characters fighter, int reachedLevel);  // none at 0
};

}  // namespace vorlan
