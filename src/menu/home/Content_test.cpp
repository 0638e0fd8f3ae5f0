#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "engine/pictures/Texture.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

// Each names only components, fields, objects and assets that there are.
TEST(ShippedContent, OpensEverySceneAndTemplate) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    LogCapture log;
    int scenes = 0;
    for (const std::string& name : engine.assets.NamesIn("")) {
        if (const auto* scene = engine.assets.Load<SceneText>(name)) {
            ReadObjectTree(scene->document);
            ++scenes;
        }
        engine.assets.Load<Template>(name);
        if (const auto* texture = engine.assets.Load<Texture>(name)) EXPECT_FALSE(texture->Pixels().empty()) << name;
    }
    EXPECT_GT(scenes, 2);
    EXPECT_EQ(log.errors, "");
}

}  // namespace
}  // namespace vorlan
