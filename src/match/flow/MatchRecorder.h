#pragma once

#include "match/flow/SimCallbacks.h"

#include <filesystem>

namespace vorlan {

// Keeps the matches that are played in files, to be watched again. Neither lessons nor what is played while others are awaited.
class MatchRecorder : public SimCallbacks {
public:
    // The first match goes into that file, the next ones into NAME-2, NAME-3 and so on beside it.
    static void KeepIn(const std::filesystem::path& file);

private:
    void OnGameStart(sim::SimGame& game) override;
    void OnGameStartFromSnapshot(sim::SimGame& game, int) override { OnGameStart(game); }
    void OnGameDestroyed(sim::SimGame& game) override;
    void OnQuit() override;  // in the middle of a match
    void Keep(const sim::SimReplay& match);

    std::filesystem::path first;
    int kept = 0;
};

}  // namespace vorlan
