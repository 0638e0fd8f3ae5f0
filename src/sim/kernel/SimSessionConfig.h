#pragma once

#include "base/Describe.h"

#include <cstdint>

namespace vorlan::sim {

inline constexpr int32_t MaxSeats = 20;  // of a match, with those who only watch

struct SimSessionConfig {
    int32_t PlayerCount = 1;  // seats, taken or not
    int32_t TicksPerSecond = 60;
    int32_t MaxPredictedTicks = 30;  // a client this far ahead waits
    int32_t InputDelay = 2;          // ticks between a press and its effect, online
    int32_t ChecksumInterval = 60;   // verified ticks from one comparison to the next
    bool ChecksumCrossPlatform = false;

    // Whether a match can run by these numbers. Another client may have chosen them.
    bool IsPlayable() const;
};
VORLAN_DESCRIBE(SimSessionConfig, (),
    (PlayerCount, TicksPerSecond, MaxPredictedTicks, InputDelay, ChecksumInterval, ChecksumCrossPlatform))

}  // namespace vorlan::sim
