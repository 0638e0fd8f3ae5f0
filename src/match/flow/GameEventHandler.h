#pragma once

#include "match/flow/GameEndData.h"
#include "match/flow/SimCallbacks.h"
#include "services/accounts/ServerFunctions.h"
#include "sim/frame/Events.h"

namespace vorlan {

// Keeps the books of the match: what is noted when it begins, and what everybody gets when it ends.
class GameEventHandler : public SimCallbacks {
public:
    static std::string WhyNothing(accounts::MatchRewardLimit limit);  // came of a match

private:
    void OnCreate() override;
    void OnGameStart(sim::SimGame&) override { BeginGame(); }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override;
    void BeginGame();
    Routine CRTellEnd();
    void OnGameStarted();
    static void OnFighterLost();
    void OnGameEnded();
    Routine CRSendPreMatchEvent();

    static void GrantExperience(const GameEndData& end);
    static void GrantMatchRewards(const GameEndData& end);
    void DrawRandomBots();
    Routine CRCalculateScores();

    Subscription gameStarted, fighterLost, gameEnded;
};

}  // namespace vorlan
