/*
 * Derives further palettes for a fighter from his everyday one by replacing a few colours.
 * PalettesOf starts with the fighter's own two and adds one for each ColourChange that the table
 * holds under his name.
 */
#include "programs/art/Fighters.h"

namespace vorlan::art {

// Each row is in the order of ColourChange: skin, hair, cloth, cloth2, accent, metal. The table is
// built at the first call and then kept, so it is ready whatever else is still being initialised.
static const std::map<std::string, std::array<ColourChange, 2>>& Changes() {
    static const std::map<std::string, std::array<ColourChange, 2>> changes = {
        {"spartacus", {{{0, 0, 0x3f9e4a, 0x22683a, 0, 0}, {0x7c4a34, 0, 0x34304e, 0x1f1c34, 0xff5a7a, 0xd9dfe8}}}},
        {"thor", {{{0, 0x2c2030, 0xd63a34, 0x2a2438, 0, 0xd8a85a}, {0, 0xdfe6f4, 0x8a52d8, 0xf2ecff, 0x5ad8ff, 0}}}},
        {"anubis", {{{0x5a2440, 0x34142a, 0xffe2b0, 0xb8283c, 0xff8a3c, 0},
                       {0x1f6a6e, 0x123c44, 0xf4f0e0, 0xe8833a, 0xffd23c, 0xd9e4f2}}}},
        {"cupid",
            {{{0, 0xf0f0ff, 0x8a62f0, 0x6440c0, 0x7ad0ff, 0}, {0xc98a5e, 0xe0582c, 0xffc83c, 0xe89a1e, 0xff5a3c, 0}}}},
        {"wukongjunior",
            {{{0, 0x3a2c44, 0x3fae5a, 0x2470c8, 0x2470c8, 0}, {0, 0xd8a060, 0x3c3454, 0xf0569a, 0xf0569a, 0xd9e4f2}}}},
        {"djinn",
            {{{0x4f8cf0, 0, 0xfff1d6, 0x7a3fc0, 0xff9a3c, 0}, {0x5cc46a, 0xfff2d0, 0xc83a4c, 0x2a4a8c, 0xffd23c, 0}}}},
        {"amaterasu",
            {{{0, 0x6a3a2c, 0xfff0f4, 0xf078a8, 0x6ac86a, 0}, {0, 0x1a1428, 0x3a2c44, 0xd8a02c, 0xe8283c, 0xffd86a}}}},
        {"fenrir",
            {{{0x4c4658, 0x241f30, 0xff7a2c, 0xb8481c, 0, 0xc8ccd8}, {0xb07a4c, 0x5c3424, 0x3fae6a, 0x22704a, 0, 0}}}},
        {"imoogi", {{{0xd8483c, 0xffc23c, 0x2c4aa8, 0, 0, 0}, {0x8ed0f0, 0x4a6ad8, 0xf6f2ff, 0, 0xff7ab0, 0xd9e4f2}}}},
        {"tonatiuh",
            {{{0xa8704c, 0, 0xe8408c, 0x3f9e4a, 0xffc23c, 0}, {0x8a5a48, 0, 0x2c2840, 0xc8a02c, 0xff3c2c, 0}}}},
        {"athena",
            {{{0, 0xf0c860, 0xf4f8ff, 0x2c6ad8, 0, 0}, {0x7c4a34, 0x1c1628, 0x3a3450, 0xd83a44, 0xffc93f, 0xd8a85a}}}},
        {"raijin",
            {{{0x4c7ad0, 0xfff0c8, 0xd8a02c, 0x9a6a1c, 0, 0}, {0x5caa6a, 0x3a2444, 0xe86a2c, 0xa8401c, 0, 0xc8ccd8}}}},
        {"fujin",
            {{{0xf0a070, 0xd84a3c, 0x3f8e6a, 0x286048, 0, 0}, {0xb8c4d8, 0x3cc0e0, 0x3c3f58, 0x262840, 0xff9a3c, 0}}}},
    };
    return changes;
}

Palette ChangedPaletteOf(const Fighter& fighter, const ColourChange& change) {
    Palette palette = fighter.palettes[0];
    // Only the rgb is new; the gloss in a stays that of the slot. As 0 means unchanged, pure black
    // can't be asked for here.
    for (auto [slot, hex] : {std::pair{Skin, change.skin}, {Hair, change.hair}, {Cloth, change.cloth},
             {Cloth2, change.cloth2}, {Accent, change.accent}, {Metal, change.metal}})
        if (hex) palette[size_t(slot)] = Rgb(hex, palette[size_t(slot)].a);
    // The blush follows a new skin: 65 parts of it to 35 of red. It comes after the loop because
    // it needs the changed skin.
    if (change.skin) palette[Blush] = glm::mix(palette[Skin], Rgb(0xd8485a), .35f);
    return palette;
}

std::vector<Palette> PalettesOf(const Fighter& fighter) {
    std::vector<Palette> palettes(fighter.palettes.begin(), fighter.palettes.end());
    // The dragon shares the colours of imoogi. A name that isn't in the table just gets its own
    // two palettes, the others get four.
    if (auto found = Changes().find(fighter.name == "imoogidragon" ? "imoogi" : fighter.name); found != Changes().end())
        for (const ColourChange& change : found->second) palettes.push_back(ChangedPaletteOf(fighter, change));
    return palettes;
}

}  // namespace vorlan::art
