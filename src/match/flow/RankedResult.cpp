#include "match/flow/RankedResult.h"

#include "base/Log.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

int RankedRoomRating::CalculatedRating() const {
    const double lead = std::max(double(rating) - characterRating, 0.0);
    return characterRating + int(5 * std::sqrt(lead));
}

std::map<int, int> RankedRoomRatings::Ratings() const {
    std::map<int, int> ratings;
    for (const RankedRoomRating& team : properties) ratings.emplace(team.teamId, team.CalculatedRating());
    return ratings;
}

// In single precision and rounded to the even neighbour, so that all clients agree.
RankedResult::RankedResult(std::map<int, int> ratings, const RankedConfig& config) : teamRatings(std::move(ratings)) {
    for (int team : {0, 1}) {
        const float own = float(teamRatings[team]), other = float(teamRatings[1 - team]);
        const float gain = (1 - Probability(other, own, config)) * float(config.EloBaseValue);
        eloRewards[team] = int(std::nearbyint(own + gain)) - teamRatings[team];
    }
    LogInfo("ELO rewards for team 0 = {0} and team 1 = {1}", eloRewards[0], eloRewards[1]);
}

float RankedResult::Probability(float rating1, float rating2, const RankedConfig& config) {
    const float lead = (rating1 - rating2) / float(std::max(config.EloProbabilityRange, 1));
    return 1 / (float(std::pow(10.0, double(lead))) + 1);
}

}  // namespace vorlan
