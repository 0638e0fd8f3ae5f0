/*
 * Shows the player list and countdown in a quick match room and the ratings in a ranked one,
 * chosen whenever the component is enabled, so the room must be known by then.
 */
#include "match/flow/PreGameHudController.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/MatchManager.h"

namespace vorlan {

VORLAN_COMPONENT(PreGameHudController, Component, (playersInRoom, countdown, eloRatingWrapper, eloRatingText), ())

void PreGameHudController::OnEnable() {
    for (const auto& part : {playersInRoom, countdown}) SetShown(part, MatchManager::IsQuickMatchRoom());
    SetShown(eloRatingWrapper, MatchManager::IsRankedRoom());
}

}  // namespace vorlan
