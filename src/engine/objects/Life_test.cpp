/*
 * Checks when an engine calls the hooks of components, and in which order. Witness writes each
 * hook it hears into calls, as the object's name and the hook, then runs during, with which a test
 * changes the scene from inside a hook. The tests act on objects or step the engine, then compare
 * what Take returns; Take empties the list, so a comparison covers what came since the last one.
 * The engine is a member of the fixture and ends with it, before the next test makes its own.
 */
#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::vector<std::string> calls;

// Writes down every hook, and may do something in one of them.
class Witness : public Component {
public:
    std::function<void(Witness&, std::string_view)> during;
    Ref<Witness> friendly;
    std::vector<Ref<SceneObject>> others;

private:
    void Note(std::string_view hook) {
        // Written before during runs, so that hooks it sets off are listed after this one.
        calls.push_back(Object().name + " " + std::string(hook));
        if (during) during(*this, hook);
    }
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
    void OnPause(bool) override { Note("pause"); }
};
VORLAN_COMPONENT(Witness, Component, (friendly, others), ())

class LifeTest : public testing::Test {
protected:
    // The engine of the test before may have called its last hooks after that test's last Take.
    LifeTest() { calls.clear(); }

    Witness& Make(std::string name, SceneObject* parent = nullptr) {
        return NewObject(std::move(name), parent).AddComponent<Witness>();
    }
    std::vector<std::string> Take() { return std::exchange(calls, {}); }

    Engine engine;
};

TEST_F(LifeTest, SceneIsCreatedThenEnabledThenStarted) {
    auto scene = std::make_unique<SceneObject>("Menu");
    for (const char* name : {"a", "b"}) scene->Attach(std::make_unique<SceneObject>(name)).AddComponent<Witness>();
    engine.ReplaceScene(std::move(scene));
    // The loose tree heard nothing before; now each pass goes through the whole tree before the
    // next begins.
    EXPECT_THAT(Take(), ElementsAre("a create", "b create", "a enable", "b enable"));
    engine.Step();
    EXPECT_THAT(Take(), ElementsAre("a start", "b start", "a frame", "b frame", "a late", "b late"));
    EXPECT_EQ(engine.ActiveScene().name, "Menu");
}

TEST_F(LifeTest, ActivationActsAtOnceOnTheWholeSubtree) {
    SceneObject& top = NewObject("top");
    top.SetActive(false);
    Witness& below = Make("below", &top);
    EXPECT_THAT(Take(), ElementsAre());
    top.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("below create", "below enable"));
    engine.Step();
    // From here on the component itself is off, so switching its parent off and on calls nothing.
    below.SetEnabled(false);
    top.SetActive(false);
    top.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("below start", "below frame", "below late", "below disable"));
    below.SetEnabled(true);
    engine.Step();
    // No second create or start: both come once in a component's life.
    EXPECT_THAT(Take(), ElementsAre("below enable", "below frame", "below late"));
}

TEST_F(LifeTest, ScreenMayHideItselfAndItsPredecessorWhileItIsEnabled) {
    Witness& first = Make("first");
    SceneObject& second = NewObject("second");
    second.SetActive(false);
    second.AddComponent<Witness>().during = [&](Witness& self, std::string_view hook) {
        if (hook != "enable") return;
        first.Object().SetActive(false);
        self.Object().SetActive(false);
    };
    Make("child", &second);
    Take();
    second.SetActive(true);
    // Hiding first and second from inside OnEnable calls their OnDisable at once. When the outer
    // pass reaches child, its object is no longer active, so it was created but isn't enabled.
    EXPECT_THAT(
        Take(), ElementsAre("second create", "child create", "second enable", "first disable", "second disable"));
    // Both still wait in toStart, but neither is running, so neither starts.
    engine.Step();
    EXPECT_THAT(Take(), ElementsAre());
}

TEST_F(LifeTest, DestroyedObjectsCountUntilTheEndOfTheFrame) {
    SceneObject& list = NewObject("list");
    Ref<Witness> row = Make("row", &list);
    engine.Step();
    Take();
    row->during = [&](Witness& self, std::string_view hook) {
        if (hook == "frame") Destroy(&self.Object());
        if (hook == "late") EXPECT_EQ(list.ChildCount(), 1);
        // Joins the list of the doomed while RemoveDoomed goes through it, and so is removed in
        // the same frame.
        if (hook == "destroy") Destroy(&list);
    };
    engine.Step();
    EXPECT_THAT(Take(), ElementsAre("row frame", "row late", "row disable", "row destroy"));
    EXPECT_FALSE(row);
    EXPECT_THROW(row->Object(), AbsentReference);
    EXPECT_TRUE(engine.ActiveScene().Children().empty());  // the list went in the same frame
}

TEST_F(LifeTest, HandleStaysAbsentWhenAnotherTakesThePlaceInMemory) {
    Ref<SceneObject> old = NewObject("old");
    Ref<Witness> part = old->AddComponent<Witness>();
    Destroy(old.Get());
    engine.Step();
    // New objects may get the freed memory; the old handles must not take them for their own.
    for (int i = 0; i < 10; ++i) Make("new");
    EXPECT_FALSE(old);
    EXPECT_FALSE(part);
    EXPECT_EQ(old, nullptr);
    EXPECT_THROW(Destroy(&engine.ActiveScene()), std::logic_error);
}

TEST_F(LifeTest, HookMaySaveAnObjectFromItsDyingParent) {
    SceneObject& fighter = NewObject("fighter");
    Ref<Witness> effect = Make("effect", &fighter), lost = Make("lost", &fighter);
    fighter.AddComponent<Witness>().during = [&](Witness&, std::string_view hook) {
        // fighter hears this before its children do. EndLife then finds effect outside the dying
        // tree and spares it, while lost goes.
        if (hook == "destroy") effect->Object().SetParent(nullptr);  // back to its pool
    };
    engine.Step();
    Take();
    Destroy(&fighter);
    engine.Step();
    EXPECT_FALSE(lost);
    ASSERT_TRUE(effect);
    Take();
    engine.Step();
    // No start, as it had started before it was saved.
    EXPECT_THAT(Take(), ElementsAre("effect frame", "effect late"));
}

TEST_F(LifeTest, CopyThatDestroysItselfWhenCreatedNeverStarts) {
    SceneObject& object = NewObject("copy");
    object.SetActive(false);
    object.AddComponent<Witness>().during = [](Witness& self, std::string_view hook) {
        // A doomed object still counts as active, so OnEnable follows; OnPause and OnStart leave
        // it out, and OnFrame needs a start.
        if (hook == "create") Destroy(&self.Object());
    };
    object.SetActive(true);
    engine.Pause(false);  // the player comes back from another app just then
    engine.Step();
    EXPECT_THAT(Take(), ElementsAre("copy create", "copy enable", "copy disable", "copy destroy"));
}

TEST_F(LifeTest, ObjectsMadeDuringAFrameStartBeforeTheyAreDrawn) {
    Make("maker").during = [&](Witness&, std::string_view hook) {
        // Step counts the frame before its stages run, so the first one is 1. The new object is
        // enabled during FrameStep, starts in LateStep and has no OnFrame yet.
        if (hook == "frame" && engine.time.frame == 1) Make("made");
    };
    engine.Step();
    EXPECT_THAT(Take(), ElementsAre("maker create", "maker enable", "maker start", "maker frame", "made create",
                            "made enable", "made start", "maker late", "made late"));
}

TEST_F(LifeTest, KeptObjectsOutliveTheirScene) {
    Ref<Witness> kept = Make("kept", &NewObject("parent")), lost = Make("lost");
    kept->during = [&](Witness&, std::string_view hook) { EXPECT_NE(hook, "disable"); };
    KeepAcrossScenes(kept->Object());
    engine.ReplaceScene(std::make_unique<SceneObject>("next"));
    EXPECT_TRUE(kept);
    EXPECT_FALSE(lost);
    EXPECT_EQ(FindFirst<Witness>(), kept.Get());
    // The engine disables what is kept when it ends, which the check in during would take for a
    // failure.
    kept->during = nullptr;
}

TEST_F(LifeTest, FailingHookEndsOnlyItself) {
    LogCapture log;
    Make("bad").during = [](Witness&, std::string_view hook) {
        if (hook == "frame") throw std::runtime_error("no luck");
    };
    Make("good");
    Take();
    engine.Step();
    // bad still gets its late hook after OnFrame threw.
    EXPECT_THAT(Take(), ElementsAre("bad start", "good start", "bad frame", "good frame", "bad late", "good late"));
    EXPECT_THAT(log.text, HasSubstr("OnFrame of Witness on bad failed: no luck"));

    bool isHeard = false;
    Subscription fails = engine.At(FrameStage::Notices).Add([] { throw std::runtime_error("no line"); });
    Subscription goesOn = engine.At(FrameStage::Notices).Add([&] { isHeard = true; });
    engine.Step();
    EXPECT_TRUE(isHeard);
    EXPECT_THAT(log.text, HasSubstr("no line"));
}

TEST_F(LifeTest, CopiesReferToEachOtherAndTheRestOfTheWorld) {
    SceneObject& card = NewObject("card");
    Witness& label = Make("label", &card);
    Witness& outside = Make("outside");
    auto& root = card.AddComponent<Witness>();
    root.friendly = label;
    root.others = {label.Object(), outside.Object(), nullptr};
    Witness& copy = Instantiate(root, &outside.Object());
    EXPECT_EQ(copy.Object().Path(), "outside/card(Clone)");
    // label lies inside the copied tree, so the copy refers to its own label; outside lies beyond
    // it and stays the same object.
    EXPECT_EQ(&copy.friendly->Object(), &copy.Object().Child(0));
    EXPECT_EQ(copy.others[0], &copy.Object().Child(0));
    EXPECT_EQ(copy.others[1], &outside.Object());
    EXPECT_FALSE(copy.others[2]);
}

TEST_F(LifeTest, MovingBetweenActiveAndInactiveParentsCallsTheHooks) {
    SceneObject& hidden = NewObject("hidden");
    hidden.SetActive(false);
    Witness& card = Make("card");
    card.Object().transform.SetPosition({1, 2, 3});
    hidden.transform.SetPosition({10, 0, 0});
    Take();
    card.Object().SetParent(&hidden);
    EXPECT_THAT(Take(), ElementsAre("card disable"));
    // The place in the world is kept: 1 - 10 = -9.
    EXPECT_EQ(card.Object().transform.LocalPosition(), glm::vec3(-9, 2, 3));
    card.Object().SetParent(nullptr);
    EXPECT_THAT(Take(), ElementsAre("card enable"));
    // hidden would hang below its own child.
    EXPECT_THROW(hidden.SetParent(&NewObject("below", &hidden)), std::logic_error);
}

}  // namespace
}  // namespace vorlan
