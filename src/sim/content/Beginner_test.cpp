/*
 * Plays whole matches with a simple scripted player in the one seat and sets bounds to how many he
 * wins against bots of several difficulties. On each tick the test looks up his character and the
 * nearest bot that is still in the game, lets Beginner turn their positions into an Input and
 * simulates one step with it. The seed of the match also seeds his choice of buttons.
 */
#include "sim/content/ShippedContent.h"
#include "sim/frame/AbstractGameType.h"

#include <deque>

using namespace vorlan;
using namespace vorlan::sim;

namespace {

// Somebody who plays for the first time: runs at the bot, hits any button when he is there, never defends himself, and
// comes back with a jump and the special that he has been told of.
class Beginner {
public:
    // He sees what the other does so many ticks late.
    Beginner(int seed, size_t reaction) : seen(reaction) { luck.Seed(seed); }

    // One position goes in and one comes out per call, so the queue keeps its length and its front
    // is `reaction` calls old. With 30, the first 30 calls see default positions; with 0 he sees
    // the one just pushed, which is why the push comes first.
    Input Play(const Character& me, const Character& bot, int tick) {
        constexpr int ThinkingTime = 24, Press = 4;
        seen.push_back(bot.Transform2D.Position);
        if (tick % ThinkingTime == 0) Think(me.Transform2D.Position, seen.front());
        seen.pop_front();
        // The buttons are down for 4 ticks of 24 and then let go, so that the next decision is a
        // new press. Ticks 24 to 27 give the whole plan, 28 to 47 just its sideways stick.
        if (tick % ThinkingTime < Press) return plan;
        return {.Directional = {plan.Directional.X, 0}};
    }

private:
    void Think(FixedVector2 me, FixedVector2 bot) {
        constexpr Fixed ArenaEnd = 8, Reach = 1.6_fp;
        plan = {};
        // Beyond the end he thinks of nothing but coming back. At X 9 and Y -2 he holds (-1, 1)
        // with the special; above Y -1 it would be the jump.
        if (FixedMath::Abs(me.X) > ArenaEnd) {
            plan.Directional = {me.X > 0 ? -1 : 1, 1};
            (me.Y > -1 ? plan.Jump : plan.SpecialAttack) = true;
            return;
        }
        // He doesn't follow a bot past the end once he is more than 4 from the middle himself.
        const bool wouldFall = FixedMath::Abs(bot.X) > ArenaEnd && FixedMath::Abs(me.X) > ArenaEnd / 2;
        if (!wouldFall) plan.Directional.X = bot.X < me.X ? -1 : 1;
        const bool isThere = FixedVector2::Distance(me, bot) < Reach;
        // The normal attack stands here twice to be chosen more often than the others.
        SimButton Input::* const buttons[] = {
            &Input::NormalAttack, &Input::NormalAttack, &Input::HeavyAttack, &Input::SpecialAttack, &Input::Jump};
        if (isThere) plan.*buttons[luck.NextInt(0, 5)] = true;
        else if (bot.Y > me.Y + Fixed(1)) plan.Jump = true;
    }

    std::deque<FixedVector2> seen;
    SimRNG luck{};
    Input plan{};
};

class BeginnerTest : public ShippedContent {
protected:
    // Null once no bot is left in the game.
    static const Character* NearestBot(const Frame& frame, const Character& me) {
        const Character* nearest = nullptr;
        const auto distance = [&](const Character& bot) {
            return FixedVector2::Distance(bot.Transform2D.Position, me.Transform2D.Position);
        };
        for (const Character& bot : frame.GetAllCharacters()) {
            const bool isThere = bot.CharacterInfo.CharacterBotInfo.IsBot && !bot.CharacterInfo.GeneralInfo.IsGameOver;
            if (isThere && (!nearest || distance(bot) < distance(*nearest))) nearest = &bot;
        }
        return nearest;
    }

    static bool BeginnerWins(const MatchRequest& request, size_t reaction = 0) {
        const MatchSetup setup = PrepareMatch(request);
        const std::unique_ptr<Frame> match = StartMatch(setup);
        Frame& frame = *match;
        Beginner beginner(request.Seed, reaction);
        // The first 59 ticks run in any case, as the match need not count as being played from its
        // first tick.
        for (int tick = 1; frame.Global().GameState.IsPlaying() || tick < 60; ++tick) {
            SimTickInput input{.Tick = tick, .Seats = std::vector<SimSeatInput>(1)};
            if (tick == 1) input.Seats[0].Payload = setup.PlayerPayload(0);
            const Character* me = nullptr;
            for (const Character& character : frame.GetAllCharacters())
                if (!character.CharacterInfo.CharacterBotInfo.IsBot) me = &character;
            const Character* bot = me ? NearestBot(frame, *me) : nullptr;
            if (bot) input.Seats[0].Input = WriteInput(beginner.Play(*me, *bot, tick));
            frame.Simulate(input, true);
            frame.Reset();
        }
        const int winner = frame.Global().GameState.GameType()->GetWinningTeam(frame).TeamId;
        // The first character of the winning team decides; when there is none, the beginner hasn't
        // won.
        for (const Character& character : frame.GetAllCharacters())
            if (character.Fields.TeamId == winner) return !character.CharacterInfo.CharacterBotInfo.IsBot;
        return false;
    }

    static int Wins(const char* difficulty, int matchesEach) {
        int wins = 0;
        for (const char* fighter : {"Spartacus", "Thor", "Anubis", "Cupid"})
            for (int seed = 1; seed <= matchesEach; ++seed)
                wins += BeginnerWins({.Players = {fighter},
                    .Bots = {"Spartacus"},
                    .Difficulty = difficulty,
                    .Items = false,
                    .Seed = seed});
        return wins;
    }
};

// With each fighter that the lessons offer, and the one from the first chest, though he is slow.
TEST_F(BeginnerTest, WinsTheFirstMatch) {
    constexpr int Matches = 15;  // he wins four of five, and with fewer of them it would be a matter of luck
    for (const char* fighter : {"Spartacus", "Thor", "Cupid", "Anubis"}) {
        int wins = 0;
        for (int seed = 1; seed <= Matches; ++seed)
            wins += BeginnerWins(
                {.Mode = "first", .Players = {fighter}, .Bots = {"Tonatiuh"}, .Difficulty = "beginner", .Seed = seed},
                30);
        // Half of 15 is rounded down to 7, so it takes 8 wins with each fighter.
        EXPECT_GT(wins, Matches / 2) << fighter;
    }
}

// At least half of 16 matches: four fighters with four seeds each.
TEST_F(BeginnerTest, WinsAgainstEasyBots) { EXPECT_GE(Wins("easy", 4), 8); }

// At most one of four matches, though he reacts without delay here.
TEST_F(BeginnerTest, LosesAgainstHardBots) { EXPECT_LE(Wins("hard", 1), 1); }

}  // namespace
