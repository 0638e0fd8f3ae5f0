/*
 * Shows a won chest by switching its object on and filling in picture and upper-case name.
 */
#include "hud/WonChest.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "player/store/StoreManager.h"

namespace vorlan {

VORLAN_COMPONENT(WonChest, Component, (picture, chestName, count), ())

void WonChest::Show(const CatalogData::Item& chest, int alike) {
    Object().SetActive(true);
    StoreManager::LoadImagesprite(*chest, picture.Get());
    SetText(chestName, ToUpper(chest->NameFor(alike)));
    // Three alike read "×3"; a single one clears the label.
    SetText(count, alike > 1 ? "×" + std::to_string(alike) : "");
}

}  // namespace vorlan
