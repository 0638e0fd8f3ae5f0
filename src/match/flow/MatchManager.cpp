#include "match/flow/MatchManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "sim/frame/Frame.h"

namespace vorlan {

VORLAN_COMPONENT(MatchManager, SimCallbacks, (), ())

void MatchManager::OnCreate() {
    if (instance) return Destroy(&Object());  // the first one stays
    instance = this;
    KeepAcrossScenes(Object());
}

bool MatchManager::IsAnActualMatch() const {
    return !currentRuntimeConfig || !currentRuntimeConfig->GameConfig.TutorialEnabled();
}

void MatchManager::OnGameStart(sim::SimGame& game) {
    loadedFromSnapshot = false;
    currentRuntimeConfig = static_cast<sim::Frame&>(game.Current()).RuntimeConfig();
}

void MatchManager::OnGameStartFromSnapshot(sim::SimGame& game, int) {
    loadedFromSnapshot = true;
    currentRuntimeConfig = static_cast<sim::Frame&>(game.Current()).RuntimeConfig();
}

}  // namespace vorlan
