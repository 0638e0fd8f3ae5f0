#include "menu/fighters/TalentTreeNodeUpgradePopup.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/TalentTreeManager.h"
#include "sim/records/PlayerAttributeSums.h"
#include "ui/AnimatedView.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

namespace vorlan {

VORLAN_COMPONENT(TalentTreeNodeUpgradeElement, Component, (background, token, takenMark, chosenMark), (OnClick))
VORLAN_COMPONENT(TalentTreeNodeUpgradePopup, Component,
    (upgradeTypeText, nodeNameText, nodeBackground, nodeIcon, tokensLeftText, statsUpgradeText, empowermentText, about,
        unlockButton, unclaimButton, hint, nodeWrapper, nodeElement),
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
    SetText(tokensLeftText, std::to_string(tree.Choice().TokensLeft()));
    const bool canUnclaim = tree.Choice().CanUnclaim(node);
    SetShown(unlockButton, canClaim);
    SetShown(unclaimButton, canUnclaim);
    SetText(hint, canClaim || canUnclaim ? "" : Hint(node));
    for (const auto& old : steps)
        if (old) Destroy(&old->Object());
    steps.clear();
    for (int i = 0; i < required; ++i) {
        TalentTreeNodeUpgradeElement& step = Instantiate(*nodeElement, nodeWrapper.Get());
        step.unlockCount = i;
        SetShown(step.token, i >= claimed);
        SetShown(step.takenMark, i < claimed);
        step.background->look = i < claimed ? group.look : i == claimed && canClaim ? "gold" : "night";
        step.Object().SetActive(true);
        steps.emplace_back(step);
    }
    UpdateUpgradeText(std::min(claimed, required - 1));
}

std::string TalentTreeNodeUpgradePopup::Hint(const TalentTreeNodeDrawer& node) const {
    const TalentChoice& choice = TalentTreeManager::Instance()->Choice();
    const bool isComplete = choice.GetStateType(node) == TalentTreeNodeStateType::Claimed;
    return LocalizationManager::GetLocalizedValueWithPrefix("menu.talents.hints", isComplete ? "complete"
                                                                                  : choice.TokensLeft() == 0
                                                                                      ? "no_tokens"
                                                                                      : "below");
}

void TalentTreeNodeUpgradePopup::UpdateUpgradeText(int step) {
    const TalentTreeManager& tree = *TalentTreeManager::Instance();
    const TalentTreeNodeDrawer& node = *tree.FindNode(currentSelectedNode);
    const std::string prefix = tree.attributesMlsPrefix + "." + ToLower(EnumName(node.Group()));
    std::multimap<double, std::string, std::greater<>> largestFirst;
    for (const auto& [key, value] :
        AttributesOf(node.GetCurrentUpgrades(step + 1) - node.GetCurrentUpgrades(step), node.Group()))
        largestFirst.emplace(value, key);
    std::string text;
    for (const auto& [value, key] : largestFirst) {
        if (value == 0) continue;
        if (!text.empty()) text += "\n";
        text += Format(value > 0 ? "<color=green>{0} + {1}</color>" : "<color=red>{0} - {1}</color>",
            {LocalizationManager::GetLocalizedValueWithPrefix(prefix, key, key), ToGeneralText(std::abs(value))});
    }
    SetText(statsUpgradeText, text);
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
    const bool isLast = step + 1 == node.TokensRequired();
    SetShown(empowermentText, !gifts.empty());
    SetText(empowermentText,
        isLast ? gifts : Format(LocalizationManager::GetLocalizedValue("menu.talents.at_end"), {gifts}));
    SetText(about, LocalizationManager::GetLocalizedValueWithPrefix("talents.about", node.Guid, ""));
}

// As long as there is more to have, the player stays for it.
void TalentTreeNodeUpgradePopup::OnUnlock() {
    TalentTreeManager& tree = *TalentTreeManager::Instance();
    const TalentTreeNodeDrawer& node = *tree.FindNode(currentSelectedNode);
    tree.ClaimNode(node);
    if (tree.Choice().GetStateType(node) == TalentTreeNodeStateType::CanClaim) Refill();
    else AnimatedView::Switch(&Object(), nullptr);
}

void TalentTreeNodeUpgradePopup::UnclaimNode() {
    TalentTreeManager& tree = *TalentTreeManager::Instance();
    tree.UnclaimNode(*tree.FindNode(currentSelectedNode));
    Refill();
}

}  // namespace vorlan
