#include "match/view/ArenaManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "sim/frame/Events.h"

namespace vorlan {

VORLAN_COMPONENT(ArenaManager, SimCallbacks,
    (bankAudioManager, bankEndGameAudioManager, onGameEndedCameraPosition, gameEndedCharacterScaling,
        onGameEndedObjectsToHide),
    ())

void ArenaManager::OnStart() {
    gameEnded = sim::EventGameEnded::OnRaised.Add([this](const sim::EventGameEnded&) { EndGame(); });
}

void ArenaManager::BeginGame() {
    for (const auto& object : onGameEndedObjectsToHide) {
        if (object) object->SetActive(true);
    }
    if (bankEndGameAudioManager) bankEndGameAudioManager->Stop();
    if (bankAudioManager && !bankAudioManager->IsPlaying()) bankAudioManager->Play();
}

void ArenaManager::EndGame() {
    for (const auto& object : onGameEndedObjectsToHide) {
        if (object) object->SetActive(false);
    }
    if (bankAudioManager) bankAudioManager->Stop();
    if (bankEndGameAudioManager) bankEndGameAudioManager->Play();
}

}  // namespace vorlan
