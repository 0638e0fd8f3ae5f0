#include "menu/fighters/TalentTreeNodeElement.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "menu/fighters/TalentTreeManager.h"
#include "menu/fighters/TalentTreeNodeUpgradePopup.h"
#include "ui/Hop.h"

namespace vorlan {

VORLAN_COMPONENT(TalentTreeNodeElement, Component,
    (background, icon, nodeClaimedAmount, nodeName, claimEffect, effectSeconds, disabledColor, size, distantSize,
        lockedMark),
    (OnNodeClick))

void TalentTreeNodeElement::Show(TalentTreeNodeStateType state, int claimed, const std::string& groupsLook) {
    const TalentTreeNodeDrawer& node = *TalentTreeManager::Instance()->FindNode(Guid);
    const bool canClaim = state == TalentTreeNodeStateType::CanClaim, isDim = !canClaim && claimed == 0;
    background->look = canClaim ? "gold" : isDim ? "night" : groupsLook;
    if (auto* hop = icon->Object().GetComponent<Hop>()) hop->SetEnabled(canClaim);
    icon->colour = nodeClaimedAmount->colour = nodeName->colour = isDim ? disabledColor : glm::vec4(1);
    SetShown(nodeName, !isDim || node.Empowerment.Enabled());
    SetShown(nodeClaimedAmount, !isDim);
    SetShown(lockedMark, isDim);
    Object().GetRectangle()->sizeDelta = isDim ? distantSize : size;
    nodeClaimedAmount->text = std::to_string(claimed) + "/" + std::to_string(node.TokensRequired());
}

void TalentTreeNodeElement::ShowEffect() {
    StopRoutine(effect);
    effect = StartRoutine(CRShowEffect());
}

Routine TalentTreeNodeElement::CRShowEffect() {
    SetShown(claimEffect, false);
    SetShown(claimEffect, true);
    co_await Seconds(effectSeconds);
    SetShown(claimEffect, false);
}

void TalentTreeNodeElement::OnNodeClick() { TalentTreeManager::Instance()->upgradePopup->ShowUpgradePopup(Guid); }

}  // namespace vorlan
