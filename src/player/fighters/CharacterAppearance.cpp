/*
 * Picks the palettes and skins of a fighter that the player may use and loads what belongs to a
 * skin. Stepping through palettes skips locked ones and falls back to index 0, which counts on the
 * first palette being everybody's.
 */
#include "player/fighters/CharacterAppearance.h"

#include "app/AssetBundleManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabAccount.h"
#include "sim/kernel/KernelJson.h"

namespace vorlan {

VORLAN_ASSET(CharacterSkinAssetConfig, Asset, (preview, colorPalette))
VORLAN_ASSET(CharacterAssetConfig, Asset, (announcer, characterPreview, talentTree, perks, configUI))

bool CharacterSkinConfig::Unlocked() const {
    return itemId.empty() || PlayFabAccount::Instance().Inventory().ContainsItem(itemId);
}

const CharacterSkinAssetConfig* CharacterSkinConfig::GetSkinAssetConfig(sim::Characters character) const {
    return AssetLibrary::Current().Load<CharacterSkinAssetConfig>(
        AssetBundleManager::GetCharacterAssetPath(character) + "/skins/" + name);
}

const CharacterColorPalettes* CharacterConfigUI::GetColorPalette(int index, bool showLocked) const {
    if (colorPalettes.empty()) return nullptr;
    if (index < 0 || index >= int(colorPalettes.size())) return &colorPalettes.front();
    const CharacterColorPalettes& palette = colorPalettes[size_t(index)];
    return showLocked || palette.Unlocked() ? &palette : &colorPalettes.front();
}

static int NextUnlocked(const std::vector<CharacterColorPalettes>& palettes, int current, int step) {
    const int count = int(palettes.size());
    // Visits each other palette once and never returns to the one it began with; when none of them
    // is unlocked, the first is taken.
    for (int i = 1; i < count; ++i) {
        // Adding count keeps the remainder from going negative: of 4 palettes, a step back from 0
        // gives (0 - 1 + 4) % 4 = 3.
        current = (current + step + count) % count;
        if (palettes[size_t(current)].Unlocked()) return current;
    }
    return 0;
}

int CharacterConfigUI::NextIndex(int current) const { return NextUnlocked(colorPalettes, current, 1); }
int CharacterConfigUI::PreviousIndex(int current) const { return NextUnlocked(colorPalettes, current, -1); }

void CharacterAssetConfig::PlayAnnouncerAudio() const { VorlanManager::PlayAudio(announcer.Get(), AudioTypes::Voices); }

}  // namespace vorlan
