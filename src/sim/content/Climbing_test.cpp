#include "sim/content/ShippedContent.h"

using namespace vorlan;
using namespace vorlan::sim;

struct Level {
    const char* Difficulty;
    double Seconds;
};

class ClimbingTest : public ShippedContent, public testing::WithParamInterface<Level> {
protected:
    // The seconds until a bot hits somebody who stands on the arena's topmost platform.
    static double SecondsUntilItHits(const char* fighter, const char* difficulty, int seed) {
        const MatchSetup setup = PrepareMatch({.Mode = "time",
            .Players = {"Spartacus"},
            .Bots = {fighter},
            .Difficulty = difficulty,
            .Items = false,
            .Seed = seed});
        const std::unique_ptr<Frame> match = StartMatch(setup);
        Frame& frame = *match;
        auto play = [&] {
            SimTickInput input{.Tick = frame.Number + 1, .Seats = std::vector<SimSeatInput>(1)};
            if (input.Tick == 1) input.Seats[0].Payload = setup.PlayerPayload(0);
            frame.Simulate(input, true);
            frame.Reset();
        };
        while (frame.Global().GameState.Phase != GamePhase::Gameplay) play();
        Character* target = nullptr;
        for (Character& character : frame.GetAllCharacters())
            if (!character.CharacterInfo.CharacterBotInfo.IsBot) target = &character;
        target->Transform2D.Position = {0, 5.5_fp};
        const int since = frame.Number;
        constexpr int Most = 60 * 60;
        while (target->CharacterInfo.GeneralInfo.TotalDamage == 0 && frame.Number < since + Most) play();
        return (frame.Number - since) / 60.0;
    }
};

// Nobody is safe up there.
TEST_P(ClimbingTest, ReachesWhoStandsOnTheTopmostPlatform) {
    constexpr int Seeds = 12;
    for (const char* fighter : {"Spartacus", "Thor", "Cupid", "Fenrir", "Fujin"}) {
        double sum = 0;
        for (int seed = 1; seed <= Seeds; ++seed) sum += SecondsUntilItHits(fighter, GetParam().Difficulty, seed);
        EXPECT_LE(sum / Seeds, GetParam().Seconds) << fighter;
    }
}

INSTANTIATE_TEST_SUITE_P(Bots, ClimbingTest, testing::Values(Level{"easy", 18}, Level{"normal", 8}, Level{"hard", 6}),
    [](const auto& info) { return info.param.Difficulty; });
