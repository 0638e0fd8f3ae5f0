#pragma once

#include "match/flow/SimCallbacks.h"
#include "match/flow/SimRunner.h"
#include "sim/content/MatchRequest.h"

namespace vorlan {

// Brings an arena to life by itself: starts a match at this device against bots, and the next one when it is over.
class LocalMatch : public SimCallbacks {
public:
    // What is played. Whoever starts the game may ask for something else before the scene is loaded.
    static inline sim::MatchRequest Request;
    // A match that is watched in place of it. At its end it stands still.
    static inline std::optional<SimStartParameters> Recorded;

    float pauseBetweenMatches = 4;  // seconds in which the winner enjoys it

    void PlayNext();

private:
    void OnStart() override;
    void OnGameStart(sim::SimGame& game) override;
    void StartMatch();
    Routine CRStartGame(SimStartParameters start);
    Routine CRNextMatch();

    sim::MatchSetup setup;
    RoutineHandle loading, nextMatch;
};

}  // namespace vorlan
