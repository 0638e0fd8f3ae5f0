#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/AssetOnDemand.h"
#include "engine/objects/SceneFile.h"
#include "engine/pictures/Sprite.h"
#include "engine/sound/AudioClip.h"
#include "player/catalogue/UnlockableStoreItem.h"
#include "player/talents/TalentTree.h"
#include "sim/frame/Characters.h"
#include "sim/records/References.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

class CharacterColorPalettes : public UnlockableStoreItem {
public:
    Ref<Sprite> portrait;
    glm::vec4 previewLightColor{1};
    AssetOnDemand<Palette> materials;  // none for the colours of the model itself
};
VORLAN_DESCRIBE(CharacterColorPalettes, (UnlockableStoreItem), (portrait, previewLightColor, materials))

// A whole other look.
class CharacterSkinAssetConfig : public Asset {
public:
    AssetOnDemand<Template> preview;
    CharacterColorPalettes colorPalette;  // that comes with the skin
};

struct CharacterSkinConfig {
    std::string itemId;  // that must be owned; empty for everybody's
    std::string characterSkinDisplayName;
    std::string name;  // as in the names of its files
    glm::vec4 previewLightColor{1};

    bool Unlocked() const;
    const CharacterSkinAssetConfig* GetSkinAssetConfig(sim::Characters character) const;
};
VORLAN_DESCRIBE(CharacterSkinConfig, (), (itemId, characterSkinDisplayName, name, previewLightColor))

struct CharacterConfigUI {
    glm::vec4 characterColor{1};
    std::vector<CharacterColorPalettes> colorPalettes;  // the first one is everybody's

    // `index` counts all palettes. One that isn't there, or isn't the player's unless `showLocked`, gives the first.
    const CharacterColorPalettes* GetColorPalette(int index, bool showLocked) const;
    // Round and round those that are the player's.
    int NextIndex(int current) const;
    int PreviousIndex(int current) const;
    const CharacterColorPalettes* NextPalette(int current) const { return GetColorPalette(NextIndex(current), true); }
    const CharacterColorPalettes* PreviousPalette(int current) const {
        return GetColorPalette(PreviousIndex(current), true);
    }
};
VORLAN_DESCRIBE(CharacterConfigUI, (), (characterColor, colorPalettes))

// What menus tell of a fighter, whether his bundle is open or not.
class CharacterAssetConfig : public Asset {
public:
    Ref<AudioClip> announcer;  // calls his name
    AssetOnDemand<Template> characterPreview;
    Ref<TalentTreeCharacterNodeManager> talentTree;
    // What a talent brings him beside its points once it is fully claimed, by the talent's id.
    std::map<std::string, std::vector<sim::PlayerModifierConfigurationLink>> perks;
    CharacterConfigUI configUI;

    void PlayAnnouncerAudio() const;
};

}  // namespace vorlan
