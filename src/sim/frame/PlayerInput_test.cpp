/*
 * Tests the path of an input from the simulated tick to the shaped result that a character reads.
 * Tick sends one stick and jump state for seat 0 through Frame::Simulate, and the tests then ask
 * GetInput or the shaping functions. AfterSystem runs in the context because the freeze tests
 * depend on their counters going down with each tick.
 */
#include "sim/frame/PlayerInput.h"

#include "sim/frame/AfterSystem.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

struct PlayerInputTest : testing::Test {
    static std::shared_ptr<SimFrameContext> Context() {
        auto context = std::make_shared<SimFrameContext>();
        context->AddSystem<AfterSystem>();
        return context;
    }
    PlayerInputTest() {
        character.Fields.Player = SimPlayerRef::FromSeat(0);
        // Shaped input is empty during the countdown, so the tests start in gameplay.
        frame.Global().GameState.Phase = GamePhase::Gameplay;
    }
    void Tick(FixedVector2 stick, bool jump) {
        Input input{};
        input.Directional = stick;
        input.Jump = jump;
        frame.Simulate({0, {{SimInputFlags::None, WriteInput(input), {}}}}, true);
    }

    // Must stand before `character`, which refers to an entity inside it.
    Frame frame{Context()};
    Character& character = *frame.CreateCharacter();
};

TEST_F(PlayerInputTest, AButtonIsPressedOnlyOnItsFirstTick) {
    Tick({0, 0}, true);
    EXPECT_TRUE(GetInput(frame, character).Jump.WasPressed());
    Tick({0, 0}, true);
    EXPECT_TRUE(GetInput(frame, character).Jump.IsDown());
    EXPECT_FALSE(GetInput(frame, character).Jump.WasPressed());
}

// Covers extremes as well: the smallest possible X with no Y still counts as fully right, since
// only the bearing matters and not the length.
TEST_F(PlayerInputTest, TheStickSnapsToEightDirections) {
    const std::pair<FixedVector2, FixedVector2> cases[] = {
        {{0, 0}, {0, 0}}, {{0, 1}, {0, 1}}, {{Fixed::FromRaw(1), 0}, {1, 0}}, {{1, 1}, {1, 1}}, {{0, -1}, {0, -1}},
        {{-1, 0}, {-1, 0}}, {{-3, -3}, {-1, -1}}, {{-1, 50}, {0, 1}},
        {{Fixed::Max(), Fixed::Min()}, {1, -1}},  // what a peer may send
    };
    for (auto [stick, expected] : cases) {
        Tick(stick, false);
        EXPECT_EQ(GetRealPlayerInput(frame, character).Directional, expected)
            << stick.X.ToDouble() << stick.Y.ToDouble();
    }
    // Borders belong to neither neighbour: 25 gives zero, and the smallest step beyond it gives
    // the diagonal.
    EXPECT_EQ(GetPizzaSliceInput(25), FixedVector2::Zero());
    EXPECT_EQ(GetPizzaSliceInput(Fixed(25) + Fixed::Epsilon()), FixedVector2(1, 1));
    EXPECT_EQ(GetPizzaSliceInput(335), FixedVector2::Zero());
}

// Jump goes down on the first frozen tick and up on the second, yet it must count as pressed
// afterwards. Peeking comes first because it leaves the press in place; the first real call takes
// it, so the second finds the button up.
TEST_F(PlayerInputTest, PressesOfAFreezeComeRightAfterIt) {
    frame.Global().FreezeFrameData.TotalFrames = 2;
    Tick({0, 0}, true);
    UpdateFrozenInput(frame, character);
    Tick({0, 0}, false);
    UpdateFrozenInput(frame, character);
    EXPECT_EQ(frame.Global().FreezeFrameData.TotalFrames, 0);
    EXPECT_TRUE(PeekRealPlayerInput(frame, character).Jump.WasPressed());
    EXPECT_TRUE(GetRealPlayerInput(frame, character).Jump.WasPressed());
    EXPECT_FALSE(GetRealPlayerInput(frame, character).Jump.IsDown());
    Tick({0, 0}, false);
    EXPECT_FALSE(frame.Global().FreezeFrameData.FirstFrameAfterFreeze());
}

// Both freezes have one tick left. The first tick uses up the match's and leaves the character's
// at 1, the second ends the character's, and the third takes away its mark of having just ended.
TEST_F(PlayerInputTest, ACharactersFreezeWaitsForThatOfTheMatch) {
    frame.Global().FreezeFrameData.TotalFrames = 1;
    FreezeFrameData& own = character.CharacterInfo.FreezeFrameData;
    own.TotalFrames = 1;
    Tick({0, 0}, false);
    EXPECT_EQ(own.TotalFrames, 1);
    Tick({0, 0}, false);
    EXPECT_TRUE(own.FirstFrameAfterFreeze());
    Tick({0, 0}, false);
    EXPECT_FALSE(own.FirstFrameAfterFreeze());
}

TEST_F(PlayerInputTest, TheCountdownAndTheTutorialHoldPlayersBack) {
    Tick({1, 0}, true);
    TutorialInfo& tutorial = frame.Global().TutorialInfo;
    tutorial.IsInputBlocked = true;
    tutorial.AllowedInput.Jump = true;
    Input input = GetRealPlayerInput(frame, character);
    // Only Jump is allowed, so the stick held to the right is masked while the button comes
    // through.
    EXPECT_EQ(input.Directional, FixedVector2::Zero());
    EXPECT_TRUE(input.Jump.IsDown());
    EXPECT_FALSE(ActionIsEnabled(frame, InputActions::Directional));

    CharacterBotInfo& bot = character.CharacterInfo.CharacterBotInfo;
    bot.IsBot = true;
    bot.BotInput.Directional = {-1, 0};
    // The block is still on, but it does not apply to bots; the countdown below stops them too.
    EXPECT_EQ(GetRealPlayerInput(frame, character).Directional, FixedVector2::Left());
    frame.Global().GameState.Phase = GamePhase::Countdown;
    EXPECT_EQ(GetRealPlayerInput(frame, character).Directional, FixedVector2::Zero());
}

}  // namespace
}  // namespace vorlan::sim
