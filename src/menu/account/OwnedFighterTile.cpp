#include "menu/account/OwnedFighterTile.h"

#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "player/fighters/CharacterConfig.h"

namespace vorlan {

VORLAN_COMPONENT(OwnedFighterTile, Component, (background, portrait, level, missingColour), ())

void OwnedFighterTile::Initialise(const CharacterConfig& character, bool isOwned, int reachedLevel) {
    Object().name = EnumName(character.characterName);
    background->look = isOwned ? ToLower(Object().name) : "night";
    portrait->sprite = character.previewImage;
    if (!isOwned) portrait->colour = missingColour;
    level->Object().SetActive(reachedLevel > 0);
    level->UpdateLevel(reachedLevel);
}

}  // namespace vorlan
