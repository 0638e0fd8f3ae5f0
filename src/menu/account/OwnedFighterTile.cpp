/*
 * Fills a copied tile with one fighter, whose enum name becomes the object's name and, in lower
 * case, the background's look.
 */
#include "menu/account/OwnedFighterTile.h"

#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "player/inventory/InventoryActiveGear.h"

namespace vorlan {

VORLAN_COMPONENT(OwnedFighterTile, Component, (background, portrait, level), ())

void OwnedFighterTile::Initialise(sim::Characters fighter, int reachedLevel) {
    Object().name = EnumName(fighter);
    background->look = ToLower(Object().name);
    portrait->sprite = PortraitOf({.Character = fighter});
    // At 0 the badge is hidden, though it is still given the number.
    level->Object().SetActive(reachedLevel > 0);
    level->UpdateLevel(reachedLevel);
}

}  // namespace vorlan
