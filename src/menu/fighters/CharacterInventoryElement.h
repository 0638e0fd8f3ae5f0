#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "menu/fighters/CharacterLevelElement.h"
#include "player/fighters/CharacterConfig.h"
#include "ui/Deck.h"
#include "ui/VorlanButton.h"

#include <vector>

namespace vorlan {

// The tile of a fighter: with his level, or while he is locked with how near he is. Every part is optional.
class CharacterInventoryElement : public Component {
public:
    std::vector<Ref<SceneObject>> toHideWhenUnlocked;
    std::vector<Ref<SceneObject>> toHideWhenLocked;
    Ref<VorlanButton> button;
    Ref<Image> portrait;
    Ref<Deck> background;
    Ref<Label> characterName;
    Ref<Label> characterRegion;
    Ref<Image> sculptureImage;
    Ref<Slider> sculptureProgressionSlider;  // to his next star, the first one unlocks him
    Ref<CharacterLevelElement> characterLevel;
    Ref<Label> talentPoints;
    Ref<SceneObject> selectedMark;  // on the one whom the player plays

    Ref<vorlan::CharacterConfig> CharacterConfig;

    void Initialise(vorlan::CharacterConfig& config);
    // `stars` are those he has. Without a sculpture in the catalogue `amount` stands for those owned.
    void SetSliderValueAndSculptureImage(const vorlan::CharacterConfig& config, int stars, int amount);
};

}  // namespace vorlan
