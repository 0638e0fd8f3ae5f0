/*
 * Puts fighters into falls, ledges and damage by hand and checks which line they would read. The
 * fixture sets up a lesson with blocked input, in which only moving and jumping are allowed, and a
 * bot. The tests of the first match clear that lesson, so that the special counts as enabled too,
 * and then call TipFor instead of WhatToDo.
 */
#include "hud/LessonAdvice.h"

#include "sim/character/FighterArena.h"

namespace vorlan {
namespace {

using sim::Character;
using sim::CharacterStateType;

class LessonAdviceTest : public sim::FighterArena {
protected:
    void SetUp() override {
        Start();
        sim::TutorialInfo& lessons = frame->Global().TutorialInfo;
        lessons.IsInputBlocked = true;
        lessons.AllowedInput.Directional = lessons.AllowedInput.Jump = true;
        lessons.Bots[0] = AddFighter(6, 1).EntityRef();
    }
    std::string_view Told(const Character& player) { return WhatToDo(*frame, &player).text; }
    // Changes only the kind of step and its action, and leaves the rest of the lesson as it is.
    void Teach(sim::TutorialActionTypes action) {
        sim::TutorialStepInfo& step = frame->Global().TutorialInfo.CurrentStepInfo;
        step.StepType = sim::TutorialStepTypes::ExecuteAction;
        step.ExecuteActionType = action;
    }
};

TEST_F(LessonAdviceTest, HelpsWhoeverCantDoWhatTheLessonAsks) {
    Teach(sim::TutorialActionTypes::Defend);
    Character& player = AddFighter(5, 0);
    EXPECT_EQ(Told(player), "defend");

    Enter(player, CharacterStateType::Hang);  // nobody strikes him there
    EXPECT_EQ(Told(player), "climb");
    EXPECT_EQ(WhatToDo(*frame, &player).action, "Jump");
    // He can still climb without a jump, so the line stays and only its action changes.
    frame->Global().TutorialInfo.AllowedInput.Jump = false;
    EXPECT_EQ(WhatToDo(*frame, &player).action, "Horizontal");

    frame->Global().TutorialInfo.AllowedInput.Jump = true;
    Enter(player, CharacterStateType::Fall);
    // The height alone would count as a fall, but he still has ground below him until the flag is
    // cleared.
    player.Transform2D.Position.Y = -3;
    EXPECT_EQ(Told(player), "defend");  // some arenas have ground there
    player.CollisionInfo.below = false;
    EXPECT_EQ(Told(player), "return");
}

TEST_F(LessonAdviceTest, NamesToWhoeverFallsOnlyWhatHeHasLeft) {
    frame->Global().TutorialInfo = {};
    // Above 100 damage this rival would earn the "fight" tip, so the last case proves that a
    // helpless fall silences it.
    AddFighter(2, 0).CharacterInfo.GeneralInfo.TotalDamage = 120;  // there would be other things to tell
    Character& player = AddFighter(0, 0);
    Enter(player, CharacterStateType::Fall);
    player.CollisionInfo.below = false;
    player.Transform2D.Position = {0, -3};
    struct Case {
        int jumpsUsed, risesUsed;
        std::string_view hint;
    };
    // One use spends either move. The jump is named as long as it is left, whatever became of the
    // special, and with both spent the default line's empty text is expected.
    for (const Case& each : {Case{0, 0, "return"}, {0, 1, "return"}, {1, 0, "rise"}, {1, 1, ""}}) {
        player.CollisionInfo.AirStateExecutionsCount = 2;
        player.CollisionInfo.AirStateExecutions[0] = {sim::AirStateExecutionType::JumpAir, each.jumpsUsed};
        player.CollisionInfo.AirStateExecutions[1] = {sim::AirStateExecutionType::SpecialAirUp, each.risesUsed};
        EXPECT_EQ(TipFor(*frame, player).value_or(LessonLine{}).text, each.hint)
            << each.jumpsUsed << " jumps and " << each.risesUsed << " rises used";
    }
}

TEST_F(LessonAdviceTest, TellsInTheFirstMatchHowToComeBackAndWhyOneWasLost) {
    frame->Global().TutorialInfo = {};
    Character& player = AddFighter(0, 0);
    EXPECT_FALSE(TipFor(*frame, player));

    // The rival stands on the ground beside him with more than 100 damage, which is all that this
    // tip needs.
    AddFighter(2, 0).CharacterInfo.GeneralInfo.TotalDamage = 120;
    EXPECT_EQ(TipFor(*frame, player)->text, "fight");

    player.Transform2D.Position = {0, -3};
    player.CollisionInfo.below = false;
    EXPECT_EQ(TipFor(*frame, player)->text, "return");
    // Only the jump is listed, and used up. The special has no entry, so it counts as unused and
    // is the next advice.
    player.CollisionInfo.AirStateExecutionsCount = 1;
    player.CollisionInfo.AirStateExecutions[0] = {sim::AirStateExecutionType::JumpAir, 9};
    EXPECT_EQ(TipFor(*frame, player)->text, "rise");

    // Death is looked at before the fall. He has taken no damage yet, so there is nothing to
    // explain until the 120 below pass the limit of 80.
    player.CharacterInfo.GeneralInfo.IsDead = true;
    EXPECT_FALSE(TipFor(*frame, player));  // nothing saves him now
    player.CharacterInfo.GeneralInfo.TotalDamage = 120;
    EXPECT_EQ(TipFor(*frame, player)->text, "flight");
}

}  // namespace
}  // namespace vorlan
