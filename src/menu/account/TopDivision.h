#pragma once

#include "player/account/LeaderboardData.h"

namespace vorlan {

// Players above the last rating that has a name are called by their place. Tells the division where it is such a one,
// and nothing once the leaderboard holds another rating: places of earlier seasons aren't known.
void FindTopDivision(const std::string& playFabId, int rating, std::function<void(const LeaderboardDivision&)> found);

}  // namespace vorlan
