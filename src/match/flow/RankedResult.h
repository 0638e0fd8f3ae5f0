#pragma once

#include "services/accounts/RankedConfig.h"
#include "services/rooms/RankedRoomScore.h"

#include <map>
#include <vector>

namespace vorlan {

// The average ratings of a team, as the master of the room has published them.
struct RankedRoomRating {
    int32_t teamId = 0;
    int32_t rating = 0;
    int32_t characterRating = 0;

    int CalculatedRating() const { return CalculateMatchMakingRating(rating, characterRating); }
};
VORLAN_DESCRIBE(RankedRoomRating, (), (teamId, rating, characterRating))

struct RankedRoomRatings {
    std::vector<RankedRoomRating> properties;

    std::map<int, int> Ratings() const;  // by team
};
VORLAN_DESCRIBE(RankedRoomRatings, (), (properties))

// What each of the two teams of a ranked match has to win.
struct RankedResult {
    explicit RankedResult(std::map<int, int> teamRatings, const RankedConfig& config = {});

    std::map<int, int> eloRewards;  // what a team gains if it wins
};

}  // namespace vorlan
