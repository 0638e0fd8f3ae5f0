/*
 * Makes recordings in which an idle player faces one hard bot, and checks the team that their
 * replay names. Recordings of several lengths, a damaged one and three replayed in parallel are
 * tried.
 */
#include "match/judge/WinningTeam.h"

#include "sim/content/ShippedContent.h"

#include <gtest/gtest.h>

#include <future>

using namespace vorlan;

using WinningTeamTest = sim::ShippedContent;

// The player never presses anything, and the bot knocks him out.
static sim::SimReplay BeatenBy(const std::string& bot, int seconds) {
    const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {bot}, .Difficulty = "hard"});
    sim::SimReplay match{.Session = setup.Session, .RuntimeConfig = setup.RuntimeConfig.ToByteArray()};
    // Ticks count from 1 at 60 a second: 10 seconds give the ticks 1 to 600.
    for (int tick = 1; tick <= seconds * 60; ++tick) {
        match.Ticks.push_back({.Tick = tick, .Seats = std::vector<sim::SimSeatInput>(1)});
        if (tick == 1) match.Ticks[0].Seats[0].Payload = setup.PlayerPayload(0);
    }
    return match;
}

TEST_F(WinningTeamTest, IsKnownOnceTheMatchIsOver) {
    EXPECT_EQ(WinningTeam(BeatenBy("Thor:hard", 10)), std::nullopt);
    sim::SimReplay match = BeatenBy("Thor:hard", 600);
    EXPECT_EQ(WinningTeam(match), 1);
    // Seven bytes are no complete configuration, so the answer must be none.
    match.RuntimeConfig.resize(7);
    EXPECT_EQ(WinningTeam(match), std::nullopt);
}

// The referee looks at one match while the game plays another.
TEST_F(WinningTeamTest, IsFoundOnSeveralThreadsAtOnce) {
    std::vector<std::future<std::optional<int>>> teams;
    for (const char* bot : {"Thor:hard", "Anubis:hard", "Cupid:hard"})
        teams.push_back(std::async(std::launch::async, WinningTeam, BeatenBy(bot, 600)));
    // Waits for each thread in turn; an exception in one would come out here.
    for (auto& team : teams) EXPECT_EQ(team.get(), 1);
}
