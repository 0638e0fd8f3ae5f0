/*
 * Works out what a look amounts to, changes it and draws random ones. A look holds bare item ids
 * and a colour number; several functions here find the fighter's config and ask it for the skin,
 * palette, name or portrait, with an empty result when there is no config. Skin and colours
 * exclude each other, a rule that both UpdateGear and the random choice keep. Whether something is
 * unlocked is asked here just for a player's random look.
 */
#include "player/inventory/InventoryActiveGear.h"

#include "app/VorlanManager.h"
#include "engine/objects/Random.h"
#include "player/fighters/CharacterConfig.h"

#include <algorithm>

namespace vorlan {

static const CharacterConfig* ConfigOf(const InventoryActiveCharacterGear& gear) {
    return VorlanManager::GetCharacterConfig(gear.Character);
}

std::optional<int> SkinIndexOf(const InventoryActiveCharacterGear& gear) {
    const CharacterConfig* config = ConfigOf(gear);
    return config ? config->GetSkinIndex(gear.SkinItemId) : std::nullopt;
}

const CharacterColorPalettes* ColorPaletteOf(const InventoryActiveCharacterGear& gear) {
    const CharacterConfig* config = ConfigOf(gear);
    // The last argument asks for locked palettes as well, so a look resolves whoever owns it.
    return config ? config->GetColorPalette(gear.ColorPaletteIndex, SkinIndexOf(gear), true) : nullptr;
}

std::string CharacterNameOf(const InventoryActiveCharacterGear& gear) {
    const CharacterConfig* config = ConfigOf(gear);
    return config ? config->NameInLook(gear.ColorPaletteIndex, SkinIndexOf(gear)) : "";
}

Sprite* PortraitOf(const InventoryActiveCharacterGear& gear) {
    const CharacterConfig* config = ConfigOf(gear);
    if (!config) return nullptr;
    const CharacterColorPalettes* look = ColorPaletteOf(gear);
    // A palette may have no portrait; then the fighter's general picture stands in, as it does
    // when no palette is found.
    return look && look->portrait ? look->portrait.Get() : config->previewImage.Get();
}

std::string ItemIdOf(const InventoryActiveCharacterGear& gear, CatalogItemType type) {
    switch (type) {
        case CatalogItemType::Head:
            return gear.HeadGearItemId;
        case CatalogItemType::Weapon:
            return gear.WeaponItemId;
        case CatalogItemType::Skin:
            return gear.SkinItemId;
        case CatalogItemType::Back:
            return gear.BackItemId;
        case CatalogItemType::ColorPalette: {
            const CharacterColorPalettes* palette = ColorPaletteOf(gear);
            // Colours without a linked item are told by their number, so index 2 gives "2".
            return palette && palette->HasLinkedItem() ? palette->itemId : std::to_string(gear.ColorPaletteIndex);
        }
        default:
            return "";
    }
}

void UpdateGear(InventoryActiveCharacterGear& gear, const std::string& itemId, CatalogItemType type, int colorPalette) {
    switch (type) {
        case CatalogItemType::Head:
            gear.HeadGearItemId = itemId;
            break;
        case CatalogItemType::Weapon:
            gear.WeaponItemId = itemId;
            break;
        case CatalogItemType::Back:
            gear.BackItemId = itemId;
            break;
        case CatalogItemType::Skin:
            gear.SkinItemId = itemId;
            // The old number was chosen for another outfit, so it starts over at 0, also when an
            // empty id takes the skin off.
            gear.ColorPaletteIndex = 0;
            break;
        case CatalogItemType::ColorPalette:
            // `itemId` isn't used for colours: they are stored by number alone.
            gear.SkinItemId.clear();
            gear.ColorPaletteIndex = colorPalette;
            break;
        default:
            break;
    }
}

InventoryActiveCharacterGear InventoryActiveGear::GetCharacterGear(sim::Characters character) const {
    const auto known = std::ranges::find(characterSpecific, character, &InventoryActiveCharacterGear::Character);
    return known != characterSpecific.end() ? *known : InventoryActiveCharacterGear{.Character = character};
}

void InventoryActiveGear::UpdateCharacterGear(const InventoryActiveCharacterGear& gear) {
    // Replacing an entry in place keeps one look per fighter, which matters because
    // GetCharacterGear returns the first match.
    const auto known = std::ranges::find(characterSpecific, gear.Character, &InventoryActiveCharacterGear::Character);
    if (known != characterSpecific.end()) *known = gear;
    else characterSpecific.push_back(gear);
}

InventoryActiveCharacterGear InventoryActiveGear::GetRandomCharacterGear(sim::Characters character, bool isPlayers) {
    InventoryActiveCharacterGear gear{.Character = character};
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
    if (!config) return gear;
    const auto isFree = [=](const auto& look) { return !isPlayers || look.Unlocked(); };
    std::vector<std::string> skins;
    for (const CharacterSkinConfig& skin : config->skins)
        if (isFree(skin)) skins.push_back(skin.itemId);
    constexpr int InTen = 4;  // of ten wear a skin
    // The limit is 10 - 4 = 6, so that 6, 7, 8 and 9 out of 0 to 9 give a skin. With no skin to
    // choose from there is no draw.
    if (!skins.empty() && RandomInt(0, 10) >= 10 - InTen) gear.SkinItemId = GetRandomElement(skins);
    const CharacterAssetConfig* assets = config->CharacterAssetConfig();
    // A look with a skin keeps colour 0, and without the fighter's content there are no palettes
    // to choose from.
    if (!gear.SkinItemId.empty() || !assets) return gear;
    std::vector<int> palettes;
    // A look stores the position in the full list, worked out here from the address, so the loop
    // must take palettes by reference. If the first and third are free, the choice is between 0
    // and 2.
    for (const CharacterColorPalettes& palette : assets->configUI.colorPalettes)
        if (isFree(palette)) palettes.push_back(int(&palette - assets->configUI.colorPalettes.data()));
    if (!palettes.empty()) gear.ColorPaletteIndex = GetRandomElement(palettes);
    return gear;
}

}  // namespace vorlan
