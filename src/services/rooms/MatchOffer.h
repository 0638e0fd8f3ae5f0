#pragma once

#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimSessionConfig.h"

#include <vector>

namespace vorlan {

inline constexpr int SecondsToGather = 5;  // that two strangers in a quick room wait for more

// How a match of the room begins: everybody plays exactly that.
struct MatchOffer {
    std::vector<uint8_t> RuntimeConfig;
    sim::SimSessionConfig Session;
    int32_t BotCount = 0;  // among the fighters, beside the players
    // The frame from which it goes on, as a snapshot travels; none at its beginning. Only developers see such matches.
    sim::Newer<std::vector<std::vector<uint8_t>>> Start{};
};
VORLAN_DESCRIBE(MatchOffer, (), (RuntimeConfig, Session, BotCount, Start))

// A member's place in the running match.
struct MatchPlace {
    int32_t Seat = 0;
    int32_t ClosedTick = 0;  // above 0 the match runs already: it is entered with a snapshot of another member's
};
VORLAN_DESCRIBE(MatchPlace, (), (Seat, ClosedTick))

}  // namespace vorlan
