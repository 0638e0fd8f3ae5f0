#pragma once

#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "match/view/CharacterPreview.h"
#include "menu/fighters/CharacterLevelElement.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// What the player's fighter has learned in a match, and how far it has brought him towards his next level, which he can have
// right there.
class ExperienceGained : public Component {
public:
    Ref<CharacterLevelElement> level;
    Ref<Slider> bar;
    Ref<Label> amount;
    Ref<Label> bonus;  // of ranked matches
    Ref<SceneObject> bonusWrapper;
    Ref<VorlanButton> nextLevel;  // when he can have it, and his player can pay for it
    Ref<Label> nextLevelPrice;
    Ref<SceneObject> talentsButton;  // once the new level has brought him something to learn
    Ref<SceneObject> stage;          // where he stands
    Ref<SceneObject> confetti;
    std::string levelAudio;

    void Show(int experience);
    void OnNextLevelClick();

private:
    void OnFrame() override;
    const CharacterTitleDataLevel& Reached() const;
    void Celebrate();
    Routine CRFill();

    Ref<const CharacterConfig> fighter;
};

}  // namespace vorlan
