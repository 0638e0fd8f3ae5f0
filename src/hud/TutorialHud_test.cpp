#include "hud/TutorialHud.h"
#include "base/Log.h"
#include "engine/devices/Devices.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "hud/HudController.h"
#include "match/flow/GameManager.h"
#include "match/flow/LocalMatch.h"
#include "match/flow/SimRunner.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

// A player at the keyboard, in the tutorial's own scene.
class TutorialHudTest : public testing::Test {
protected:
    TutorialHudTest() {
        Platform::Current().contentFolder = VORLAN_CONTENT;
        engine.assets.Open(VORLAN_CONTENT);
        LocalMatch::Request = {.Mode = "tutorial", .Players = {"Anubis"}};
        LoadSceneAsync("ruin");
        Step(60);
    }
    ~TutorialHudTest() override {
        SimRunner::ShutdownAll(true);
        engine.Step();
        LocalMatch::Request = {};
    }

    void TearDown() override { EXPECT_EQ(log.errors, ""); }
    void Step(int frames) {
        for (int i = 0; i < frames; ++i) engine.Step(1 / 60.0f);
    }
    void SetKey(SDL_Scancode key, bool isDown) {
        SDL_Event event{};
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.scancode = key;
        Devices::Current().Handle(event);
    }
    void Tap(SDL_Scancode key) {
        SetKey(key, true);
        Step(3);
        SetKey(key, false);
        Step(3);
    }
    void TapTheMiddle() {
        SDL_Event event{};
        event.tfinger.x = event.tfinger.y = 0.5f;
        for (uint32_t type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
            event.type = type;
            Devices::Current().Handle(event);
            Step(3);
        }
    }
    template <class Condition>
    bool Await(Condition condition, int frames = 1200) {
        for (int i = 0; i < frames && !condition(); ++i) Step(1);
        return condition();
    }
    const TutorialHud& Hud() { return *FindFirst<TutorialHud>(); }

    LogCapture log;
    Engine engine;
};

TEST_F(TutorialHudTest, LetsAPlayerChooseAFighterAndTellsHimToJump) {
    ASSERT_TRUE(GameManager::SimRunning()) << log.text;
    ASSERT_TRUE(Await([&] { return Hud().TutorialChooseCharacter->IsActive(); }));
    EXPECT_FALSE(GameManager::GetLocalPlayer());
    Tap(SDL_SCANCODE_LEFT);  // shows him where he is
    for (const SDL_Scancode key : {SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT, SDL_SCANCODE_RETURN}) Tap(key);
    ASSERT_TRUE(Await([] { return GameManager::GetLocalPlayer() != nullptr; }));
    EXPECT_EQ(GameManager::CurrentFrame()->GetPlayerConfig(*GameManager::GetLocalPlayer()).UserName, "Thor");
    EXPECT_FALSE(Hud().TutorialChooseCharacter->IsActive());

    EXPECT_FALSE(Hud().TutorialJumpTwice->IsActive());
    SetKey(SDL_SCANCODE_D, true);  // through both waypoints on the ground
    Step(60);
    SetKey(SDL_SCANCODE_D, false);
    SetKey(SDL_SCANCODE_A, true);
    EXPECT_TRUE(Await([&] { return Hud().TutorialJumpTwice->IsActive(); }, 300));
    EXPECT_EQ(Hud().TutorialJumpTwice->GetComponent<LessonPlate>()->key->text, "Space");
}

TEST_F(TutorialHudTest, CanBePausedThoughNoButtonSaysSo) {
    ASSERT_TRUE(GameManager::SimRunning()) << log.text;
    const HudController& hud = *HudController::Instance();
    for (const bool isPaused : {true, false, true}) {
        Tap(SDL_SCANCODE_ESCAPE);
        EXPECT_EQ(hud.settingsPanel->IsActive(), isPaused);
        EXPECT_FALSE(hud.pauseButton->Object().IsActive());
    }
}

TEST_F(TutorialHudTest, OnAPhoneAThumbPressesTheFighterHimself) {
    Platform::Current().isMobile = true;
    ASSERT_TRUE(Await([&] { return Hud().TutorialChooseCharacter->IsActive(); }));
    Step(2);
    TapTheMiddle();
    ASSERT_TRUE(Await([] { return GameManager::GetLocalPlayer() != nullptr; }));
    EXPECT_EQ(GameManager::CurrentFrame()->GetPlayerConfig(*GameManager::GetLocalPlayer()).UserName, "Thor");
}

TEST_F(TutorialHudTest, ShowsAllFightersOnATablet) {
    engine.screen.width = 1024;
    engine.screen.height = 768;
    ASSERT_TRUE(Await([&] { return Hud().TutorialChooseCharacter->IsActive(); }));
    const glm::vec3 besideTheFirst{-2, 1, 0};
    EXPECT_GT(Camera::Main()->WorldToScreen(besideTheFirst).x, 0);
}

}  // namespace
}  // namespace vorlan
