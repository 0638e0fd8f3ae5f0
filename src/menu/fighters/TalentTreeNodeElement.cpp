/*
 * Paints one talent of the tree from the choice it is given, in one of several states between far
 * away and complete, and opens the upgrade popup for it on a click.
 */
#include "menu/fighters/TalentTreeNodeElement.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "menu/fighters/TalentTreeManager.h"
#include "menu/fighters/TalentTreeNodeUpgradePopup.h"
#include "ui/Hop.h"

namespace vorlan {

VORLAN_COMPONENT(TalentTreeNodeElement, Component,
    (background, head, icon, nodeClaimedAmount, nodeName, nodeEffectHelper, disabledColor, size, distantSize,
        lockedMark),
    (OnNodeClick))

void TalentTreeNodeElement::Show(const TalentChoice& choice, const std::string& groupsLook) {
    const TalentTreeNodeDrawer& node = *TalentTreeManager::Instance()->FindNode(Guid);
    const int claimed = choice.Claimed().GetClaimedCount(Guid);
    const bool canClaim = choice.GetStateType(node) == TalentTreeNodeStateType::CanClaim;
    // A talent at 0/3 that is reached but can't be claimed is dim and keeps its full size.
    // Unreached it is distant too, and shrinks to a bare step unless it brings a power, which
    // keeps its name and edge.
    const bool isDim = !canClaim && claimed == 0, isDistant = isDim && !choice.IsReached(node);
    const bool isStep = isDistant && !node.Empowerment.Enabled();
    background->look = canClaim ? "gold" : isDim ? "night" : groupsLook;
    background->hasEdge = background->hasShadow = !isStep;
    if (auto* hop = icon->Object().GetComponent<Hop>()) hop->SetEnabled(canClaim);
    icon->colour = nodeClaimedAmount->colour = nodeName->colour = isDim ? disabledColor : glm::vec4(1);
    // Remembered on the first call only, before the next line can move the head; later the middle
    // of a step would be taken for its authored place.
    if (!placeOfHead) placeOfHead = head->anchoredPosition;
    head->anchoredPosition = isStep ? glm::vec3(distantSize.x / 2, -distantSize.y / 2, 0) : *placeOfHead;
    SetShown(nodeName, !isStep);
    SetShown(lockedMark, isDistant);
    Object().GetRectangle()->sizeDelta = isDistant ? distantSize : size;
    // Runs only for talents that are begun and not complete: at 1/3 and 2/3, but not at 0/3 or
    // 3/3.
    SetShown(nodeEffectHelper->activeFX, claimed > 0 && claimed < node.TokensRequired());
    nodeClaimedAmount->text = std::to_string(claimed) + "/" + std::to_string(node.TokensRequired());
}

void TalentTreeNodeElement::OnNodeClick() { TalentTreeManager::Instance()->upgradePopup->ShowUpgradePopup(Guid); }

}  // namespace vorlan
