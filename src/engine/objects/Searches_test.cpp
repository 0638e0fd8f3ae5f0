/*
 * Runs the searches on one small tree whose tags and layers recur at several depths, so that the
 * order of results and the difference between whole and partial tags show in the names.
 */
#include "engine/objects/Searches.h"

#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

std::string NamesOf(const std::vector<SceneObject*>& objects) {
    std::string names;
    for (const SceneObject* object : objects) names += object->name;
    return names;
}

TEST(SearchesTest, FindWhatIsDeepestFirst) {
    Engine engine;
    const auto tree = ReadObjectTree(ParseJson("test", R"({"name": "T", "tag": "Hitbox", "children": [
        {"name": "A", "tag": "Hitbox", "children": [
            {"name": "B", "children": [{"name": "C", "tag": "HitboxOfHand", "layer": "Far"}]},
            {"name": "D", "tag": "Hitbox", "layer": "Far"}]},
        {"name": "E", "tag": "Hand", "layer": "Far"}, {"name": "F"}]})"));
    // "HitboxOfHand" contains "Hitbox", so C counts. T has the tag too but is where the search
    // starts.
    EXPECT_EQ(NamesOf(FindChildSceneObjectsWithTag(*tree, {"Hitbox", "Arm"})), "CDA");
    EXPECT_EQ(NamesOf(FindChildSceneObjectsWithLayer(*tree, "Far")), "CDE");
    EXPECT_EQ(NamesOf(FindChildSceneObjectsWithLayer(*tree, "Nowhere")), "");
    // C is reached before D, but its tag is longer than the one asked for.
    EXPECT_EQ(FindChildSceneObjectWithTag(*tree, "Hitbox")->name, "D");
    EXPECT_EQ(FindChildSceneObjectWithTag(*tree, "Hit"), nullptr);
    // B has no tag and is passed over.
    EXPECT_EQ(FindParentSceneObjectWithTag(*tree->Find("A/B/C"), "Hitbox")->name, "A");
    EXPECT_EQ(FindParentSceneObjectWithTag(*tree, "Hitbox"), nullptr);
}

}  // namespace
}  // namespace vorlan
