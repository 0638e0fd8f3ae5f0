#include "match/flow/PreGameHudController.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/MatchManager.h"

namespace vorlan {

VORLAN_COMPONENT(PreGameHudController, Component, (playersInRoom, countdown, eloRatingWrapper, eloRatingText), ())

void PreGameHudController::OnEnable() {
    for (const auto& part : {playersInRoom, countdown}) {
        if (part) part->SetActive(MatchManager::IsQuickMatchRoom());
    }
    if (eloRatingWrapper) eloRatingWrapper->SetActive(MatchManager::IsRankedRoom());
}

}  // namespace vorlan
