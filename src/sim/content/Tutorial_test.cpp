/*
 * Plays the tutorial from its start, either with a pupil who answers each lesson as it asks or
 * with fixed presses that imitate a clumsy one. Begin makes a new match, and Play adds to each
 * tick what the lesson needs besides buttons: the choice of a character and the command to read
 * on. The tests wait for a certain lesson, act, and then look at the lesson's progress and at the
 * damage.
 */
#include "sim/content/Pupil.h"
#include "sim/content/ShippedContent.h"
#include "sim/rules/TutorialStepData.h"

using namespace vorlan;
using namespace vorlan::sim;

class TutorialTest : public ShippedContent {
protected:
    const TutorialInfo& Lessons() const { return frame->Global().TutorialInfo; }
    const TutorialStepInfo& Lesson() const { return Lessons().CurrentStepInfo; }
    bool IsEvery(int ticks) const { return frame->Number % ticks == 0; }

    void Begin(const char* fighter, int32_t seed) {
        setup = PrepareMatch({.Mode = "tutorial", .Players = {fighter}, .Seed = seed});
        frame = StartMatch(setup);
    }

    void ExpectUnhurt() const {
        for (const Character& character : frame->GetAllCharacters())
            if (!character.CharacterInfo.CharacterBotInfo.IsBot)
                EXPECT_EQ(character.CharacterInfo.GeneralInfo.TotalDamage, 0);
    }

    void Play(const Input& input) {
        SimSeatInput seat{.Input = WriteInput(input)};
        // The payload that names the player's fighter is held back until the third iteration of
        // the choice, and then goes in at one tick in 60.
        bool hasSeenAll = Lesson().StepType == TutorialStepTypes::ChooseCharacter && Lesson().StepIteration == 3;
        if (hasSeenAll && IsEvery(60)) seat.Payload = setup.PlayerPayload(0);
        if (Lesson().StepType == TutorialStepTypes::ReadMessage && IsEvery(60)) {
            seat.Flags = SimInputFlags::Command;
            seat.Payload = WriteCommand(PlayerCommands::ContinueTutorialCommand);
        }
        frame->Simulate({.Tick = frame->Number + 1, .Seats = {seat}}, true);
        frame->Reset();
    }

    // As somebody does who then waits to see what comes of it.
    void Press(SimButton Input::* button, int ticks) {
        // With 0 ticks of pressing this is a plain wait of 70 ticks, which some tests use to let
        // the partner arrive.
        constexpr int TicksToLook = 70;
        for (int tick = 0; tick < ticks + TicksToLook; ++tick) {
            Input input{};
            input.*button = tick < ticks;
            Play(input);
        }
    }

    // Also ends when the match is over, so that a lesson that doesn't come can't hold up the test.
    void LearnUntil(TutorialActionTypes action) {
        while (Lesson().ExecuteActionType != action && frame->Global().GameState.IsPlaying())
            Play(Pupil(*frame).Answer());
    }

    // Whenever he is to come back over the edge, he falls too deep for it.
    void Fall() {
        // The exchange stores the new answer and gives back the old one, so he falls once as the
        // condition begins to hold and not in each tick of it. It has to lapse before he can fall
        // again.
        const bool wasComingBack =
            std::exchange(isComingBack, Lesson().StepType == TutorialStepTypes::Waypoints &&
                                            Lessons().AllowedInput.Jump && Lesson().StepIteration == 1);
        if (wasComingBack || !isComingBack) return;
        ++falls;
        for (Character& character : frame->GetAllCharacters()) character.Transform2D.Position = {10, -8};
    }

    void PlayToTheEnd(const char* fighter, int32_t seed) {
        constexpr int TicksForALesson = 60 * 30, TicksToRead = 60 * 6;
        Begin(fighter, seed);
        int lesson = 0, since = 0;
        falls = 0;
        while (frame->Global().GameState.IsPlaying()) {
            // He reads slowly what a shield is for.
            const int ticksOfLesson = frame->Number - since;
            const bool isReading =
                Lesson().ExecuteActionType == TutorialActionTypes::Defend && ticksOfLesson < TicksToRead;
            // While he reads, no input goes in for 360 ticks, and his partner mustn't hurt him in
            // that time.
            if (isReading) ExpectUnhurt();
            Play(isReading ? Input{} : Pupil(*frame).Answer());
            Fall();
            // A new lesson starts the count anew, so the limit of 1800 ticks holds for each one
            // and not for the whole tutorial.
            if (Lessons().CurrentStepId != lesson) lesson = Lessons().CurrentStepId, since = frame->Number;
            ASSERT_LT(ticksOfLesson, TicksForALesson) << fighter << ", seed " << seed << ": stuck in lesson " << lesson;
        }
        // The ids count from 0, so the last of 12 steps would have the id 11.
        EXPECT_EQ(size_t(lesson) + 1, SimAssetDB::Find<TutorialData>("Tutorial")->Steps.size());
        EXPECT_TRUE(Lessons().InformedTutorialDone);
        EXPECT_EQ(falls, 3) << "he may try again, and passes in the end";
    }

    std::unique_ptr<Frame> frame;

private:
    MatchSetup setup;
    int falls = 0;
    bool isComingBack = false;
};

TEST_F(TutorialTest, LeadsAPupilThroughEveryLesson) {
    // GoogleTest's own seed, which the message of a stuck lesson names so that the run can be
    // repeated.
    for (const char* fighter : {"Spartacus", "Thor", "Anubis", "Cupid"})
        PlayToTheEnd(fighter, testing::UnitTest::GetInstance()->random_seed());
}

// Before he can jump he couldn't come back.
TEST_F(TutorialTest, StopsAtTheEdgeWhoeverRunsTheWrongWay) {
    constexpr int TicksToCross = 60 * 6;
    for (const char* fighter : {"Spartacus", "Thor", "Cupid"}) {
        Begin(fighter, 1);
        while (Lesson().StepType != TutorialStepTypes::Waypoints) Play({});
        for (int tick = 0; tick < TicksToCross; ++tick) {
            Play({.Directional = {-1, 0}});
            // Looks at everybody in each of the 360 ticks, so that a short fall with a return
            // isn't missed.
            for (const Character& character : frame->GetAllCharacters())
                ASSERT_GT(character.Transform2D.Position.Y, 0) << fighter << ", tick " << tick;
        }
    }
}

TEST_F(TutorialTest, CountsEachBlowOfWhoeverStandsStill) {
    for (const char* fighter : {"Spartacus", "Thor", "Cupid"}) {
        Begin(fighter, 1);
        LearnUntil(TutorialActionTypes::NormalAttack);
        Press(&Input::NormalAttack, 0);  // his partner has just come
        // Stops one short of the total, because the last blow would end the lesson and its count:
        // with a total of 3, blows 1 and 2 are checked.
        for (int blow = 1; blow < Lesson().TotalIterations; ++blow) {
            Press(&Input::NormalAttack, 7);
            EXPECT_EQ(Lesson().StepIteration, blow) << fighter;
        }
    }
}

// Whoever only taps makes his partner strike as well, and isn't hit.
TEST_F(TutorialTest, KeepsAShieldUpThatIsLetGoTooEarly) {
    constexpr int Tries = 5;
    for (const char* fighter : {"Spartacus", "Thor", "Cupid"})
        for (int ticks : {2, 14, 18, 24}) {
            Begin(fighter, 1);
            LearnUntil(TutorialActionTypes::Defend);
            Press(&Input::Defend, 0);
            // The lesson may be passed before the five tries are used up; further presses would
            // then go into the next one.
            for (int i = 0; i < Tries && Lesson().ExecuteActionType == TutorialActionTypes::Defend; ++i)
                Press(&Input::Defend, ticks);
            EXPECT_NE(Lesson().ExecuteActionType, TutorialActionTypes::Defend) << fighter << ", " << ticks << " ticks";
            ExpectUnhurt();
        }
}

// However briefly he presses, and soon or late the second time.
TEST_F(TutorialTest, LeadsWhoeverJumpsTwiceToTheHighRing) {
    constexpr int TicksToStand = 60, TicksToLand = 120;
    for (const char* fighter : {"Spartacus", "Thor", "Cupid"})
        for (const int ticksHeld : {2, 6, 8})
            for (const int second : {9, 14, 22}) {
                // Each of the 27 combinations gets a new match, for a successful jump ends the
                // lesson.
                Begin(fighter, 1);
                // There is a lesson with waypoints before jumping is allowed, so the type alone
                // would stop too early.
                while (Lesson().StepType != TutorialStepTypes::Waypoints || !Lessons().AllowedInput.Jump)
                    Play(Pupil(*frame).Answer());
                const int lesson = Lessons().CurrentStepId;
                // Lets him come to rest from the pupil's last input, so that each jump starts from
                // standing.
                for (int tick = 0; tick < TicksToStand; ++tick) Play({});
                // Two presses of equal length: 6 ticks held and the second after 14 press in ticks
                // 0 to 5 and 14 to 19. The tightest case, 8 and 9, lets go for tick 8 alone.
                for (int tick = 0; tick < TicksToLand; ++tick)
                    Play({.Jump = tick < ticksHeld || (tick >= second && tick < second + ticksHeld)});
                EXPECT_NE(Lessons().CurrentStepId, lesson)
                    << fighter << ", " << ticksHeld << " ticks, then after " << second;
            }
}
