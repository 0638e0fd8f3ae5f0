/*
 * Checks that a thing appears once per entry into the state, however many frames that lasts, and
 * that one whose time has not come does not appear.
 */
#include "match/view/spare/AnimationStateSpawn.h"

#include "engine/objects/Engine.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(AnimationStateSpawnTest, SpawnsOncePerEntryIntoTheState) {
    Engine engine;
    auto moves = std::make_unique<AnimatorController>();
    moves->states = {{.name = "Idle"}, {.name = "Cheer"}};
    auto confetti = std::make_unique<Template>();
    confetti->object = std::make_unique<SceneObject>("Confetti");

    SceneObject& fighter = NewObject("Fighter");
    auto& animator = fighter.AddComponent<Animator>();
    animator.controller = *moves;
    auto& script = fighter.AddComponent<AnimationStateSpawn>();
    script.state = "Cheer";
    script.objectsToSpawn = {{*confetti, 0}, {*confetti, 0.5f}};  // the second one waits for a clip that never runs
    // Cheer has not been played yet, so nothing may be there.
    engine.Step();
    EXPECT_EQ(fighter.ChildCount(), 0);
    for (int round = 1; round <= 2; ++round) {
        animator.Play("Cheer");
        for (int i = 0; i < 3; ++i) engine.Step();
        // Three frames add just one child. Earlier ones stay, so the count equals the round.
        EXPECT_EQ(fighter.ChildCount(), round);
        animator.Play("Idle");
    }
}

}  // namespace
}  // namespace vorlan
