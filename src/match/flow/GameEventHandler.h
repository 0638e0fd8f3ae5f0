#pragma once

#include "match/flow/GameEndData.h"
#include "match/flow/SimCallbacks.h"
#include "sim/frame/Events.h"

namespace vorlan {

// Keeps the books of the match: what is noted when it begins, and what everybody gets when it ends.
class GameEventHandler : public SimCallbacks {
public:
    // A ranked match pays once it is judged. Who doesn't stay for that, or whose game dies, gets it when he is back.
    static void AskForLateReward();
    // Whoever is out and leaves a match that goes on has lost it, and gets at once what that brings.
    static void OnLeaving();

private:
    void OnCreate() override;
    void OnGameStart(sim::SimGame&) override { BeginGame(); }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override;
    void BeginGame();
    Routine CRTellEnd();
    void OnGameStarted();
    static void OnFighterLost();
    void OnGameEnded(const sim::EventGameEnded& event);
    Routine CRSendPreMatchEvent();

    static void CloseRoom(const sim::EventGameEnded& event);
    static void GrantExperience(bool hasWon, bool isShown);
    static void GrantMatchRewards(bool hasWon);
    static void CountMatch(bool hasWon);
    void DrawArena();
    void DrawRandomBots();
    Routine CRCalculateScores(bool hasWon, bool isRewardDue);

    Subscription gameStarted, fighterLost, gameEnded;
};

}  // namespace vorlan
