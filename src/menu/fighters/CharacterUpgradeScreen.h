#pragma once

#include "engine/canvas/Label.h"
#include "match/view/CharacterPreviewController.h"
#include "menu/fighters/CharacterLevelElement.h"
#include "ui/HomePopups.h"

namespace vorlan {

class CharacterConfig;

// A little party for a new level.
class CharacterUpgradeScreen : public Component, public HomePopup {
public:
    float characterSpawnDelay = 0;  // seconds, like the next one
    float levelDelay = 0.8f;        // until the new level takes the place of the old one
    Ref<CharacterPreviewController> characterPreviewController;
    Ref<CharacterLevelElement> characterLevel;
    Ref<Label> header;  // with the level that he has reached
    Ref<Label> characterName;
    Ref<Label> currentLevelText;
    Ref<SceneObject> gains;  // what he has become better at
    Ref<SceneObject> talentPointWrapper;
    Ref<Label> talentPointText;
    Ref<SceneObject> confettiWrapper;
    Ref<SceneObject> talentsButton;  // where the party is on the fighter's page, and has brought him something
    std::string levelAudio;

    void Celebrate(const CharacterConfig& characterConfig, int fromLevel);  // to the one that he has now
    bool IsDue() const override { return fighter.Get(); }
    void OpenOnHome() override;
    void OnTalents();

private:
    Routine CRCelebrate(Ref<const CharacterConfig> character, int level);

    Ref<const CharacterConfig> fighter;  // whose party is still to come
    int levelBefore = 0;
};

// In the colours of the fighter's rarity.
void ShowConfetti(const CharacterConfig& character, SceneObject& wrapper);

}  // namespace vorlan
