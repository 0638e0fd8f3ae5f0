#include "match/flow/GameEventHandler.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "sim/tuning/GameData.h"

namespace vorlan {

VORLAN_COMPONENT(GameEventHandler, SimCallbacks, (), ())

// Earlier than those who show how it ended.
void GameEventHandler::OnCreate() {
    gameStarted = sim::EventGameStarted::OnRaised.Add([this](const sim::EventGameStarted&) { OnGameStarted(); });
    gameEnded = sim::EventGameEnded::OnRaised.Add([this](const sim::EventGameEnded& event) { OnGameEnded(event); });
}

void GameEventHandler::BeginGame() {
    if (auto* manager = GameManager::Instance()) manager->ForgetLastMatch();
    if (auto* match = MatchManager::Instance()) {
        match->scoresCalculated = false;
        if (!MatchManager::IsMatchManagerControlledRoom() || match->mainGameStarted) match->gameRunning = true;
    }
}

void GameEventHandler::OnGameStarted() {
    if (auto* match = MatchManager::Instance()) match->rankedEloGrant = match->isRankedMatch && match->mainGameStarted;
    StartRoutine(CRSendPreMatchEvent());
}

Routine GameEventHandler::CRSendPreMatchEvent() {
    const sim::GameData* data = GameManager::CurrentRuntimeConfig().GameData.Instance();
    co_await Seconds(data ? data->GeneralGameData.CountdownTime.ToFloat() : 0);
    if (auto* manager = GameManager::Instance()) manager->SendPreMatchEvent();
}

void GameEventHandler::OnGameEnded(const sim::EventGameEnded& event) {
    auto* manager = GameManager::Instance();
    if (manager) {
        manager->hasWon = GameManager::LocalPlayerHasWon(event);
        manager->CreateStatisticValues();
        manager->gameEnded = true;
    }
    if (auto* match = MatchManager::Instance()) {
        match->gameRunning = false;
        match->mainGameStarted = false;
    }
    if (manager) manager->SendAfterMatchEvent();
}

}  // namespace vorlan
