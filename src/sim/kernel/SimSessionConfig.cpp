/*
 * Decides whether the numbers of a session lie within the bounds by which a match can run.
 */
#include "sim/kernel/SimSessionConfig.h"

#include "sim/kernel/SimRelayMessages.h"

namespace vorlan::sim {

bool SimSessionConfig::IsPlayable() const {
    const auto isWithin = [](int32_t value, int32_t least, int32_t most) { return value >= least && value <= most; };
    // TicksPerSecond is checked before it is multiplied, so the product is at most 7200.
    return isWithin(PlayerCount, 0, MaxSeats) && isWithin(TicksPerSecond, 20, 120) &&
           isWithin(ChecksumInterval, 1, 60 * TicksPerSecond) && isWithin(InputDelay, 0, MaxTicksInMessage / 2) &&
           isWithin(MaxPredictedTicks, 1, MaxTicksInMessage / 2);  // all open inputs fit into a message
}

}  // namespace vorlan::sim
