#pragma once

#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "menu/fighters/CharacterLevelElement.h"

namespace vorlan {

// What the player's fighter has learned in a match, and how far it has brought him towards his next level.
class ExperienceGained : public Component {
public:
    Ref<CharacterLevelElement> level;
    Ref<Slider> bar;
    Ref<Label> amount;
    Ref<Label> bonus;  // of ranked matches
    Ref<SceneObject> bonusWrapper;

    void Show(int experience);

private:
    const CharacterTitleDataLevel& Reached() const;
    std::string WhatIsFull() const;
    Routine CRFill();

    Ref<const CharacterConfig> fighter;
};

}  // namespace vorlan
