#pragma once

#include <chrono>

namespace vorlan {

// When frames begin. If each counted from when the last one did, the little that sleeping takes longer would add up until the
// display misses one.
class FramePace {
public:
    using Clock = std::chrono::steady_clock;

    // To be asked when a frame has gone to the display, with how many a second are wanted. After a long one, and where the
    // display is about as fast, the next begins at once.
    Clock::time_point NextFrame(Clock::time_point now, int rate) {
        due += Clock::duration(std::chrono::seconds(1)) / rate;
        if (due < now + std::chrono::milliseconds(1)) due = now;
        return due;
    }

private:
    Clock::time_point due;
};

}  // namespace vorlan
