/*
 * Checks when triggers report contacts, frame by frame. The fixture gives every object a collider
 * and a Foot, which notes what it hears in a shared list. Step runs frames and hands that list
 * over, leaving it empty for the next expectation.
 */
#include "engine/objects/Collider.h"
#include "engine/objects/Engine.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

std::vector<std::string> met;

class Foot : public Component {
public:
    bool goesWhenItMeets = false;

private:
    void OnTriggerEnter(Collider& other) override {
        // Make uses one word as name and tag, so "Foot Platform" means that Foot's trigger was
        // entered by Platform.
        met.push_back(Object().name + " " + other.Object().tag);
        if (goesWhenItMeets) Object().SetActive(false);
    }
};

class ColliderTest : public testing::Test {
protected:
    // The list outlives a test, so leftovers of the one before have to go.
    ColliderTest() { met.clear(); }

    Collider& Make(std::string name, glm::vec3 position, glm::vec3 size, bool isTrigger = false) {
        SceneObject& object = NewObject(name);
        object.tag = std::move(name);
        object.transform.SetPosition(position);
        object.AddComponent<Foot>();
        Collider& collider = object.AddComponent<Collider>();
        collider.size = size;
        collider.isTrigger = isTrigger;
        return collider;
    }
    std::vector<std::string> Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) engine.Step();
        return std::exchange(met, {});
    }
    std::vector<std::string> Move(Collider& collider, glm::vec3 position) {
        collider.Object().transform.SetPosition(position);
        return Step();
    }

    // Stands before the colliders because members are initialised in this order, and colliders
    // enrol with the current engine.
    Engine engine;
    Collider& platform = Make("Platform", {0, 0, 0}, {10, 1, 2});
    Collider& foot = Make("Foot", {0, 2, 0}, {0.2f, 0.2f, 0.2f}, true);
};

TEST_F(ColliderTest, TriggerTellsOfEachEntryOnce) {
    using testing::ElementsAre;
    EXPECT_THAT(Step(2), ElementsAre());
    // The half heights add up to 0.5 + 0.1 = 0.6, so the boxes overlap at 0.5 and are apart at
    // 0.61.
    EXPECT_THAT(Move(foot, {0, 0.5f, 0}), ElementsAre("Foot Platform"));
    EXPECT_THAT(Step(3), ElementsAre());
    EXPECT_THAT(Move(foot, {0, 0.61f, 0}), ElementsAre());
    // Along x the limit is 5 + 0.1 = 5.1, so 4.9 is inside and 5.2 outside.
    EXPECT_THAT(Move(foot, {4.9f, 0.5f, 0.9f}), ElementsAre("Foot Platform"));
    EXPECT_THAT(Move(foot, {5.2f, 0.5f, 0}), ElementsAre());
    platform.Object().transform.SetLocalEuler({0, 0, 90});  // now it stands upright
    // Upright, the platform reaches 0.5 along x and 5 along y: 0.4 < 0.6 and 4 < 5.1.
    EXPECT_THAT(Move(foot, {0.4f, 4, 0}), ElementsAre("Foot Platform"));
    platform.SetEnabled(false);
    EXPECT_THAT(Step(), ElementsAre());
    platform.SetEnabled(true);
    EXPECT_THAT(Step(), ElementsAre("Foot Platform"));
}

TEST_F(ColliderTest, HidingOrDestroyingInAHookIsSafe) {
    Collider& second = Make("Second", {0, 0, 0}, {1, 1, 1}, true);
    foot.Object().GetComponent<Foot>()->goesWhenItMeets = true;
    // Foot hides itself on meeting Platform, so it doesn't hear of Second, and Second passes over
    // the hidden Foot.
    EXPECT_THAT(Move(foot, {0, 0, 0}), testing::ElementsAre("Foot Platform", "Second Platform"));
    Destroy(&platform.Object());
    foot.Object().GetComponent<Foot>()->goesWhenItMeets = false;
    foot.Object().SetActive(true);
    // Takes the meetings of Foot and Second out of the way, so that New is the only newcomer
    // below.
    Step();
    Make("New", {0, 0, 0}, {1, 1, 1});  // may lie where the destroyed one did
    EXPECT_THAT(Step(), testing::UnorderedElementsAre("Foot New", "Second New"));
    EXPECT_TRUE(second.isTrigger);
}

}  // namespace
}  // namespace vorlan
