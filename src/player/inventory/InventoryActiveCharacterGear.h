#pragma once

#include "sim/frame/Characters.h"

#include <string>

namespace vorlan {

// The look that a fighter wears, by the ids of its items. An empty id is nothing worn.
struct InventoryActiveCharacterGear {
    sim::Characters Character = sim::Characters::Spartacus;
    std::string SkinItemId;
    std::string HeadGearItemId;
    std::string WeaponItemId;
    std::string BackItemId;
    int32_t ColorPaletteIndex = 0;

    bool operator==(const InventoryActiveCharacterGear&) const = default;
};
VORLAN_DESCRIBE(InventoryActiveCharacterGear, (),
    (Character, SkinItemId, HeadGearItemId, WeaponItemId, BackItemId, ColorPaletteIndex))

}  // namespace vorlan
