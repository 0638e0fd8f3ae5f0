#pragma once

#include "match/flow/SimCallbacks.h"
#include "sim/frame/Events.h"

namespace vorlan {

// Keeps the books of the match: what is noted when it begins and when it ends.
class GameEventHandler : public SimCallbacks {
private:
    void OnCreate() override;
    void OnGameStart(sim::SimGame&) override { BeginGame(); }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override { BeginGame(); }
    void BeginGame();
    void OnGameStarted();
    void OnGameEnded(const sim::EventGameEnded& event);
    Routine CRSendPreMatchEvent();

    Subscription gameStarted, gameEnded;
};

}  // namespace vorlan
