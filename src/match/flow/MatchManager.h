#pragma once

#include "match/flow/SimCallbacks.h"
#include "sim/frame/RuntimeConfig.h"

#include <optional>

namespace vorlan {

// Brings one match after another to life and remembers what kind of match it is. The first instance lives across all
// scenes.
class MatchManager : public SimCallbacks {
public:
    static MatchManager* Instance() { return instance.Get(); }

    bool gameRunning = false;      // the match itself, not what players do while they wait for others
    bool mainGameStarted = false;  // the match for which a quick or ranked room was filled
    bool isRankedMatch = false;
    bool rankedEloGrant = false;      // the result of this match changes the player's rating
    bool scoresCalculated = false;    // and has done so
    bool loadedFromSnapshot = false;  // the player came while the match ran

    std::optional<sim::RuntimeConfig> currentRuntimeConfig;  // of the last match that was started

    // A quick or ranked one, in which players fight for fun until it is full.
    static bool IsMatchManagerControlledRoom();
    bool IsAnActualMatch() const;  // neither a lesson nor the time before a match

    void StartRematch();  // the same match again, with the bots as they are set up now

private:
    void OnCreate() override;
    void OnGameStart(sim::SimGame& game) override;
    void OnGameStartFromSnapshot(sim::SimGame& game, int tick) override;

    static inline Ref<MatchManager> instance;
};

}  // namespace vorlan
