#pragma once

#include "sim/kernel/SimSessionConfig.h"

#include <vector>

namespace vorlan {

// How a match of the room begins: the master offers it, and everybody plays exactly that.
struct MatchOffer {
    std::vector<uint8_t> RuntimeConfig;
    sim::SimSessionConfig Session;
    int32_t BotCount = 0;      // among the fighters, beside the players
    uint64_t ContentHash = 0;  // of the simulation's content; who has another can't take part
};
VORLAN_DESCRIBE(MatchOffer, (), (RuntimeConfig, Session, BotCount, ContentHash))

// A member's place in the running match.
struct MatchPlace {
    int32_t Seat = 0;
    int32_t ClosedTick = 0;  // above 0 the match runs already: it is entered with a snapshot of another member's
};
VORLAN_DESCRIBE(MatchPlace, (), (Seat, ClosedTick))

}  // namespace vorlan
