/*
 * Checks the arithmetic of experience and ratings. Each table row holds the input and the expected
 * number, and a loop runs the rows through the function under test.
 */
#include "player/levels/PlayerLevelingManager.h"
#include "services/accounts/RankedConfig.h"

#include <gtest/gtest.h>

using namespace vorlan;

namespace {

TEST(LevelingCalculatorTest, LongMatchesAndWinsTeachMore) {
    // The increments keep their default of 1, so 15 seconds give (1 + 1 + 1) * 15 / 60 = 0.75 of
    // the base.
    const LevelingCalculator usual{.experienceGainedAfterGame = 100};
    LevelingCalculator generous = usual;
    generous.lossWinExperienceIncrementer = {-0.5f, 0.25f};
    // A ranked win of a full minute gives 0.25 + 1 + 0.5 = 1.75.
    generous.friendlyRankedExperienceIncrementer = {0, 0.5f};
    const struct {
        const LevelingCalculator& rules;
        LevelingMatchDetails match;
        int experience;
    } cases[] = {
        {usual, {.TimeInSeconds = 600}, 200},  // never more than twice the base
        {usual, {.TimeInSeconds = 15}, 75},
        {usual, {.TimeInSeconds = 0}, 10},  // nor less than a tenth of it
        {usual, {.TimeInSeconds = 0, .FixedXp = true}, 100},
        {generous, {.TimeInSeconds = 60}, 50},
        {generous, {.Won = true, .TimeInSeconds = 60}, 125},
        {generous, {.Won = true, .Ranked = true, .TimeInSeconds = 60}, 175},
    };
    for (const auto& [rules, match, experience] : cases)
        EXPECT_EQ(rules.CalculateExperienceGainedAfterMatch(match), experience) << match.TimeInSeconds;
}

TEST(RankedConfigTest, MatchesMoveRatingsWithinTheirBounds) {
    const RankedConfig rules{.MinEloDelta = 1, .MaxEloDelta = 32};
    // A loss costs what the reward lacks of the largest step: 8 - 32 = -24 takes 1000 to 976. Even
    // a reward of 32 loses one point.
    const struct {
        int before, reward;
        bool hasWon;
        int after;
    } cases[] = {{1000, 8, true, 1008}, {1000, 8, false, 976}, {10, 8, false, 0}, {1000, 0, true, 1001},
        {1000, 32, false, 999}, {1000, 90, true, 1032}};
    for (const auto& [before, reward, hasWon, after] : cases)
        EXPECT_EQ(RatingAfterMatch(before, reward, hasWon, rules), after) << before << " " << reward;
}

}  // namespace
