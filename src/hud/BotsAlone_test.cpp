#include "engine/devices/Devices.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "hud/HudController.h"
#include "match/flow/GameManager.h"
#include "match/flow/LocalMatch.h"
#include "match/flow/SimRunner.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(BotsAlone, HurryToTheEndOnceThePlayerIsOut) {
    Engine engine;
    Platform::Current().contentFolder = VORLAN_CONTENT;
    engine.assets.Open(VORLAN_CONTENT);
    LocalMatch::Request = {.Players = {"Spartacus"}, .Bots = {"Thor:easy", "Anubis:easy"}};
    LoadSceneAsync("ruin");
    auto secondsUntil = [&](float longest, auto condition) {
        float seconds = 0;
        for (; seconds < longest && !condition(); seconds += engine.time.delta) engine.Step();
        return seconds;
    };
    auto isOut = [] { return GameManager::SimRunning() && HudController::Instance()->out->IsActive(); };
    auto hasEnded = [] { return !GameManager::CurrentFrame()->Global().GameState.IsPlaying(); };

    SDL_Event left{.type = SDL_KEYDOWN};
    left.key.keysym.scancode = SDL_SCANCODE_A;  // over the edge, again and again
    Devices::Current().Handle(left);
    ASSERT_LT(secondsUntil(60, isOut), 60);
    EXPECT_LT(secondsUntil(30, hasEnded), 20);
    const int atEnd = GameManager::CurrentFrame()->Number;
    secondsUntil(0.5f, [] { return false; });
    EXPECT_LT(GameManager::CurrentFrame()->Number, atEnd + 40) << "the last blow is seen at its own pace";

    SimRunner::ShutdownAll(true);
    engine.Step();
    LocalMatch::Request = {};
}

}  // namespace
}  // namespace vorlan
