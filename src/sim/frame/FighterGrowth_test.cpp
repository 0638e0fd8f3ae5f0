/*
 * Checks the sums of `Grow` and the token accounting of `DrawTalents` on a small tree of attack
 * talents. The tree costs 1 + 4 * 3 = 13 tokens in all. The generator is default-made and so
 * starts from the same seed in every run.
 */
#include "sim/frame/FighterGrowth.h"

#include <gtest/gtest.h>

#include <set>

using namespace vorlan;
using namespace vorlan::sim;

namespace {

// Each talent takes three tokens but the first, which takes one and brings a power.
struct FighterGrowthTest : testing::Test {
    FighterGrowth growth;
    std::mt19937 random;

    FighterGrowthTest() {
        for (int i = 0; i < 5; ++i) {
            Talent talent{{.Guid = std::to_string(i)}};
            talent.AttackUpgrades.resize(i == 0 ? 1 : 3, {.DamageAir = 2});
            talent.Power = i == 0;
            growth.Talents.push_back(std::move(talent));
        }
    }
};

TEST_F(FighterGrowthTest, LevelsStarsAndTalentsAddUp) {
    const PlayerConfig beginner = growth.Grow({}, 1, 1, {{"1", 2}, {"2", 9}, {"unknown", 3}});
    // A quarter for the level, 1 for the star, 2 steps of 2 points, and 3 steps of 2, since the 9
    // claimed are capped. The unknown talent adds nothing.
    EXPECT_EQ(beginner.Attributes.Attack.DamageAir, Fixed(1) / 4 + 1 + 4 + 6);
    EXPECT_EQ(beginner.Attributes.Agility.AirSpeed, Fixed(1) / 4 + 1);
    EXPECT_EQ(beginner.Empowerments.Attack, 0);
    EXPECT_EQ(growth.Grow(beginner, 50, 5, {{"0", 1}}).Empowerments.Attack, 1);
}

TEST_F(FighterGrowthTest, BotsLearnForAsManyTokensAsTheirLevelBrings) {
    for (int tokens : {0, 4, 13, 55}) {
        std::set<std::string> claimed;
        int used = 0;
        for (const auto& [guid, steps] : growth.DrawTalents(tokens, 0, random)) {
            EXPECT_TRUE(claimed.insert(guid).second) << "twice: " << guid;
            used += steps;
        }
        // Tokens beyond the 13 that the tree costs stay unspent.
        EXPECT_EQ(used, std::min(tokens, 13));
    }
    EXPECT_TRUE(FighterGrowth().DrawTalents(20, 3, random).empty());
}

TEST_F(FighterGrowthTest, DrawsOfPowersMayMissAndCostNothingWithoutTokens) {
    // Once talent 0 is claimed, no other has a power, so later draws find nothing. All 40 would
    // miss about once in 100,000 seeds.
    const std::vector<ClaimedTalent> claimed = growth.DrawTalents(0, 40, random);  // one of them hits
    ASSERT_EQ(claimed.size(), 1u);
    EXPECT_EQ(claimed[0].Guid, "0");
    EXPECT_EQ(claimed[0].Steps, 0);
}

}  // namespace
