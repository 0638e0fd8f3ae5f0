#pragma once

#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "match/flow/LocalMatch.h"

#include <gtest/gtest.h>

namespace vorlan {

// A whole match in its scene, without window, sound card or clock.
class MatchSceneTest : public testing::Test {
protected:
    MatchSceneTest() {
        Platform::Current().contentFolder = VORLAN_CONTENT;
        engine.assets.Open(VORLAN_CONTENT);
        LocalMatch::Request = {};
        LocalMatch::Request.Players = {"Thor"};
        LocalMatch::Request.Bots = {"Spartacus", "Anubis"};
        LoadSceneAsync("ruin");
        Step(300);
    }
    void TearDown() override { EXPECT_EQ(log.errors, ""); }
    void Step(int frames) {
        for (int i = 0; i < frames; ++i) engine.Step(1 / 60.0f);
    }

    LogCapture log;
    Engine engine;
};

}  // namespace vorlan
