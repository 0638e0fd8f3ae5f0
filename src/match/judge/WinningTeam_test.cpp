#include "match/judge/WinningTeam.h"

#include "sim/content/ShippedContent.h"

#include <gtest/gtest.h>

using namespace vorlan;

using WinningTeamTest = sim::ShippedContent;

// The player never presses anything, and the bot knocks him out.
TEST_F(WinningTeamTest, IsKnownOnceTheMatchIsOver) {
    const sim::MatchSetup setup =
        sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {"Thor:hard"}, .Difficulty = "hard"});
    sim::SimReplay match{.Session = setup.Session, .RuntimeConfig = setup.RuntimeConfig.ToByteArray()};
    auto play = [&](int seconds) {
        for (int i = 0; i < seconds * 60; ++i) {
            sim::SimTickInput& tick = match.Ticks.emplace_back();
            tick.Tick = int32_t(match.Ticks.size());
            tick.Seats.resize(1);
            if (tick.Tick == 1) tick.Seats[0].Payload = setup.PlayerPayload(0);
        }
    };
    play(10);
    EXPECT_EQ(WinningTeam(match), std::nullopt);
    play(600);
    EXPECT_EQ(WinningTeam(match), 1);
    match.RuntimeConfig.resize(7);
    EXPECT_EQ(WinningTeam(match), std::nullopt);
}
