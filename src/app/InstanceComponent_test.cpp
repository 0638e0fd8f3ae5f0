/*
 * Exercises how InstanceComponent and SingletonBehaviour decide which object Instance() gives when
 * scenes change, objects are destroyed and rivals arrive. Three small components stand for the
 * kind that stays, the kind that goes with its scene and the kind that is searched for.
 */
#include "app/InstanceComponent.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

class Kept : public InstanceComponent<Kept> {
public:
    void Say() const { LogError("I am here."); }
};

class OfItsScene : public InstanceComponent<OfItsScene> {
public:
    OfItsScene() { dontDestroyOnLoad = false; }
};

class Found : public SingletonBehaviour<Found> {};

struct InstanceComponentTest : testing::Test {
    Engine engine;
};

TEST_F(InstanceComponentTest, FirstOneStaysUntilItIsDestroyed) {
    Kept& first = NewObject("first").AddComponent<Kept>();
    // Held by a Ref because this object won't last: OnCreate of the second Kept finds the first
    // one registered and destroys its own object.
    Ref<SceneObject> second = &NewObject("second");
    second->AddComponent<Kept>();
    engine.ReplaceScene(std::make_unique<SceneObject>("next"));
    engine.Step();
    EXPECT_EQ(Kept::Instance(), &first);
    EXPECT_FALSE(second);
    Destroy(&first.Object());
    engine.Step();
    EXPECT_FALSE(Kept::Instance());
    // The reference emptied with the first object, so OnCreate registers this one instead of
    // destroying it.
    Kept& third = NewObject("third").AddComponent<Kept>();
    EXPECT_EQ(Kept::Instance(), &third);
}

TEST_F(InstanceComponentTest, LatestOneCountsAmongThoseThatGoWithTheirScene) {
    NewObject("first").AddComponent<OfItsScene>();
    OfItsScene& second = NewObject("second").AddComponent<OfItsScene>();
    // Without dontDestroyOnLoad, OnCreate overwrites the reference each time and destroys nobody.
    EXPECT_EQ(OfItsScene::Instance(), &second);
    engine.ReplaceScene(std::make_unique<SceneObject>("next"));
    engine.Step();
    EXPECT_FALSE(OfItsScene::Instance());
}

TEST_F(InstanceComponentTest, SingletonIsLookedForUntilThereIsOne) {
    // A search in vain leaves the reference empty, so the next call searches again.
    EXPECT_FALSE(Found::Instance());
    Found& found = NewObject("found").AddComponent<Found>();
    EXPECT_EQ(Found::Instance(), &found);
}

TEST_F(InstanceComponentTest, ComponentsSpeakOnlyWhenTold) {
    Kept& kept = NewObject("kept").AddComponent<Kept>();
    LogCapture log;
    kept.Say();
    EXPECT_EQ(log.text, "");
    kept.debug = true;
    kept.Say();
    EXPECT_EQ(log.text, "I am here.\n");
}

}  // namespace
}  // namespace vorlan
