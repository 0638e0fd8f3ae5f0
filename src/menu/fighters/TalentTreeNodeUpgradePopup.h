#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/fighters/CharacterPanels.h"
#include "menu/fighters/SkillUnlocker.h"
#include "player/talents/TalentTree.h"
#include "ui/Deck.h"
#include "ui/VorlanButton.h"

#include <string>
#include <vector>

namespace vorlan {

// A step of a talent, as a button that tells what it brings.
class TalentTreeNodeUpgradeElement : public Component {
public:
    Ref<Deck> background;
    Ref<SceneObject> token, takenMark;  // what it costs, or that the player has it
    Ref<SceneObject> chosenMark;

    int unlockCount = 0;  // its place among the steps, from 0

    void OnClick();
};

// Explains a talent, and sells its next step.
class TalentTreeNodeUpgradePopup : public Component {
public:
    Ref<Label> upgradeTypeText;
    Ref<Label> strengthText;  // of the fighter in its group
    Ref<SceneObject> nextStrength;
    Ref<Label> nextStrengthText;
    Ref<Label> nodeNameText;
    Ref<Plate> nodeBackground;
    Ref<Image> nodeIcon;
    Ref<SkillUnlocker> nodeEffectHelper;
    Ref<SceneObject> statsUpgrades;  // a row for each attribute is put below it
    Ref<CharacterInventoryAttributeRow> attributeRow;
    Ref<Label> empowermentText;  // what comes with the last step beside its points
    Ref<Label> about;            // what its points do
    Ref<VorlanButton> unlockButton;
    Ref<VorlanButton> unclaimButton;  // takes back what isn't applied yet
    Ref<Label> hint;                  // in place of the first, why there is nothing to learn
    Ref<SceneObject> nodeWrapper;
    Ref<TalentTreeNodeUpgradeElement> nodeElement;

    void ShowUpgradePopup(const std::string& guid);
    void UpdateUpgradeText(int step);
    void OnUnlock();
    void UnclaimNode();

private:
    void Refill();
    void ShowUpgrades(const TalentTreeNodeDrawer& node, int step);
    std::string Hint(const TalentTreeNodeDrawer& node) const;

    std::string currentSelectedNode;
    std::vector<Ref<TalentTreeNodeUpgradeElement>> steps;
};

}  // namespace vorlan
