#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "player/fighters/CharacterConfig.h"

#include <vector>

namespace vorlan {

// One attribute of a fighter: all of it, and the share of his talents.
class CharacterInventoryAttributeRow : public Component {
public:
    Ref<Label> attributeName;
    Ref<Label> baseAttributeValue;
    Ref<Label> attributeFromTalentTree;

    void Initialise(sim::TalentTreeGroupType group, const std::string& key, double total, double fromTalents);
};

// The strongest power that a group of talents offers.
class CharacterInventoryEmpowerment : public Component {
public:
    sim::TalentTreeGroupType group = sim::TalentTreeGroupType::Attack;
    Ref<SceneObject> attributes;  // the rows of its group are put below it
    Ref<Graphic> empowermentBackground;
    Ref<Image> empowermentIcon;
    Ref<Label> empowermentText;
    Ref<SceneObject> unlockEffect;  // the first time that it is seen

    bool Initialise(const CharacterConfig& config, glm::vec4 disabledColor);  // whether the player has it
};

// What all of a fighter's levels, stars and talents come to.
class CharacterInventoryRPGInformationPanel : public Component {
public:
    Ref<SceneObject> talentPointsAvailableWrapper;
    Ref<Label> talentPointsAvailableText;
    Ref<SceneObject> noTalentPointsAvailableWrapper;
    Ref<Slider> talentPointsSlider;  // those earned, of all that there are
    Ref<CharacterInventoryAttributeRow> attributeRow;
    std::vector<Ref<CharacterInventoryEmpowerment>> empowerments;
    glm::vec4 empowermentDisabledColor{0.5f, 0.5f, 0.5f, 1};
    std::string empowermentUnlockAudio;

private:
    void OnEnable() override;
    void OnDisable() override { news.Cancel(); }
    void Initialise(const CharacterConfig& config);
    void ShowAttributes(const CharacterConfig& config, const CharacterInventoryEmpowerment& box);
    void Celebrate(CharacterInventoryEmpowerment& box);

    Subscription news;
};

// What a new star adds to each attribute of a group.
class CharacterStarGain : public Component {
public:
    sim::TalentTreeGroupType group = sim::TalentTreeGroupType::Attack;
    Ref<Label> amount;

    void Initialise(const CharacterConfig& config);
};

// Who he is.
class CharacterInventoryInformationPanel : public Component {
public:
    Ref<Label> characterName;
    Ref<Label> specialMoveName;
    Ref<Label> characterInformation;

private:
    void OnEnable() override;
};

// Tells that the next level needs another star.
class CharacterInventoryNotEnoughSculpturesPopup : public Component {
public:
    Ref<Label> text;
    std::string textLocalizedString = "menu.inventory.not_enough_stars.text";

private:
    void OnEnable() override;
};

}  // namespace vorlan
