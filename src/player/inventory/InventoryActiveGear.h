#pragma once

#include "player/catalogue/CatalogItemWrapper.h"
#include "player/inventory/InventoryActiveCharacterGear.h"

#include <optional>
#include <string>
#include <vector>

namespace vorlan {

class CharacterColorPalettes;

// What a look comes to, with the fighter's own record at hand.
std::optional<int> SkinIndexOf(const InventoryActiveCharacterGear& gear);  // none without a skin
const CharacterColorPalettes* ColorPaletteOf(const InventoryActiveCharacterGear& gear);
std::string CharacterNameOf(const InventoryActiveCharacterGear& gear);  // "Thor in green"
Sprite* PortraitOf(const InventoryActiveCharacterGear& gear);           // in his outfit or colours, whoever owns them
std::string ItemIdOf(
    const InventoryActiveCharacterGear& gear, CatalogItemType type);  // worn there; of colours the number

// Puts an item on, or without one takes off what is there. A skin has colours of its own, so that only one of the two is
// worn.
void UpdateGear(InventoryActiveCharacterGear& gear, const std::string& itemId, CatalogItemType type, int colorPalette);

// The looks of all fighters on this device.
struct InventoryActiveGear {
    std::vector<InventoryActiveCharacterGear> characterSpecific;

    InventoryActiveCharacterGear GetCharacterGear(sim::Characters character) const;
    void UpdateCharacterGear(const InventoryActiveCharacterGear& gear);
    // A bot may wear anything, and a player what is his.
    static InventoryActiveCharacterGear GetRandomCharacterGear(sim::Characters character, bool isPlayers = false);
};
VORLAN_DESCRIBE(InventoryActiveGear, (), (characterSpecific))

}  // namespace vorlan
