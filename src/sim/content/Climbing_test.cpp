/*
 * Measures how long a bot needs to hit a player who stays on a high or distant platform.
 * ClimbingTest averages this over several seeds for each fighter and holds it against a limit. A
 * second test makes sure that a bot of the training kind doesn't get there at all within the time
 * that is measured.
 */
#include "sim/content/ShippedContent.h"

using namespace vorlan;
using namespace vorlan::sim;

// For ClimbingTest the seconds are the most that the average may take; for the bot that only walks
// about they are the least.
struct Refuge {
    const char *Difficulty, *Arena;
    FixedVector2 Position;
    double Seconds;
    bool Strikes = false;  // upwards, without pause
};

class RefugeTest : public ShippedContent {
protected:
    static MatchSetup Prepare(const char* fighter, const Refuge& refuge, int seed) {
        return PrepareMatch({.Arena = refuge.Arena,
            .Mode = "time",
            .Players = {"Spartacus"},
            .Bots = {fighter},
            .Difficulty = refuge.Difficulty,
            .Items = false,
            .Seed = seed});
    }

    // The seconds until a bot hits somebody who stays there.
    static double SecondsUntilItHits(const MatchSetup& setup, const Refuge& refuge) {
        const std::unique_ptr<Frame> match = StartMatch(setup);
        Frame& frame = *match;
        auto play = [&] {
            SimTickInput input{.Tick = frame.Number + 1, .Seats = std::vector<SimSeatInput>(1)};
            if (input.Tick == 1) input.Seats[0].Payload = setup.PlayerPayload(0);
            // Pressed for two ticks and released for two: ticks 4 and 5 strike, 6 and 7 don't.
            // Each round of four thus brings a new press. The player keeps this up while the time
            // is measured.
            if (refuge.Strikes)
                input.Seats[0].Input = WriteInput({.Directional = {0, 1}, .NormalAttack = input.Tick % 4 < 2});
            frame.Simulate(input, true);
            frame.Reset();
        };
        while (frame.Global().GameState.Phase != GamePhase::Gameplay) play();
        Character *target = nullptr, *bot = nullptr;
        // The match has one player and one bot, so this finds both.
        for (Character& character : frame.GetAllCharacters())
            (character.CharacterInfo.CharacterBotInfo.IsBot ? bot : target) = &character;
        const FixedVector2 ground = bot->Transform2D.Position;
        // For 300 ticks both are put back in their places before each tick, so the bot can watch
        // but not get any nearer. A refuge without strikes skips this.
        for (int tick = 0; tick < 60 * 5 && refuge.Strikes; ++tick) {  // so long it has seen that he does
            target->Transform2D.Position = refuge.Position;
            bot->Transform2D.Position = ground;
            play();
        }
        // Damage from the time before would end the measurement at once.
        target->CharacterInfo.GeneralInfo.TotalDamage = 0;
        target->Transform2D.Position = refuge.Position;
        const int since = frame.Number;
        // A bot that never hits stops the loop after 3600 ticks, which gives exactly 60 seconds.
        // That is the value the test with the training bot asks for.
        constexpr int Most = 60 * 60;
        while (target->CharacterInfo.GeneralInfo.TotalDamage == 0 && frame.Number < since + Most) play();
        return (frame.Number - since) / 60.0;
    }
};
class ClimbingTest : public RefugeTest, public testing::WithParamInterface<Refuge> {};

// Nobody is safe on the topmost platform, nor on one that hangs beyond the deck.
TEST_P(ClimbingTest, ReachesWhoStandsOnAPlatform) {
    constexpr int Seeds = 12;
    for (const char* fighter : {"Spartacus", "Thor", "Cupid", "Fenrir", "Fujin", "Tonatiuh"}) {
        double sum = 0;
        // Only the average of the twelve counts, so a single slow match is no failure.
        for (int seed = 1; seed <= Seeds; ++seed)
            sum += SecondsUntilItHits(Prepare(fighter, GetParam(), seed), GetParam());
        EXPECT_LE(sum / Seeds, GetParam().Seconds) << fighter;
    }
}

constexpr FixedVector2 Topmost(0, 5.5_fp), TopmostOfTwo(1.9_fp, 5.5_fp), Outermost(-8.4_fp, 3.3_fp);

TEST_F(RefugeTest, IsSafeFromBotsThatOnlyWalkAbout) {
    const Refuge refuge{"easy", "ruin", Topmost, 60};
    for (int seed = 1; seed <= 4; ++seed) {
        MatchSetup setup = Prepare("Thor", refuge, seed);
        // Replaces the difficulty that Prepare has set, so the "easy" of the refuge has no effect
        // on this bot.
        setup.RuntimeConfig.GameConfig.Bots[0].BotConfig.Difficulty = "TrainingBot";
        EXPECT_GE(SecondsUntilItHits(setup, refuge), refuge.Seconds);
    }
}

INSTANTIATE_TEST_SUITE_P(Bots, ClimbingTest,
    testing::Values(Refuge{"easy", "ruin", Topmost, 8}, Refuge{"normal", "ruin", Topmost, 6},
        Refuge{"hard", "ruin", Topmost, 4}, Refuge{"hard", "shrine", Topmost, 4}, Refuge{"hard", "lake", Outermost, 8},
        Refuge{"hard", "ruin", Topmost, 8, true}, Refuge{"normal", "lake", TopmostOfTwo, 8, true}),
    [](const auto& info) {
        // The ending keeps "hard_ruin" and "hard_ruin_striking" apart, as GoogleTest wants each
        // name only once.
        return std::string(info.param.Difficulty) + "_" + info.param.Arena + (info.param.Strikes ? "_striking" : "");
    });
