#pragma once

#include "services/rooms/MatchOffer.h"
#include "sim/kernel/SimConnection.h"
#include "sim/kernel/SimRelayLink.h"

#include <random>

namespace vorlan {

// What a stranger does in a match that he has made for this alone, with as many ticks and seats as there may be.
class MatchPest {
public:
    static constexpr int Seats = sim::MaxSeats - 2;
    static MatchOffer Offer();

    MatchPest(sim::SimConnection& line, const MatchPlace& place);

    void Fight(double now, bool lies = false);  // with a stick that never rests, and maybe with false checksums
    void Deny(double now);                      // that the newest ticks have arrived

private:
    sim::SimSeatInput Press();

    sim::SimConnection& line;
    sim::SimRelayLink link;
    std::minstd_rand random;
    sim::SimTickChecksum lie;
    double updatedTime = 0;
    double sentTime = 0;
    std::optional<double> startTime;  // of the match
};

}  // namespace vorlan
