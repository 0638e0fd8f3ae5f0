/*
 * Drives sequences through engine.Step() with chosen frame lengths and compares positions, calls
 * and ends with the timeline worked out by hand. Separate tests cover the end points of the eases,
 * the Curve between and beyond its keys, and SmoothDamp at two frame rates.
 */
#include "engine/objects/Tween.h"
#include "engine/objects/Curve.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Numbers.h"
#include "engine/objects/Rectangle.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

TEST(Tween, SequenceMovesCallsAndEndsExactly) {
    Engine engine;
    Rectangle& card = NewObject("card").AddComponent<Rectangle>();
    std::vector<std::string> notes;
    auto sequence = TweenSequence::New();
    // With the interval put in front, the first move runs from 0.1 to 0.4, the call comes at 0.35
    // and the second move runs from 0.4 to 0.6.
    sequence->Insert(0, MoveAnchored(card, {100, 0}, 0.3f, Ease::OutBack))
        .Insert(0.3f, MoveAnchored(card, {100, 50}, 0.2f))
        .InsertCallback(0.25f, [&] { notes.push_back("call"); })
        .PrependInterval(0.1f)
        .OnKill([&] { notes.push_back("over"); });
    // Set after the tweens were made, since they read their start only when they begin. The 5 in z
    // has to survive.
    card.anchoredPosition = {20, 0, 5};
    sequence->Play();
    engine.Step(0.05f);
    EXPECT_EQ(card.anchoredPosition.x, 20);
    // At 0.3 the first move is two thirds through, and OutBack puts x at about 107.
    engine.Step(0.25f);
    EXPECT_GT(card.anchoredPosition.x, 100);  // past its goal
    for (int i = 0; i < 6; ++i) engine.Step(0.1f);
    EXPECT_EQ(card.anchoredPosition, glm::vec3(100, 50, 5));
    EXPECT_THAT(notes, testing::ElementsAre("call", "over"));
    EXPECT_FALSE(sequence->IsPlaying());
}

TEST(Tween, KilledOrOrphanedOnesLeaveThingsAsTheyAre) {
    Engine engine;
    SceneObject &stays = NewObject("stays"), &goes = NewObject("goes");
    int ends = 0;
    auto first = TweenSequence::New(), second = TweenSequence::New();
    first->Insert(0, MoveLocal(stays, {10, 0, 0}, 1, Ease::Linear)).OnKill([&] { ++ends; });
    second->Insert(0, MoveLocal(goes, {10, 0, 0}, 1, Ease::Linear)).OnKill([&] { ++ends; });
    first->Play();
    second->Play();
    engine.Step(0.5f);
    // Half of a linear second has passed, so x stays at 5.
    first->Kill();
    Destroy(&goes);
    engine.Step(0.1f);
    engine.Step(0.1f);
    EXPECT_FLOAT_EQ(stays.transform.LocalPosition().x, 5);
    EXPECT_FALSE(second->IsPlaying());
    // One end comes from Kill(), the other from the destroyed target.
    EXPECT_EQ(ends, 2);
}

TEST(Tween, EveryEaseBeginsAtZeroAndEndsAtOne) {
    for (const auto& [ease, name] : EnumEntries<Ease>) {
        EXPECT_NEAR(Eased(ease, 0), 0, 1e-5f) << name;
        EXPECT_NEAR(Eased(ease, 1), 1, 1e-5f) << name;
    }
}

TEST(Curve, PassesItsKeysAndFollowsTheirSlopes) {
    const Curve curve{{{0, 0, 0, 4}, {0.5f, 1}, {1, 0}}};
    EXPECT_EQ(curve.Evaluate(-1), 0);
    EXPECT_EQ(curve.Evaluate(0.5f), 1);
    EXPECT_EQ(curve.Evaluate(2), 0);
    // A slope of 4 at the first key gives about 0.04 after 0.01.
    EXPECT_NEAR(curve.Evaluate(0.01f), 0.04f, 0.002f);
    EXPECT_FLOAT_EQ(curve.Evaluate(0.75f), 0.5f);
    EXPECT_EQ(Curve().Evaluate(1), 0);
}

TEST(Numbers, DampedStepArrivesWithoutOvershootWhateverTheFrameRate) {
    float fast = 0, slow = 0, fastVelocity = 0, slowVelocity = 0;
    for (int i = 0; i < 60; ++i) {
        fast = SmoothDamp(fast, 10, fastVelocity, 0.2f, 1 / 60.0f);
        EXPECT_LE(fast, 10);
        // Sixty short steps and fifteen of four times the length both cover one second.
        if (i % 4 == 3) slow = SmoothDamp(slow, 10, slowVelocity, 0.2f, 4 / 60.0f);
    }
    EXPECT_NEAR(fast, slow, 1e-3f);
    EXPECT_NEAR(fast, 10, 0.01f);
}

}  // namespace
}  // namespace vorlan
