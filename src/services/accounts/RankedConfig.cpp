/*
 * Turns ratings into matchmaking ratings, win probabilities and rating changes, as plain
 * arithmetic on the arguments and the configuration. EloReward builds on EloProbability, and its
 * result is the `reward` that RatingAfterMatch expects.
 */
#include "services/accounts/RankedConfig.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace vorlan {

const RankedConfigBotConfig* RankedConfig::GetBotConfig(int rankedElo) const {
    // Where brackets overlap, the first one in the list wins.
    auto found = std::ranges::find_if(BotConfig, [=](const auto& bracket) { return bracket.IsValid(rankedElo); });
    return found == BotConfig.end() ? nullptr : &*found;
}

int CalculateMatchMakingRating(int playerElo, int characterElo) {
    constexpr int Highest = 1'000'000;  // far beyond all players; others have written these numbers
    const int player = std::clamp(playerElo, 0, Highest), fighter = std::clamp(characterElo, 0, Highest);
    // A player at 1600 with a fighter at 1200 gets 1200 + 5 * sqrt(400) = 1300; a player below his
    // fighter adds nothing.
    return fighter + int(5 * std::sqrt(double(std::max(player - fighter, 0))));
}

float EloProbability(float rating1, float rating2, const RankedConfig& config) {
    const float lead = (rating1 - rating2) / float(std::max(config.EloProbabilityRange, 1));
    return 1 / (float(std::pow(10.0, double(lead))) + 1);
}

// In single precision and rounded to the even neighbour, so that all clients and the service agree.
int EloReward(int ownRating, int otherRating, const RankedConfig& config) {
    const float own = float(ownRating);
    // The own rating goes second, so this is the chance of losing times the base: equal ratings
    // give 0.5 * 32 = 16.
    const float gain = (1 - EloProbability(float(otherRating), own, config)) * float(config.EloBaseValue);
    return int(std::nearbyint(own + gain)) - ownRating;
}

int RatingAfterMatch(int rankedElo, int reward, bool hasWon, const RankedConfig& config) {
    // With MaxEloDelta at 32 and a reward of 24, a winner gains 24 and a loser drops 8.
    const int change = std::abs(hasWon ? reward : config.MaxEloDelta - reward);
    const int size = std::clamp(change, config.MinEloDelta, std::max(config.MinEloDelta, config.MaxEloDelta));
    return std::max(rankedElo + (hasWon ? size : -size), 0);
}

}  // namespace vorlan
