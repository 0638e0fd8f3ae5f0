/*
 * Shows one talent, picked by its guid, and lets the player claim or take back its steps. Refill
 * builds the whole popup from the choice of TalentTreeManager and makes a button for each step;
 * UpdateUpgradeText then tells what a single step brings, and runs again when such a button is
 * clicked. OnUnlock and UnclaimNode change the choice through the manager and refill afterwards.
 * ShowUpgradePopup has to come first, since the others look up currentSelectedNode.
 */
#include "menu/fighters/TalentTreeNodeUpgradePopup.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/TalentTreeManager.h"
#include "sim/records/PlayerAttributeSums.h"

#include <algorithm>
#include <functional>
#include <map>

namespace vorlan {

VORLAN_COMPONENT(TalentTreeNodeUpgradeElement, Component, (background, token, takenMark, chosenMark), (OnClick))
VORLAN_COMPONENT(TalentTreeNodeUpgradePopup, Component,
    (upgradeTypeText, strengthText, nextStrength, nextStrengthText, nodeNameText, nodeBackground, nodeIcon,
        nodeEffectHelper, statsUpgrades, attributeRow, empowermentText, about, unlockButton, unclaimButton, hint,
        nodeWrapper, nodeElement),
    (OnUnlock, UnclaimNode))

void TalentTreeNodeUpgradeElement::OnClick() {
    TalentTreeManager::Instance()->upgradePopup->UpdateUpgradeText(unlockCount);
}

void TalentTreeNodeUpgradePopup::ShowUpgradePopup(const std::string& guid) {
    currentSelectedNode = guid;
    Refill();
    Object().SetActive(true);
}

void TalentTreeNodeUpgradePopup::Refill() {
    const TalentTreeManager& tree = *TalentTreeManager::Instance();
    const TalentTreeNodeDrawer& node = *tree.FindNode(currentSelectedNode);
    const TalentTreeManagerTypeConfiguration& group = tree.GroupOf(node);
    const int claimed = tree.GetClaimedCount(node), required = node.TokensRequired();
    const bool canClaim = tree.Choice().GetStateType(node) == TalentTreeNodeStateType::CanClaim;
    SetText(upgradeTypeText, LocalizationManager::GetLocalizedValueWithPrefix(
                                 "menu.talents.groups", ToLower(EnumName(group.Group)), EnumName(group.Group)));
    SetText(nodeNameText, ToUpper(tree.NameOf(node)));
    if (nodeIcon) nodeIcon->sprite = tree.IconOf(node);
    if (nodeBackground) {
        const DeckColours& colours = Deck::ColoursOf(group.look);
        nodeBackground->colour = colours.top;
        nodeBackground->bottomColour = colours.bottom;
    }
    SetShown(unlockButton, canClaim);
    SetShown(unclaimButton, tree.Choice().CanUnclaim(node));
    SetText(hint, canClaim ? "" : Hint(node));
    for (const auto& old : steps)
        if (old) Destroy(&old->Object());
    steps.clear();
    for (int i = 0; i < required; ++i) {
        TalentTreeNodeUpgradeElement& step = Instantiate(*nodeElement, nodeWrapper.Get());
        step.unlockCount = i;
        // Steps count from 0 and are taken in order, so with two of three claimed, 0 and 1 bear
        // the mark and 2 shows its token.
        SetShown(step.token, i >= claimed);
        SetShown(step.takenMark, i < claimed);
        step.background->look = i < claimed ? group.look : "night";
        step.Object().SetActive(true);
        steps.emplace_back(step);
    }
    // Opens on the next step to take: with 1 of 3 claimed that is step 1, the second. With 3 of 3
    // there is no step 3, so the last one, 2, is shown again.
    UpdateUpgradeText(std::min(claimed, required - 1));
}

// Refill asks for this only when the talent can't be claimed. One that is reached and not complete
// must then lack tokens, which is how the second case is told from the third.
std::string TalentTreeNodeUpgradePopup::Hint(const TalentTreeNodeDrawer& node) const {
    const TalentChoice& choice = TalentTreeManager::Instance()->Choice();
    const bool isComplete = choice.GetStateType(node) == TalentTreeNodeStateType::Claimed;
    const char* hint = isComplete ? "complete" : choice.IsReached(node) ? "no_tokens" : "below";
    return LocalizationManager::GetLocalizedValueWithPrefix("menu.talents.hints", hint);
}

// The largest first.
void TalentTreeNodeUpgradePopup::ShowUpgrades(const TalentTreeNodeDrawer& node, int step) {
    for (SceneObject* old : statsUpgrades->Children()) Destroy(old);
    const CharacterConfig& character = *CharacterInventory::Instance()->CurrentConfig;
    // Looking at a later step counts all those up to it: with 1 claimed, step 2 gives reached 3.
    // Looking back at step 0 gives 1, the same as claimed, so nothing is taken off and no next
    // strength is shown.
    const int claimed = TalentTreeManager::Instance()->GetClaimedCount(node), reached = std::max(step + 1, claimed);
    // GetCurrentUpgrades takes a number of steps and sums them up, so the difference between step
    // + 1 and step is what this one brings alone.
    const auto upgrades = AttributesOf(node.GetCurrentUpgrades(step + 1) - node.GetCurrentUpgrades(step), node.Group());
    const sim::PlayerAttributes now = TalentTreeManager::Instance()->PlayerAttributes();
    // The sums in now already hold the claimed steps, so these are subtracted again before those
    // up to reached count.
    const sim::PlayerAttributes then = now + node.GetCurrentUpgrades(reached) - node.GetCurrentUpgrades(claimed);
    // The index i is shared by upgrades, sums and most, so all three must be made by AttributesOf
    // for the same group.
    const auto sums = AttributesOf(then, node.Group());
    const auto most = AttributesOf(character.GetGreatestPlayerAttributes(), node.Group());
    SetText(strengthText, std::to_string(StrengthOf(character, node.Group(), now)));
    SetShown(nextStrength, reached > claimed);
    SetText(nextStrengthText, std::to_string(StrengthOf(character, node.Group(), then)));
    // A multimap, since two attributes may gain the same and both need their row. Those that gain
    // nothing are left out, and losses come last.
    std::multimap<double, size_t, std::greater<>> largestFirst;
    for (size_t i = 0; i < upgrades.size(); ++i)
        if (upgrades[i].second != 0) largestFirst.emplace(upgrades[i].second, i);
    for (const auto& [value, i] : largestFirst) {
        CharacterInventoryAttributeRow& row = Instantiate(*attributeRow, statsUpgrades.Get());
        row.Object().SetActive(true);
        row.Initialise(node.Group(), upgrades[i].first, sums[i].second, value, most[i].second);
        row.baseAttributeValue->text = (value > 0 ? "+" : "") + ToUserString(value);
    }
}

void TalentTreeNodeUpgradePopup::UpdateUpgradeText(int step) {
    const TalentTreeManager& tree = *TalentTreeManager::Instance();
    const TalentTreeNodeDrawer& node = *tree.FindNode(currentSelectedNode);
    ShowUpgrades(node, step);
    // The step that Refill opens on bears no mark; only one picked besides it does. With 1 of 3
    // claimed, a click on step 2 marks it, and a click on step 1 clears the mark.
    const int next = std::min(tree.GetClaimedCount(node), node.TokensRequired() - 1);
    for (const auto& each : steps)
        if (each) SetShown(each->chosenMark, each->unlockCount == step && step != next);

    const CharacterConfig& character = *CharacterInventory::Instance()->CurrentConfig;
    std::string gifts =
        node.Empowerment.Enabled() ? node.Empowerment.GetEmpowermentDescription(character, node.Group()) : "";
    const auto& perks = character.CharacterAssetConfig()->perks;
    if (const auto found = perks.find(node.Guid); found != perks.end())
        for (const auto& perk : found->second)
            gifts += (gifts.empty() ? "" : "\n") +
                     LocalizationManager::GetLocalizedValueWithPrefix("perks", ToLower(perk.Guid), perk.Guid);
    // Gifts come with the last step only. For a talent of three steps that is step 2; at steps 0
    // and 1 the text is wrapped to say that they come at the end.
    const bool isLast = step + 1 == node.TokensRequired();
    SetShown(empowermentText, !gifts.empty());
    SetText(
        empowermentText, isLast ? gifts : LocalizationManager::FormatLocalizedValue("menu.talents.at_end", {gifts}));
    const std::string explanation = LocalizationManager::GetLocalizedValueWithPrefix("talents.about", node.Guid, "");
    SetShown(about, !explanation.empty());  // powers explain themselves
    SetText(about, explanation);
}

// It goes on with the next step, or else shows what has been learned until the player closes it.
void TalentTreeNodeUpgradePopup::OnUnlock() {
    TalentTreeManager& tree = *TalentTreeManager::Instance();
    const TalentTreeNodeDrawer& node = *tree.FindNode(currentSelectedNode);
    tree.ClaimNode(node);
    nodeEffectHelper->ShowEffect(tree.Choice().Claimed().IsFullyUnlocked(node));
    Refill();
    // Refill has already turned to the next step. If that can't be claimed, this goes back to the
    // one just learned: with 2 of 3 claimed and no tokens left, from step 2 to step 1.
    if (tree.Choice().GetStateType(node) != TalentTreeNodeStateType::CanClaim)
        UpdateUpgradeText(tree.GetClaimedCount(node) - 1);
}

void TalentTreeNodeUpgradePopup::UnclaimNode() {
    TalentTreeManager& tree = *TalentTreeManager::Instance();
    tree.UnclaimNode(*tree.FindNode(currentSelectedNode));
    Refill();
}

}  // namespace vorlan
