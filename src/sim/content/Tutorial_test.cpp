#include "sim/content/ShippedContent.h"
#include "sim/rules/TutorialStepData.h"
#include "sim/tuning/CharacterStateData.h"

using namespace vorlan;
using namespace vorlan::sim;

// A pupil who does what each lesson asks for, with the buttons that it lets him use.
class TutorialTest : public ShippedContent {
protected:
    const TutorialInfo& Lessons() const { return frame->Global().TutorialInfo; }
    const TutorialStepInfo& Lesson() const { return Lessons().CurrentStepInfo; }
    bool IsEvery(int ticks) const { return frame->Number % ticks == 0; }

    const Character* Pupil() const {
        for (const Character& character : frame->GetAllCharacters())
            if (!character.Fields.Player.IsNone()) return &character;
        return nullptr;
    }

    // To the side and up, with a second jump where the first one ends.
    Input GoTo(FixedVector2 place) const {
        Input input{};
        FixedVector2 way = place - Pupil()->Transform2D.Position;
        if (FixedMath::Abs(way.X) > Fixed(1) / 2) input.Directional.X = FixedMath::Sign(way.X);
        const CharacterStateData* state = Pupil()->CharacterState.CurrentState();
        bool isRising = state && (state->StateType == CharacterStateType::Jump ||
                                     Pupil()->CharacterInfo.GeneralInfo.Velocity.Y > Fixed(2));
        bool isOnGround = Pupil()->CollisionInfo.below;  // held from there, or it becomes a hop
        if (way.Y > Fixed(1) && FixedMath::Abs(way.X) < Fixed(3))
            input.Jump = isRising || (isOnGround ? frame->Number % 40 < 12 : IsEvery(2));
        return input;
    }

    Input Strike(SimButton Input::* button, Fixed reach) const {
        const Character* partner = frame->GetCharacter(Lessons().Bots[0]);
        if (!partner || !Pupil()) return {};
        FixedVector2 way = partner->Transform2D.Position - Pupil()->Transform2D.Position;
        Input input = GoTo(partner->Transform2D.Position);
        if (FixedMath::Abs(way.X) > reach || FixedMath::Abs(way.Y) > Fixed(1)) return input;
        input.Directional = {IsEvery(2) ? FixedMath::Sign(way.X) : Fixed(0), 0};  // turns to the partner
        input.*button = IsEvery(40);
        return input;
    }

    Input Answer() const {
        if (!Pupil()) return {};
        switch (Lesson().StepType) {
            case TutorialStepTypes::Waypoints:
                return GoTo(frame->GetTutorialWaypoint(Lesson().CurrentWaypoint)->Transform2D.Position);
            case TutorialStepTypes::KnockoutBot:
                return Strike(&Input::HeavyAttack, 1);
            case TutorialStepTypes::ExecuteAction:
                break;
            default:
                return {};
        }
        switch (Lesson().ExecuteActionType) {
            case TutorialActionTypes::NormalAttack:
                return Strike(&Input::NormalAttack, 1);
            case TutorialActionTypes::HeavyAttack:
                return Strike(&Input::HeavyAttack, 1);
            case TutorialActionTypes::SpecialAttack:
                return Strike(&Input::SpecialAttack, 3);
            default: {
                Input input{};
                input.Defend = true;
                return input;
            }
        }
    }

    void Play(int tick) {
        SimSeatInput seat{.Input = WriteInput(Answer())};
        bool hasSeenAll = Lesson().StepType == TutorialStepTypes::ChooseCharacter && Lesson().StepIteration == 3;
        if (hasSeenAll && IsEvery(60)) seat.Payload = setup.PlayerPayload(0);
        if (Lesson().StepType == TutorialStepTypes::ReadMessage && IsEvery(60)) {
            seat.Flags = SimInputFlags::Command;
            seat.Payload = WriteCommand(PlayerCommands::ContinueTutorialCommand);
        }
        frame->Simulate({.Tick = tick, .Seats = {seat}}, true);
        frame->Reset();
    }

    void PlayToTheEnd(const char* fighter, int32_t seed) {
        constexpr int TicksForALesson = 60 * 60 * 5;
        setup = PrepareMatch({.Mode = "tutorial", .Players = {fighter}, .Seed = seed});
        made = setup.FrameMaker()();
        made->Start();
        frame = static_cast<Frame*>(made.get());
        int lesson = 0, since = 0;
        for (int tick = 1; frame->Global().GameState.IsPlaying(); ++tick) {
            Play(tick);
            if (Lessons().CurrentStepId != lesson) lesson = Lessons().CurrentStepId, since = tick;
            ASSERT_LT(tick - since, TicksForALesson) << fighter << ", seed " << seed << ": stuck in lesson " << lesson;
        }
        EXPECT_EQ(size_t(lesson) + 1, SimAssetDB::Find<TutorialData>("Tutorial")->Steps.size());
        EXPECT_TRUE(Lessons().InformedTutorialDone);
    }

private:
    MatchSetup setup;
    std::unique_ptr<SimFrameBase> made;
    Frame* frame = nullptr;
};

// With --gtest_shuffle and --gtest_repeat it is another seed each time.
TEST_F(TutorialTest, LeadsAPupilThroughEveryLesson) {
    for (const char* fighter : {"Spartacus", "Thor", "Anubis", "Cupid"})
        PlayToTheEnd(fighter, testing::UnitTest::GetInstance()->random_seed());
}
