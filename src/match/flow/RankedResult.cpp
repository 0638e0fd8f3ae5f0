#include "match/flow/RankedResult.h"

#include "base/Log.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

int RankedRoomRating::CalculatedRating() const {
    constexpr int Highest = 1'000'000;  // far beyond all players; others have written these numbers
    const int player = std::clamp(rating, 0, Highest), fighter = std::clamp(characterRating, 0, Highest);
    return fighter + int(5 * std::sqrt(double(std::max(player - fighter, 0))));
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
