/*
 * Runs the arena as a player would meet it, with the game, an input and LocalMatch as objects of
 * one scene, and steps the engine by hand. The tests cover how soon a key moves the fighter, that
 * a next match follows, that a handler which throws doesn't keep others from hearing, and that a
 * game ended within its own update lives until that update is over. Conditions are awaited with a
 * limit of frames, so a match that hangs fails its test.
 */
#include "match/flow/LocalMatch.h"
#include "engine/objects/Engine.h"
#include "match/flow/GameManager.h"
#include "match/flow/SimInputProvider.h"
#include "match/flow/SimRunner.h"

#include <gtest/gtest.h>

using namespace vorlan;

namespace {

class RightwardInput : public SimInputProvider {
public:
    // Static, so a test can press the key without a reference to the component. It outlasts the
    // test, and the fixture has to release it.
    static inline bool isHeld = false;

    std::pair<sim::Input, sim::SimInputFlags> PollInput(int) override {
        sim::Input input{};
        if (isHeld) input.Directional.X = 1;
        return {input, sim::SimInputFlags::Repeatable};
    }
};

struct LocalMatchTest : testing::Test {
    Engine engine;

    LocalMatchTest() {
        RightwardInput::isHeld = false;
        // The request is static too, and its seed grows while matches are played, so the fixture
        // sets it whole for each test.
        LocalMatch::Request = {.Players = {"Spartacus"}, .Bots = {"Thor:easy"}};
        NewObject("Game").AddComponent<GameManager>();
        NewObject("Input").AddComponent<RightwardInput>();
        NewObject("Match").AddComponent<LocalMatch>().pauseBetweenMatches = 1;
    }
    ~LocalMatchTest() override { SimRunner::ShutdownAll(true); }

    // The condition is asked once more after the last step: with one frame left, a state reached
    // by that very step still counts.
    bool StepUntil(const std::function<bool()>& isSo, int frames) {
        while (frames-- > 0 && !isSo()) engine.Step();
        return isSo();
    }
};

TEST_F(LocalMatchTest, PlayerMovesWithinThreeFramesOfTheKey) {
    auto isFree = [] {
        // There is no local player until the match has put him in, so he is asked for before the
        // frame.
        return GameManager::GetLocalPlayer() &&
               GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::Gameplay;
    };
    ASSERT_TRUE(StepUntil(isFree, 60 * 20));
    for (int i = 0; i < 60; ++i) engine.Step();  // he lands
    // With a wall or the bot at his right he couldn't move, and the test would blame the input for
    // it.
    auto hasRoom = [] { return !GameManager::GetLocalPlayer()->CollisionInfo.right; };
    ASSERT_TRUE(StepUntil(hasRoom, 600)) << "the bot never gets out of his way";
    // Taken right before the key goes down, so that the distance comes from the three steps alone.
    const float before = GameManager::GetLocalPlayer()->Transform2D.Position.X.ToFloat();
    RightwardInput::isHeld = true;
    for (int i = 0; i < 3; ++i) engine.Step();
    EXPECT_GT(GameManager::GetLocalPlayer()->Transform2D.Position.X.ToFloat(), before + 0.02f);
    EXPECT_FALSE(GameManager::AllLocalCharactersDead());
}

TEST_F(LocalMatchTest, NextMatchFollowsTheLast) {
    // PlayNext raises the seed before it starts a match, so a higher seed is the sign that the
    // next one was asked for.
    const int first = LocalMatch::Request.Seed;
    ASSERT_TRUE(
        StepUntil([&] { return LocalMatch::Request.Seed > first; }, 60 * 60 * 12));  // one who stands still loses
    // The seed rises before the views are loaded and the match is started in a routine, which may
    // need one more step.
    engine.Step();
    EXPECT_TRUE(GameManager::SimRunning());
    // A clock near zero tells the new match from the old one.
    EXPECT_LT(GameManager::MatchTime().ToFloat(), 1);
}

// Whoever comes after him in the scene has to know of the match all the same.
TEST_F(LocalMatchTest, WhoThrowsAtItsStartOrEndHarmsNobodyElse) {
    struct Forgetful : SimCallbacks {
        void OnGameStart(sim::SimGame&) override { throw std::logic_error("gone"); }
        void OnGameDestroyed(sim::SimGame&) override { throw std::logic_error("gone"); }
    };
    struct Witness : SimCallbacks {
        int heard = 0;
        void OnGameStart(sim::SimGame&) override { ++heard; }
        void OnGameDestroyed(sim::SimGame&) override { ++heard; }
    };
    const LogCapture log;
    NewObject("Forgetful").AddComponent<Forgetful>();
    const Witness& witness = NewObject("Witness").AddComponent<Witness>();
    ASSERT_TRUE(StepUntil([] { return GameManager::SimRunning(); }, 60));
    // One call for the start, and a second for the end below, although the other component threw
    // both times.
    EXPECT_EQ(witness.heard, 1);
    SimRunner::ShutdownAll(true);
    EXPECT_EQ(witness.heard, 2);
    EXPECT_FALSE(GameManager::SimRunning());
    // Two throws, each with a line of its own in the log.
    EXPECT_EQ(std::ranges::count(log.errors, '\n'), 2) << log.errors;
}

// As a handler does that begins the rematch.
TEST_F(LocalMatchTest, GameLivesUntilItsUpdateIsOver) {
    ASSERT_TRUE(StepUntil([] { return GameManager::SimRunning(); }, 60));
    // Its count shows whether the second handler still exists: the test holds one share and the
    // handler another, which makes two.
    auto kept = std::make_shared<int>();
    bool wasAlive = false;
    sim::SimGame& game = *GameManager::Game();
    // Ends the match in the middle of the update. Were the game destroyed at once, the handler
    // below would be gone and the count down to one already here.
    game.AddViewUpdate([&](sim::SimGame&) {
        SimRunner::ShutdownAll(true);
        wasAlive = kept.use_count() > 1;
    });
    game.AddViewUpdate([kept](sim::SimGame&) {});
    engine.Step();
    EXPECT_TRUE(wasAlive);
    // After the step the handler has given back its share, so the game was put off but not leaked.
    EXPECT_EQ(kept.use_count(), 1);
    EXPECT_FALSE(GameManager::SimRunning());
}

}  // namespace
