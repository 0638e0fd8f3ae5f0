/*
 * Tests that a judged match comes out the same whether its ticks come at once, in portions, after
 * a snapshot, or on several threads. DuelWith makes the ticks of a match whose player does
 * nothing, and another test lets a SimGame play and record, then compares the judge's checksums
 * and frames with the game's.
 */
#include "match/judge/MatchJudge.h"

#include "sim/content/ShippedContent.h"

#include <gtest/gtest.h>

#include <future>

using namespace vorlan;

using MatchJudgeTest = sim::ShippedContent;

// The player never presses anything, and the bot knocks him out.
static MatchOffer DuelWith(const std::string& bot, std::vector<sim::SimTickInput>& ticks, int seconds) {
    const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {bot}, .Difficulty = "hard"});
    // Ticks count from 1, with 60 to a second, so 600 seconds make 36000. The first also carries
    // the player's data, without which his seat would have no fighter to bring.
    for (int tick = 1; tick <= seconds * 60; ++tick) {
        ticks.push_back({.Tick = tick, .Seats = std::vector<sim::SimSeatInput>(1)});
        if (tick == 1) ticks[0].Seats[0].Payload = setup.PlayerPayload(0);
    }
    return {.RuntimeConfig = setup.RuntimeConfig.ToByteArray(), .Session = setup.Session};
}

TEST_F(MatchJudgeTest, TheEndIsTheSameHoweverTheTicksCome) {
    std::vector<sim::SimTickInput> ticks;
    const MatchOffer duel = DuelWith("Thor:hard", ticks, 600);
    const auto whole = JudgeMatch(duel);
    const std::optional<MatchEnd> end = whole->PlayOn(ticks).End;
    ASSERT_TRUE(end);
    EXPECT_EQ(end->WinningTeam, 1);
    EXPECT_EQ(whole->Frame().Tick, ticks.back().Tick) << "somebody may still look at it";

    const auto match = JudgeMatch(duel);
    std::optional<MatchEnd> found;
    for (size_t first = 0; !found; first += 100) {
        // The portion from first holds the ticks first + 1 to first + 100. If the end is at tick
        // 250, the portions at 0, 100 and 200 are enough, and one that begins at or after the end
        // means that it was missed.
        ASSERT_LT(first, size_t(end->Tick));
        found = match->PlayOn({ticks.begin() + ptrdiff_t(first), ticks.begin() + ptrdiff_t(first) + 100}).End;
    }
    EXPECT_EQ(found->Tick, end->Tick);
    // An empty offer has no configuration that could be read.
    EXPECT_THROW(JudgeMatch({}), std::invalid_argument);
}

// Or they would all take each other's matches for false.
TEST_F(MatchJudgeTest, RefereeAndPlayersSeeTheSameMatch) {
    const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {"Thor"}, .Difficulty = "hard"});
    sim::SimGame game(
        {.Session = setup.Session, .NewFrame = setup.FrameMaker(), .RecordsInputs = true, .RecordsChecksums = true});
    game.SendPlayerData(0, setup.PlayerPayload(0));
    for (int frame = 0; frame < 600; ++frame) game.Update(1 / 60.0);
    MatchOffer offer{.RuntimeConfig = setup.RuntimeConfig.ToByteArray(), .Session = setup.Session};
    const auto match = JudgeMatch(offer);
    const sim::SimTickChecksum judged = match->PlayOn(game.Recording().Ticks).Checksum,
                               played = game.Recording().Checksums.back();
    // A late checksum covers what happened before it, so the comparison must not rest on the first
    // few ticks.
    EXPECT_GT(judged.Tick, 500);
    EXPECT_EQ(judged.Tick, played.Tick);
    EXPECT_EQ(judged.Checksum, played.Checksum);

    // Who begins from the referee's frame is in the same match.
    const sim::SimGame back({.Session = setup.Session, .NewFrame = setup.FrameMaker(), .Snapshot = match->Frame()});
    EXPECT_TRUE(back.Verified().HasSameState(game.Verified()));

    // So is the referee himself when a moment of it is loaded.
    const std::vector<sim::SimTickInput>& ticks = game.Recording().Ticks;
    const auto first = JudgeMatch(offer);
    // The match is cut after 250 ticks. A second judge begins from that frame and gets only the
    // others, so its checksum agrees only if the snapshot holds the whole state.
    first->PlayOn({ticks.begin(), ticks.begin() + 250});
    offer.Start = ToMessages(first->Frame());
    const auto rest = JudgeMatch(offer);
    EXPECT_EQ(rest->PlayOn({ticks.begin() + 250, ticks.end()}).Checksum.Checksum, played.Checksum);
    // A snapshot without its last message must be refused. This needs a snapshot of more than one
    // message, since an empty Start would begin the match afresh.
    offer.Start.pop_back();
    EXPECT_THROW(JudgeMatch(offer), std::invalid_argument);
}

// The referee looks at several matches at once, while the game plays another.
TEST_F(MatchJudgeTest, MatchesAreJudgedOnSeveralThreads) {
    std::vector<std::future<std::optional<MatchEnd>>> ends;
    for (const char* bot : {"Thor:hard", "Anubis:hard", "Cupid:hard"})
        ends.push_back(std::async(std::launch::async, [bot] {
            // Each thread has its own ticks and its own match, so they have only the loaded
            // content in common.
            std::vector<sim::SimTickInput> ticks;
            const MatchOffer duel = DuelWith(bot, ticks, 600);
            return JudgeMatch(duel)->PlayOn(ticks).End;
        }));
    // get() waits for the thread and throws here what was thrown there.
    for (auto& end : ends) EXPECT_EQ(end.get().value_or(MatchEnd()).WinningTeam, 1);
}
