/*
 * Checks that bots decide on equal knowledge, by replacing their decision with one that notes how
 * long the other's state has run.
 */
#include "sim/combat/CombatArena.h"

namespace vorlan::sim {
namespace {

struct CharacterSystemTest : CombatArena {
    CharacterSystemTest() { Start(); }

    Character& AddBot(int team) {
        Character& bot = AddFighter(team, team);
        // Both flags are needed, or the fighter would run in the players' pass and never decide.
        bot.CharacterInfo.CharacterBotInfo.IsBot = bot.CharacterInfo.CharacterBotInfo.ExecuteHFSM = true;
        return bot;
    }
};

TEST_F(CharacterSystemTest, NoBotKnowsWhatAnotherDoesOnTheSameTick) {
    Character &one = AddBot(0), &two = AddBot(1);
    context->Bots.Update = [](Frame& frame, Character& bot) {
        for (const Character& other : frame.GetAllCharacters())
            if (&other != &bot)
                bot.CharacterInfo.CharacterBotInfo.Targets.Position.X = other.CharacterState.FramesAlive;
    };
    for (int tick = 1; tick <= 3; ++tick) frame->Simulate({.Tick = tick}, true);
    // On tick 3 the other bot has acted twice, so both read 2. If each bot acted right after
    // deciding, the second would read 3.
    EXPECT_EQ(one.CharacterInfo.CharacterBotInfo.Targets.Position.X, 2);
    EXPECT_EQ(two.CharacterInfo.CharacterBotInfo.Targets.Position.X, 2);
}

}  // namespace
}  // namespace vorlan::sim
