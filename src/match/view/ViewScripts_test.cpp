#include "engine/objects/Engine.h"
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

TEST(MoveToGlobalTest, GoesWithItsScene) {
    Engine engine;
    NewObject("Sparks").AddComponent<MoveToGlobal>().moveOnDestroy = true;
    engine.Step();
    engine.ReplaceScene(std::make_unique<SceneObject>("Menu"));
    EXPECT_EQ(engine.ActiveScene().ChildCount(), 0);
}

}  // namespace
}  // namespace vorlan
