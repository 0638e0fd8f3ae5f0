#pragma once

#include "engine/objects/Authored.h"
#include "engine/objects/SceneFile.h"
#include "engine/pictures/Sprite.h"

#include <string>

namespace vorlan {

class SceneObject;

// How a rarity looks and sounds.
struct CatalogItemLevelConfig {
    glm::vec4 textColor{1};
    glm::vec4 textChestPopupColor{1};
    std::string lootTableId;  // the table that draws items of this rarity
    Ref<Sprite> singleSculptureChestImage;
    Ref<Sprite> multiSculptureChestImage;
    Ref<Template> particleOnChestOpening;
    Ref<Template> confettiParticle;
    std::string unlockAudio;

    void PlayUnlockAudio(const Component* linkedObject) const;
};
VORLAN_DESCRIBE(CatalogItemLevelConfig, (),
    (textColor, textChestPopupColor, lootTableId, singleSculptureChestImage, multiSculptureChestImage,
        particleOnChestOpening, confettiParticle, unlockAudio))

}  // namespace vorlan
