/*
 * Loads a match scene into an engine of its own and lets a test drive it by hand, in steps of a
 * 60th of a second and with keys sent as SDL events. The request is set before the arena is loaded
 * from it, and cleared at the end because it is shared by all tests. An error in the log fails the
 * test.
 */
#pragma once

#include "base/Log.h"
#include "engine/devices/Devices.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "match/flow/LocalMatch.h"
#include "match/flow/SimRunner.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace vorlan {

// A whole match in its scene, without window, sound card or clock.
class MatchSceneTest : public testing::Test {
protected:
    explicit MatchSceneTest(sim::MatchRequest match, int frames = 0) {
        Platform::Current().contentFolder = VORLAN_CONTENT;
        engine.assets.Open(VORLAN_CONTENT);
        LocalMatch::Request = std::move(match);
        LoadSceneAsync(LocalMatch::Request.Arena);
        Step(frames);
    }
    // Three hundred frames give the match five seconds to get under way.
    MatchSceneTest() : MatchSceneTest({.Players = {"Thor"}, .Bots = {"Spartacus", "Anubis"}}, 300) {}
    ~MatchSceneTest() override {
        SimRunner::ShutdownAll(true);
        engine.Step();
        LocalMatch::Request = {};
    }
    void TearDown() override { EXPECT_EQ(log.errors, ""); }
    void Step(int frames) {
        for (int i = 0; i < frames; ++i) engine.Step(1 / 60.0f);
    }
    void SetKey(SDL_Scancode key, bool isDown) {
        SDL_Event event{.type = isDown ? SDL_KEYDOWN : SDL_KEYUP};
        event.key.keysym.scancode = key;
        Devices::Current().Handle(event);
    }
    // Three frames down and three up, so that presses in a row stay apart.
    void Press(SDL_Scancode key) {
        for (bool isDown : {true, false}) {
            SetKey(key, isDown);
            Step(3);
        }
    }

    // Declared before the engine, so it is there first and goes last.
    LogCapture log;
    Engine engine;
};

}  // namespace vorlan
