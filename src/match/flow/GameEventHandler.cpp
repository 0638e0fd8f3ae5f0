#include "match/flow/GameEventHandler.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"

namespace vorlan {

VORLAN_COMPONENT(GameEventHandler, SimCallbacks, (), ())

// Earlier than those who show how it ended.
void GameEventHandler::OnCreate() {
    gameEnded = sim::EventGameEnded::OnRaised.Add([this](const sim::EventGameEnded& event) { OnGameEnded(event); });
}

void GameEventHandler::BeginGame() {
    if (auto* manager = GameManager::Instance()) manager->gameEnded = false;
    if (auto* match = MatchManager::Instance()) {
        match->scoresCalculated = false;
        match->gameRunning = true;
    }
}

void GameEventHandler::OnGameEnded(const sim::EventGameEnded& event) {
    if (auto* manager = GameManager::Instance()) {
        manager->hasWon = GameManager::LocalPlayerHasWon(event);
        manager->gameEnded = true;
    }
    if (auto* match = MatchManager::Instance()) {
        match->gameRunning = false;
        match->mainGameStarted = false;
    }
}

}  // namespace vorlan
