#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <map>
#include <vector>

namespace vorlan {

// What a ranked match does to ratings.
struct RankedConfig {
    int32_t EloBaseValue = 32;          // how much one match can change
    int32_t EloProbabilityRange = 400;  // a lead that makes a win ten times as likely as a loss
};
VORLAN_DESCRIBE(RankedConfig, (), (EloBaseValue, EloProbabilityRange))

// The average ratings of a team, as the master of the room has published them.
struct RankedRoomRating {
    int32_t teamId = 0;
    int32_t rating = 0;
    int32_t characterRating = 0;

    int CalculatedRating() const;  // a player who is better than his fighter counts for a little more than that one
};
VORLAN_DESCRIBE(RankedRoomRating, (), (teamId, rating, characterRating))

struct RankedRoomRatings {
    std::vector<RankedRoomRating> properties;

    std::map<int, int> Ratings() const;  // by team
};
VORLAN_DESCRIBE(RankedRoomRatings, (), (properties))

// How the match ended for a team.
struct RankedRoomScore {
    int32_t teamId = 0;
    bool hasWon = false;
};
VORLAN_DESCRIBE(RankedRoomScore, (), (teamId, hasWon))

// What each of the two teams of a ranked match has to win.
struct RankedResult {
    explicit RankedResult(std::map<int, int> ratings, const RankedConfig& config = {});

    std::map<int, int> teamRatings;
    std::map<int, int> eloRewards;  // what a team gains if it wins

    // That the second of two ratings beats the first.
    static float Probability(float rating1, float rating2, const RankedConfig& config);
};

}  // namespace vorlan
