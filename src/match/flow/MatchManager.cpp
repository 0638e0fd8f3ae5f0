#include "match/flow/MatchManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/SimRunner.h"
#include "rooms/properties/PhotonExtensionMethods.h"
#include "sim/frame/Frame.h"

namespace vorlan {

VORLAN_COMPONENT(MatchManager, SimCallbacks, (), ())

void MatchManager::OnCreate() {
    if (instance) return Destroy(&Object());  // the first one stays
    instance = this;
    KeepAcrossScenes(Object());
}

bool MatchManager::IsMatchManagerControlledRoom() {
    const RoomTypes type = PhotonExtensionMethods::GetRoomType(PhotonExtensionMethods::Realtime().CurrentRoom());
    return type == RoomTypes::QuickMatch || type == RoomTypes::RankedMatch;
}

bool MatchManager::IsAnActualMatch() const {
    if (IsMatchManagerControlledRoom() && !mainGameStarted) return false;
    return !currentRuntimeConfig || !currentRuntimeConfig->GameConfig.TutorialEnabled();
}

void MatchManager::StartRematch() {
    const SimRunner* runner = SimRunner::Default();
    if (!runner || !currentRuntimeConfig || runner->Parameters().Connection) return;
    PhotonExtensionMethods::SetRematch(PhotonExtensionMethods::Realtime().LocalPlayer(), false);
    SimStartParameters again = runner->Parameters();
    again.RuntimeConfig = *currentRuntimeConfig;
    ++again.RuntimeConfig.Seed;
    SimRunner::StartGame(std::move(again));
}

void MatchManager::OnGameStart(sim::SimGame& game) {
    loadedFromSnapshot = false;
    currentRuntimeConfig = static_cast<sim::Frame&>(game.Current()).RuntimeConfig();
}

void MatchManager::OnGameStartFromSnapshot(sim::SimGame& game, int) {
    loadedFromSnapshot = true;
    mainGameStarted = IsMatchManagerControlledRoom();
    currentRuntimeConfig = static_cast<sim::Frame&>(game.Current()).RuntimeConfig();
}

}  // namespace vorlan
