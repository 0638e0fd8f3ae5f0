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

    void ExpectUnhurt() const {
        for (const Character& character : frame->GetAllCharacters())
            if (!character.CharacterInfo.CharacterBotInfo.IsBot)
                EXPECT_EQ(character.CharacterInfo.GeneralInfo.TotalDamage, 0);
    }

    // He reads slowly what a shield is for.
    void Play(int tick, int ticksOfLesson) {
        constexpr int TicksToRead = 60 * 6;
        const bool isReading = Lesson().ExecuteActionType == TutorialActionTypes::Defend && ticksOfLesson < TicksToRead;
        if (isReading) ExpectUnhurt();
        SimSeatInput seat{.Input = WriteInput(isReading ? Input{} : Pupil(*frame).Answer())};
        bool hasSeenAll = Lesson().StepType == TutorialStepTypes::ChooseCharacter && Lesson().StepIteration == 3;
        if (hasSeenAll && IsEvery(60)) seat.Payload = setup.PlayerPayload(0);
        if (Lesson().StepType == TutorialStepTypes::ReadMessage && IsEvery(60)) {
            seat.Flags = SimInputFlags::Command;
            seat.Payload = WriteCommand(PlayerCommands::ContinueTutorialCommand);
        }
        const bool isOverTheEdge = Lesson().StepType == TutorialStepTypes::Waypoints && Lessons().AllowedInput.Jump &&
                                   Lesson().StepIteration == 2;
        if (isOverTheEdge && !std::exchange(hasFallen, true))
            for (Character& character : frame->GetAllCharacters()) character.Transform2D.Position = {10, -8};
        frame->Simulate({.Tick = tick, .Seats = {seat}}, true);
        frame->Reset();
    }

    void PlayToTheEnd(const char* fighter, int32_t seed) {
        constexpr int TicksForALesson = 60 * 30;
        setup = PrepareMatch({.Mode = "tutorial", .Players = {fighter}, .Seed = seed});
        made = setup.FrameMaker()();
        made->Start();
        frame = static_cast<Frame*>(made.get());
        int lesson = 0, since = 0;
        hasFallen = false;
        for (int tick = 1; frame->Global().GameState.IsPlaying(); ++tick) {
            Play(tick, tick - since);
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
    bool hasFallen = false;  // once, too deep to come back
};

TEST_F(TutorialTest, LeadsAPupilThroughEveryLesson) {
    for (const char* fighter : {"Spartacus", "Thor", "Anubis", "Cupid"})
        PlayToTheEnd(fighter, testing::UnitTest::GetInstance()->random_seed());
}
