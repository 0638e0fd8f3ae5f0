#pragma once

#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"

#include <gtest/gtest.h>

namespace vorlan {

// For tests of widgets that a few lines of a scene show.
class UiWidgetsTest : public testing::Test {
protected:
    // What the test names lies on a canvas.
    SceneObject& Show(const std::string& children) {
        engine.ReplaceScene(ReadObjectTree(ParseJson("test",
            R"({"children": [{"name": "Canvas", "components": [{"type": "Rectangle"}, {"type": "Canvas"}], "children": [)" +
                children + "]}]}")));
        return engine.ActiveScene().Child(0);
    }
    void Wait(int frames, float seconds = 1.0f / 60) {
        for (int i = 0; i < frames; ++i) engine.Step(seconds);
    }

    Engine engine;
};

}  // namespace vorlan
