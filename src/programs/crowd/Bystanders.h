#pragma once

#include "programs/crowd/Entrance.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

namespace vorlan {

constexpr double SecondsBetweenSearches = 0.6;  // as fast as the service hears one player

// Honest players beside whatever others do to the server: pairs of strangers who fight for their ratings, somebody who only
// looks for a match, and somebody who returns into his. They notice how long the server lets them wait.
class Bystanders {
public:
    Bystanders(const Entrance& entrance, int duels);

    struct Experience {
        double Tick99 = 0;              // ms that 99 % of the ticks come at most after they were due on the screen
        double TicksPerSecond = 0;      // that have come to each who fights
        double LongestSearch = 0;       // s until an answer came
        double LongestReturn = 0;       // s until the frame of his match came
        double KilobytesPerSecond = 0;  // that the one who searches hears
    };
    Experience TakeExperience();             // since it was taken last
    void CrashGame() { needsFrame = true; }  // of the one who returns

private:
    void Live(const std::stop_token& stop, const Entrance& entrance, const std::vector<std::string>& players);

    const int fighters;
    std::mutex mutex;  // for what follows
    std::vector<double> delays;
    double longestSearch = 0, longestReturn = 0;
    std::atomic<bool> needsFrame = false;
    std::atomic<size_t> heardBytes = 0;
    std::chrono::steady_clock::time_point takenTime = std::chrono::steady_clock::now();
    std::jthread thread;
};

}  // namespace vorlan
