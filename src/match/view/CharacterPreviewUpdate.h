#pragma once

#include "player/inventory/InventoryActiveGear.h"

#include <glm/glm.hpp>

#include <optional>
#include <vector>

namespace vorlan {

// What a menu wants to see: a fighter and his look, or several who take turns.
struct CharacterPreviewUpdate {
    std::vector<sim::Characters> characters;
    bool showLockedPalettes = false;  // also colours that the player doesn't own
    int colorPalette = 0;
    std::optional<int> skinIndex;  // none for his own look
    glm::vec4 particleColor{0};    // of the place where he stands
    InventoryActiveCharacterGear activeGear;
    bool autoRetrieveInventoryGear = false;  // as the player has dressed him, whatever stands above
    bool applyActiveGear = false;
    bool applyColorPalette = false;  // that of `activeGear`
    bool showsBack = false;          // to whoever looks at what he wears there

    bool IsSkin() const { return skinIndex.has_value(); }
    void SetActiveColorPalette() {
        if (applyColorPalette) colorPalette = activeGear.ColorPaletteIndex;
    }
};
VORLAN_DESCRIBE(CharacterPreviewUpdate, (),
    (characters, showLockedPalettes, colorPalette, skinIndex, particleColor, activeGear, autoRetrieveInventoryGear,
        applyActiveGear, applyColorPalette, showsBack))

// A fighter in all of this, whether his player owns it or only tries it on.
inline CharacterPreviewUpdate Wearing(const InventoryActiveCharacterGear& gear) {
    return {.characters = {gear.Character},
        .showLockedPalettes = true,
        .colorPalette = gear.ColorPaletteIndex,
        .skinIndex = SkinIndexOf(gear),
        .activeGear = gear,
        .applyActiveGear = true};
}

}  // namespace vorlan
