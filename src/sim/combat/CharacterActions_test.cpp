/*
 * Plays single ticks of made-up input for one fighter through EditInput and then
 * ExecuteInputAndMovement, and compares the request that comes out for the animator. Flick times,
 * queued presses and the state carry over from one Press to the next within a test, so the order
 * of the calls is part of each case.
 */
#include "sim/combat/CharacterActions.h"
#include "sim/combat/CharacterInputEditing.h"

#include "sim/combat/CombatArena.h"

namespace vorlan::sim {
namespace {

struct ActionsArena : CombatArena {
    ActionsArena() { Start(); }
};

struct ActionsTest : ActionsArena {
    // One tick in which the player holds this, after the editing.
    RequestAnimState Press(FixedVector2 stick, SimButton Input::* button = nullptr, bool fresh = true) {
        Input input{};
        input.Directional = stick;
        if (button) input.*button = fresh ? SimButton(true) : Held();
        // Taken before the editing changes the input, because MindPlatform asks RawInput whether
        // an attack was pressed.
        fighter.CharacterInfo.RawInput = CharacterInput::FromInput(input);
        fighter.CollisionInfo.below = true;
        EditInput(*frame, fighter, input);
        ExecuteInputAndMovement(*frame, input, fighter);
        // Leaves None behind, so a request seen after the next Press was made in that tick.
        return std::exchange(fighter.CharacterInfo.RequestAnimState, RequestAnimState::None);
    }
    Character& fighter = AddFighter(0, 0);
};

TEST_F(ActionsTest, AFlickMakesTheAttackHeavy) {
    for (auto [ticks, expected] : {std::pair(0, RequestAnimState::HeavyForward), {9, RequestAnimState::HeavyForward},
             {10, RequestAnimState::NormalAttack}}) {
        // The idle tick ends the push of the case before, so the held ticks count from zero again.
        // With 9 of them before the attack it is still heavy, with 10 it is a normal one.
        Press({0, 0});
        for (int i = 0; i < ticks; ++i) Press({1, 0});
        EXPECT_EQ(Press({1, 0}, &Input::NormalAttack), expected) << ticks;
    }
    Press({0, 0});
    EXPECT_EQ(Press({0, 1}, &Input::NormalAttack), RequestAnimState::HeavyUp);
    Press({0, 0});
    EXPECT_EQ(Press({1, 1}, &Input::NormalAttack), RequestAnimState::NormalAttack) << "diagonals don't count";
}

TEST_F(ActionsTest, DefendBlocksAndDodges) {
    EXPECT_EQ(Press({0, 0}, &Input::Defend), RequestAnimState::Block);
    EXPECT_EQ(Press({1, 0}, &Input::Defend), RequestAnimState::DodgeForward);
    fighter.CharacterInfo.StunnedInfo.ShieldStunnedFrames = 3;
    // Shield stun makes EditInput press Defend and empty the stick, so this gives Block and not
    // DodgeForward.
    EXPECT_EQ(Press({1, 0}), RequestAnimState::Block) << "the shield stays up";
    fighter.CharacterInfo.StunnedInfo = {.StunnedFrames = 0, .ShieldStunnedFrames = 0};
    fighter.CharacterInfo.GeneralInfo.ShieldAmount = 0;
    Enter(fighter, CharacterStateType::Block);
    EXPECT_EQ(Press({0, 0}, &Input::Defend, false), RequestAnimState::Dizzy);
}

TEST_F(ActionsTest, EarlyPressesWaitForTheEndOfTheLanding) {
    Enter(fighter, CharacterStateType::Land);
    fighter.CharacterInfo.LagInfo.Land = 4;
    EXPECT_EQ(Press({0, 0}, &Input::Grab), RequestAnimState::None);
    // A tick equal to the lag still waits; the next one plays the grab back.
    fighter.CharacterState.FramesAlive = 4;
    EXPECT_EQ(Press({0, 0}), RequestAnimState::None);
    fighter.CharacterState.FramesAlive = 5;
    EXPECT_EQ(Press({0, 0}), RequestAnimState::Grab);

    fighter.CharacterState.FramesAlive = 1;
    Press({0, 0}, &Input::Grab);
    fighter.CharacterState.FramesAlive = 5;
    EXPECT_EQ(Press({0, 0}, &Input::NormalAttack), RequestAnimState::NormalAttack) << "the fresh press wins";
    // The fresh attack has emptied the whole queue, so the grab doesn't follow a tick later.
    EXPECT_EQ(Press({0, 0}), RequestAnimState::None);
}

}  // namespace
}  // namespace vorlan::sim
