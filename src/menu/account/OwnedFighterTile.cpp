#include "menu/account/OwnedFighterTile.h"

#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "player/inventory/InventoryActiveGear.h"

namespace vorlan {

VORLAN_COMPONENT(OwnedFighterTile, Component, (background, portrait, level, missingColour), ())

void OwnedFighterTile::Initialise(const InventoryActiveCharacterGear& fighter, bool isOwned, int reachedLevel) {
    Object().name = EnumName(fighter.Character);
    background->look = isOwned ? ToLower(Object().name) : "night";
    portrait->sprite = PortraitOf(fighter);
    if (!isOwned) portrait->colour = missingColour;
    level->Object().SetActive(reachedLevel > 0);
    level->UpdateLevel(reachedLevel);
}

}  // namespace vorlan
