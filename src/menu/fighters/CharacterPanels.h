#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "engine/objects/Rectangle.h"
#include "player/fighters/CharacterConfig.h"
#include "ui/VorlanToggle.h"

#include <vector>

namespace vorlan {

// One attribute of a fighter: all of it, and what his talents have added or would add. It stands out only when there is any.
class CharacterInventoryAttributeRow : public Component {
public:
    Ref<Label> attributeName;
    Ref<Label> baseAttributeValue;
    Ref<Label> attributeFromTalentTree;
    Ref<SceneObject> gain;    // by talents, as a number and a bar
    Ref<Rectangle> bar;       // full with the most that he can ever have
    Ref<Rectangle> ownShare;  // covers what doesn't come from talents
    glm::vec4 usualColour{1};

    void Initialise(
        sim::TalentTreeGroupType group, const std::string& key, double total, double fromTalents, double most);
};

// How strong the fighter is in a group of talents, as a bar, and in numbers while its sign is on.
class CharacterInventoryAttributesPanel : public Component {
public:
    sim::TalentTreeGroupType group = sim::TalentTreeGroupType::Attack;
    Ref<VorlanToggle> sign;
    Ref<Rectangle> strength;  // a bar as long as he is good at it from the start
    Ref<Rectangle> growth;    // looks out behind it, for his levels, stars and talents

    void Initialise(const CharacterConfig& config) const;
    void ShowAttributes(
        const CharacterConfig& config, const CharacterInventoryAttributeRow& attributeRow, SceneObject& content) const;
};

// What all of a fighter's levels, stars and talents come to.
class CharacterInventoryRPGInformationPanel : public Component {
public:
    std::vector<Ref<CharacterInventoryAttributesPanel>> attributesPanels;
    Ref<SceneObject> numbers, talents;  // the first in place of the second while a sign is on
    Ref<SceneObject> content;           // the rows are put below it
    Ref<CharacterInventoryAttributeRow> attributeRow;
    Ref<Slider> talentPointsSlider;  // those earned, of all that there are

private:
    void OnEnable() override;
    void OnDisable() override { news.clear(); }
    void Initialise();

    std::vector<Subscription> news;
};

// What a new star adds to each attribute of a group, or without one the highest level that he can reach now.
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
    Ref<Image> sculpture;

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
