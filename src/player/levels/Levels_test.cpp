#include "engine/objects/Engine.h"
#include "player/levels/BotProgression.h"
#include "player/levels/PlayerLevelingManager.h"
#include "player/levels/RankedBots.h"

#include <gtest/gtest.h>

#include <set>

using namespace vorlan;

namespace {

TEST(LevelingCalculatorTest, LongMatchesAndWinsTeachMore) {
    const LevelingCalculator usual{.experienceGainedAfterGame = 100};
    LevelingCalculator generous = usual;
    generous.lossWinExperienceIncrementer = {-0.5f, 0.25f};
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

struct BotProgressionTest : testing::Test {
    Engine engine;
    TalentTreeCharacterNodeManager talents;

    // Each takes three tokens but the first, which takes one and brings a power.
    BotProgressionTest() {
        for (int i = 0; i < 5; ++i) {
            TalentTreeNodeDrawer node{.Guid = std::to_string(i)};
            node.AttackUpgrades.resize(i == 0 ? 1 : 3);
            node.Empowerment.Level = i == 0;
            talents.Attack.Nodes.push_back(std::move(node));
        }
    }
};

TEST_F(BotProgressionTest, TalentsCostAsManyTokensAsTheLevelBrings) {
    for (int level : {0, 4, 12, 50}) {
        const CharacterTitleDataLevel reached = GetCharacterLevel(level);
        const int budget = level + level / 10;
        std::set<std::string> claimed;
        int tokens = 0;
        const CharacterTitleDataTalentTree tree = GetTalentTree({}, &talents, reached);
        for (const auto& node : *tree.ClaimedNodes) {
            EXPECT_TRUE(claimed.insert(node.Guid).second) << "twice: " << node.Guid;
            tokens += node.TotalUnlockedCount;
        }
        EXPECT_EQ(tokens, std::min(budget, 13)) << "level " << level;
    }
    EXPECT_TRUE(GetTalentTree({}, nullptr, GetCharacterLevel(20)).ClaimedNodes->empty());
}

TEST_F(BotProgressionTest, PicksOfPowersMayMissAndCostNothingWithoutTokens) {
    const BotRpgLevelConfiguration many{.MinMaxEmpowerments = {40, 41}};  // one of them hits
    const CharacterTitleDataTalentTree tree = GetTalentTree(many, &talents, GetCharacterLevel(0));
    const auto& claimed = *tree.ClaimedNodes;
    ASSERT_EQ(claimed.size(), 1u);
    EXPECT_EQ(claimed[0].Guid, "0");
    EXPECT_EQ(claimed[0].TotalUnlockedCount, 0);
}

TEST_F(BotProgressionTest, RankedBotsStayNearTheirPlayer) {
    const RankedConfigBotConfig bracket{
        .BotEloMaxDifference = -30, .LevelConfig = {.LowerLevelDifference = 2, .HigherLevelDifference = 3}};
    for (int i = 0; i < 200; ++i) {
        EXPECT_NEAR(GetRandomBotElo(bracket, 500), 500, 30);
        EXPECT_GE(GetRandomBotElo(bracket, 0), 0);
        const int level = CalculateBotLevel(bracket.LevelConfig, 49);
        EXPECT_TRUE(level >= 47 && level < 50) << level;
    }
}

TEST(RankedConfigTest, MatchesMoveRatingsWithinTheirBounds) {
    const RankedConfig rules{.MinEloDelta = 1, .MaxEloDelta = 32};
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
