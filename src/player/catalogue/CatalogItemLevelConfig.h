#pragma once

#include "engine/objects/Authored.h"
#include "engine/objects/SceneFile.h"
#include "engine/pictures/Sprite.h"
#include "services/accounts/TitleData.h"

#include <string>

namespace vorlan {

// How a rarity looks and sounds.
struct CatalogItemLevelConfig {
    glm::vec4 textColor{1};
    glm::vec4 textChestPopupColor{1};
    std::string lootTableId;  // the table that draws items of this rarity
    Ref<Sprite> singleSculptureChestImage;
    Ref<Sprite> multiSculptureChestImage;
    Ref<Template> sculptureChestParticle;  // over these, where it is told what a chest holds
    Ref<Template> particleOnChestOpening;
    Ref<Template> confettiParticle;
    std::string unlockAudio;
    float suspense = 0;  // seconds that players hold their breath before such a card turns
    std::string suspenseAudio;

    void PlayUnlockAudio(const Component* linkedObject) const;
};
VORLAN_DESCRIBE(CatalogItemLevelConfig, (),
    (textColor, textChestPopupColor, lootTableId, singleSculptureChestImage, multiSculptureChestImage,
        sculptureChestParticle, particleOnChestOpening, confettiParticle, unlockAudio, suspense, suspenseAudio))

std::string RarityName(accounts::CatalogItemLevel rarity);  // in the player's language

}  // namespace vorlan
