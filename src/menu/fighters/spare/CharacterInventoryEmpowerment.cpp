/*
 * Shows the greatest power of each of three talent groups, dimmed until it is applied, and
 * celebrates one that has just been gained. The list listens to ChoiceChanged and lets each entry
 * fill itself in from the fighter's tree and the applied claims. It learns which powers are new
 * from newPowers, which ClaimNode fills and a celebration empties.
 */
#include "menu/fighters/spare/CharacterInventoryEmpowerment.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"

#include <algorithm>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(
    CharacterInventoryEmpowerment, Component, (empowermentBackground, empowermentIcon, empowermentText, animator), ())
VORLAN_COMPONENT(CharacterInventoryEmpowerments, Component,
    (scrollRect, attackEmpowerment, agilityEmpowerment, defenceEmpowerment, empowermentDisabledColor,
        empowermentUnlockAudio),
    ())

// A talent without any power where the group has none.
static TalentTreeNodeDrawer GreatestPower(const CharacterConfig& fighter, sim::TalentTreeGroupType group) {
    const CharacterAssetConfig* assets = fighter.CharacterAssetConfig();
    const TalentTreeCharacterNodeManager* tree = assets ? assets->talentTree.Get() : nullptr;
    TalentTreeNodeDrawer greatest;
    if (!tree) return greatest;
    // Only a higher level replaces the one found so far, so the first of two equal powers stays.
    for (const TalentTreeNodeDrawer& node : tree->GetNodesByType(group)->Nodes)
        if (node.Empowerment.Level > greatest.Empowerment.Level) greatest = node;
    return greatest;
}

bool CharacterInventoryEmpowerment::Initialise(
    const CharacterConfig& fighter, sim::TalentTreeGroupType group, glm::vec4 disabledColor) {
    const TalentTreeNodeDrawer node = GreatestPower(fighter, group);
    // A group without a power counts as unlocked and isn't dimmed. Otherwise the applied claims
    // decide, so a power that is only chosen stays dim.
    const bool isUnlocked =
        !node.Empowerment.Enabled() || TalentTreeManager::Instance()->Choice().Applied().IsFullyUnlocked(node);
    SetShown(empowermentIcon, node.Empowerment.Icon.Get() != nullptr);
    if (empowermentIcon) empowermentIcon->sprite = node.Empowerment.Icon;
    SetText(empowermentText, node.Empowerment.GetEmpowermentName(fighter, group));
    for (Graphic* part : {empowermentBackground.Get(), static_cast<Graphic*>(empowermentIcon.Get()),
             static_cast<Graphic*>(empowermentText.Get())})
        if (part) part->colour = isUnlocked ? glm::vec4(1) : disabledColor;
    return isUnlocked;
}

// Hidden with its panel, so that an old celebration isn't there when it opens again.
void CharacterInventoryEmpowerment::OnDisable() { SetShown(animator, false); }

void CharacterInventoryEmpowerments::OnEnable() {
    news = TalentTreeManager::Instance()->ChoiceChanged.Add([this] { Initialise(); });
    Initialise();
}

void CharacterInventoryEmpowerments::Initialise() {
    using enum sim::TalentTreeGroupType;
    const CharacterConfig& fighter = *CharacterInventory::Instance()->CurrentConfig;
    auto& newPowers = TalentTreeManager::Instance()->newPowers;
    for (const auto& [group, power] : {std::pair(Attack, attackEmpowerment), std::pair(Agility, agilityEmpowerment),
             std::pair(Defence, defenceEmpowerment)}) {
        // Initialise stands first in the condition because it also paints the entry: with the two
        // tests swapped, groups without a new power would no longer be refreshed.
        if (!power->Initialise(fighter, group, empowermentDisabledColor) || !newPowers.contains(group)) continue;
        Celebrate(*power, group);
        // Ends the search for this round: the remaining groups are still painted, but find
        // newPowers empty, so there is one celebration at a time.
        newPowers.clear();
    }
}

void CharacterInventoryEmpowerments::Celebrate(
    const CharacterInventoryEmpowerment& power, sim::TalentTreeGroupType group) const {
    using enum sim::TalentTreeGroupType;
    if (scrollRect) scrollRect->ScrollToY(group == Attack ? 1 : group == Defence ? 0.5f : 0);
    SetShown(power.animator, false);  // it may still be there from another one
    SetShown(power.animator, true);
    if (!empowermentUnlockAudio.empty()) VorlanManager::PlayAudio(empowermentUnlockAudio, this);
}

}  // namespace vorlan
