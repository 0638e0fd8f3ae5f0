#include "sim/character/CharacterStateData.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimAssetDB.h"

#include <gtest/gtest.h>

using namespace vorlan;
using namespace vorlan::sim;

// Hard bots, put beside the arena as a blow would leave them.
class RecoveryTest : public testing::TestWithParam<std::pair<const char*, const char*>> {
protected:
    static void SetUpTestSuite() {
        RegisterSimulationAssets();
        SimAssetDB::Init(LoadContent(VORLAN_CONTENT));
    }
    static void TearDownTestSuite() { SimAssetDB::Dispose(); }

    bool ComesBack(FixedVector2 place, FixedVector2 velocity, int seed) {
        auto [arena, fighter] = GetParam();
        MatchSetup setup = PrepareMatch(
            {.Arena = arena, .Mode = "time", .Bots = {fighter}, .Difficulty = "hard", .Items = false, .Seed = seed});
        auto made = setup.FrameMaker()();
        Frame& frame = static_cast<Frame&>(*made);
        frame.Start();
        int tick = 0;
        auto play = [&] { frame.Simulate({.Tick = ++tick}, true), frame.Reset(); };
        while (frame.Global().GameState.Phase != GamePhase::Gameplay) play();
        Character& bot = *frame.GetAllCharacters().begin();
        bot.Transform2D.Position = place;
        bot.CharacterInfo.GeneralInfo.Velocity = velocity;
        bot.CollisionInfo.below = false;
        for (int i = 0; i < 60 * 6; ++i) {
            play();
            if (bot.CharacterInfo.GeneralInfo.IsDead) return false;
            if (bot.CollisionInfo.below) return true;
        }
        return false;
    }
};

// From all these places a jump and the special up lead back.
TEST_P(RecoveryTest, BringsBotsBackToTheArena) {
    int tries = 0, returns = 0;
    for (int side : {-1, 1})
        for (FixedVector2 place : {FixedVector2{9, 3}, {10, 1}, {11, 4}, {12, 6}, {9, -2}, {10, -3}})
            for (int seed = 1; seed <= 5; ++seed, ++tries)
                returns += ComesBack({place.X * side, place.Y}, {side * 2, -2}, seed);
    EXPECT_GE(returns * 100 / tries, 90) << returns << " of " << tries;
}

INSTANTIATE_TEST_SUITE_P(AllFighters, RecoveryTest,
    testing::Values(std::pair{"ruin", "Spartacus"}, std::pair{"ruin", "Thor"}, std::pair{"shrine", "Anubis"},
        std::pair{"shrine", "Cupid"}));
