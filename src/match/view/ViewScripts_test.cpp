/*
 * Tests two view scripts in an engine without a match, stepping it by hand. MoveToGlobal has to
 * leave exactly one copy in the scene when its parent goes, and none when the copy or the whole
 * scene goes. CharacterEffectsController has to start a delayed part anew in each round of play
 * and reset.
 */
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "match/view/CharacterEffectsController.h"
#include "match/view/MoveToGlobal.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace vorlan {
namespace {

int CountOf(std::string_view name) {
    const std::vector<SceneObject*> objects = Engine::Current().ActiveScene().Children();
    return int(std::ranges::count_if(objects, [&](const SceneObject* object) { return object->name == name; }));
}

TEST(MoveToGlobalTest, LeavesOneCopyThatLeavesNone) {
    Engine engine;
    SceneObject& arrow = NewObject("Arrow");
    SceneObject& sparks = NewObject("Sparks", &arrow);
    auto& script = sparks.AddComponent<MoveToGlobal>();
    // With both flags on, one destruction could leave two copies; the count of 1 below rules that
    // out.
    script.moveOnDisable = script.moveOnDestroy = true;
    arrow.transform.SetPosition({3, 2, 0});
    engine.Step();
    Destroy(&arrow);
    engine.Step();
    ASSERT_EQ(CountOf("Sparks(Clone)"), 1);
    SceneObject* copy = engine.ActiveScene().Find("Sparks(Clone)");
    EXPECT_EQ(copy->transform.Position(), glm::vec3(3, 2, 0));
    Destroy(copy);
    engine.Step();
    EXPECT_EQ(CountOf("Sparks(Clone)"), 0);
}

TEST(CharacterEffectsTest, WhatABuiltInEffectShowsLaterComesEachTimeItPlays) {
    Engine engine;
    // Flash and Smoke both begin inactive. Playing Flash has to start its DelayActivate, which
    // shows Smoke half a second later.
    engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [{"name": "Fighter",
        "components": [{"type": "CharacterEffectsController", "particlesHolder": "Fighter/Particles"}],
        "children": [{"name": "Particles", "children": [{"name": "Flash", "active": false,
            "components": [{"type": "DelayActivate", "Delay": 0.5, "toEnable": "Fighter/Smoke"}]}]},
            {"name": "Smoke", "active": false}]}]})")));
    const SceneObject& scene = engine.ActiveScene();
    auto& effects = *scene.Find("Fighter")->GetComponent<CharacterEffectsController>();
    SceneObject& smoke = *scene.Find("Fighter/Smoke");
    EffectConfigAsset effect;
    effect.particle.particleEffect = "Flash";
    effect.particle.onlyStopOnReset = true;
    for (int round = 0; round < 3; ++round) {
        effects.PlayNewEffect(effect);
        for (int i = 0; i < 4; ++i) engine.Step(0.1f);
        EXPECT_FALSE(smoke.IsActive()) << round;
        // The four steps before come to 0.4 seconds, short of the delay of 0.5. These three make
        // it 0.7, far enough past it that float rounding doesn't matter.
        for (int i = 0; i < 3; ++i) engine.Step(0.1f);
        EXPECT_TRUE(smoke.IsActive()) << round;
        effects.ResetEffect(effect);
        // Hidden by hand, so that the next round can't pass on smoke left over from this one.
        smoke.SetActive(false);
    }
}

TEST(MoveToGlobalTest, GoesWithItsScene) {
    Engine engine;
    NewObject("Sparks").AddComponent<MoveToGlobal>().moveOnDestroy = true;
    engine.Step();
    // This takes the old scene away with Sparks in it. A copy made on the way out would turn up as
    // a child of the new scene.
    engine.ReplaceScene(std::make_unique<SceneObject>("Menu"));
    EXPECT_EQ(engine.ActiveScene().ChildCount(), 0);
}

}  // namespace
}  // namespace vorlan
