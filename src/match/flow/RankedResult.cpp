/*
 * Turns the published ratings of two teams into what each would gain by winning.
 */
#include "match/flow/RankedResult.h"

#include "base/Log.h"

namespace vorlan {

std::map<int, int> RankedRoomRatings::Ratings() const {
    std::map<int, int> ratings;
    // If a teamId occurs twice the first entry counts, as emplace leaves an existing key alone.
    for (const RankedRoomRating& team : properties) ratings.emplace(team.teamId, team.CalculatedRating());
    return ratings;
}

RankedResult::RankedResult(std::map<int, int> teamRatings, const RankedConfig& config) {
    // A team missing from the map is rated 0, which operator[] puts in.
    for (int team : {0, 1}) eloRewards[team] = EloReward(teamRatings[team], teamRatings[1 - team], config);
    LogInfo("ELO rewards for team 0 = {0} and team 1 = {1}", eloRewards[0], eloRewards[1]);
}

}  // namespace vorlan
