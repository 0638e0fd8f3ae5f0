#include "menu/account/OwnedFighterTile.h"

#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "player/fighters/CharacterConfig.h"

namespace vorlan {

VORLAN_COMPONENT(OwnedFighterTile, Component, (background, portrait, level), ())

void OwnedFighterTile::Initialise(const CharacterConfig& character, int reachedLevel) {
    Object().name = EnumName(character.characterName);
    background->look = ToLower(Object().name);
    portrait->sprite = character.previewImage;
    level->Object().SetActive(reachedLevel > 0);
    level->UpdateLevel(reachedLevel);
}

}  // namespace vorlan
