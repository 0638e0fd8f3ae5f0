#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "engine/objects/Rectangle.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/CharacterTitleDataLevel.h"
#include "ui/GrowingNumber.h"
#include "ui/VorlanToggle.h"

#include <optional>
#include <vector>

namespace vorlan {

// How good a fighter is in a group of talents, in one number: by nature, and by all his points.
int StrengthOf(const CharacterConfig& config, sim::TalentTreeGroupType group, const sim::PlayerAttributes& points);

// One attribute of a fighter: all of it, and what his talents have added or would add. It stands out only when there is any.
class CharacterInventoryAttributeRow : public Component {
public:
    Ref<Label> attributeName;
    Ref<Label> baseAttributeValue;
    Ref<Label> attributeFromTalentTree;
    Ref<Label> attributePointsLevelUp;  // what a new star has added
    Ref<SceneObject> gain;              // by talents, as a number and a bar
    Ref<Rectangle> bar;                 // full with the most that he can ever have
    Ref<Rectangle> ownShare;            // covers what doesn't come from talents
    glm::vec4 usualColour{1};

    void Initialise(sim::TalentTreeGroupType group, const std::string& key, double total, double fromTalents,
        double most, double levelUp = 0);
};

// How strong the fighter is in a group of talents; and while its sign is on, in what.
class CharacterInventoryAttributesPanel : public Component {
public:
    sim::TalentTreeGroupType group = sim::TalentTreeGroupType::Attack;
    Ref<VorlanToggle> sign;
    Ref<GrowingNumber> strength;

    void Initialise(const CharacterConfig& config);
    void ShowAttributes(
        const CharacterConfig& config, const CharacterInventoryAttributeRow& attributeRow, SceneObject& content) const;

private:
    void OnDisable() override { shown.reset(); }
    Routine CRGrow(int value);

    std::optional<int> shown;  // as long as the player looks at it
    RoutineHandle growing;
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

// How much stronger a fighter has become in a group of talents, or without one, how much higher his levels can go.
class CharacterGain : public Component {
public:
    sim::TalentTreeGroupType group = sim::TalentTreeGroupType::Attack;
    Ref<GrowingNumber> number;

    void Show(const CharacterConfig& config, const CharacterTitleDataLevel& before) const;
};

// Every attribute of a group, with what a new star has added to it.
class CharacterSculpturesAttributesPanel : public Component {
public:
    Ref<Label> groupName;
    Ref<SceneObject> content;  // the rows are put below it
    Ref<CharacterInventoryAttributeRow> attributeRow;

    Ref<const CharacterConfig> character;
    CharacterTitleDataLevel before;  // that star

    void Show(std::string group);
};

// Who he is.
class CharacterInventoryInformationPanel : public Component {
public:
    Ref<Label> characterName;
    Ref<Label> specialMoveName;
    Ref<Label> specialMoveAbout;
    Ref<Label> characterInformation;
    Ref<Image> sculpture;

private:
    void OnEnable() override;
    void OnFrame() override;

    Ref<CharacterConfig> character;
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
