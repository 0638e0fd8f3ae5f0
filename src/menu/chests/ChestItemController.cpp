/*
 * Swaps the closed picture of a chest for the opened one, and for a Jump replays the opened one's
 * AnimatedView, if it has one.
 */
#include "menu/chests/ChestItemController.h"

#include "engine/objects/AuthoredType.h"
#include "ui/AnimatedView.h"

namespace vorlan {

VORLAN_COMPONENT(
    ChestItemController, Component, (waitTimeForOpeningChest, nextItemAnimationStateWaitTime, closed, opened), ())

void ChestItemController::Open() const {
    closed->SetActive(false);
    opened->SetActive(true);
}

void ChestItemController::Jump() const {
    if (auto* view = opened->GetComponent<AnimatedView>()) view->OnShow();
}

}  // namespace vorlan
