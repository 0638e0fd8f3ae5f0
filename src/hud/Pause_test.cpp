/*
 * Plays a match against one bot and checks that pausing stops it, that it resumes only after the
 * countdown, and that input meant for the menu stays out of the fight. Keys, a virtual controller
 * and the engine's own pause each open the menu in some test. Whether the match stands still is
 * read from the frame number, which must not change meanwhile.
 */
#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/VirtualController.h"
#include "hud/MatchCountdown.h"
#include "hud/PauseMenu.h"
#include "match/flow/GameManager.h"
#include "match/flow/LocalMatch.h"
#include "match/view/MatchSceneTest.h"

namespace vorlan {
namespace {

// A match in its arena, with a player who has keys and a controller.
class PauseTest : public MatchSceneTest {
protected:
    PauseTest() : MatchSceneTest({.Players = {"Spartacus"}, .Bots = {"Thor:easy"}}) {
        // Steps until the fight itself has begun, but gives up after 600 frames rather than hang.
        for (int i = 0; i < 600 && !IsPlaying(); ++i) Step(1);
    }
    // The flag is static and would otherwise outlast a test that ends with the menu open.
    ~PauseTest() override { VorlanManager::IsPaused = false; }

    static bool IsPlaying() {
        return GameManager::SimRunning() &&
               GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::Gameplay;
    }
    // To be called right after the menu has closed. The countdown takes 3 * 0.35 = 1.05 seconds,
    // about 63 frames at 60 a second: after 30 the fight must still stand, after 120 it must have
    // gone on.
    void WaitUntilItGoesOn() {
        const PauseMenu& menu = *FindFirst<PauseMenu>();
        EXPECT_TRUE(menu.goesOn->Object().IsActive()) << "nobody shall think that his keys are dead";
        const int before = GameManager::CurrentFrame()->Number;
        Step(30);
        EXPECT_EQ(GameManager::CurrentFrame()->Number, before) << "nobody is hit before he has found himself again";
        Step(90);
        EXPECT_FALSE(menu.goesOn->Object().IsActive());
        EXPECT_FALSE(VorlanManager::IsPaused);
        EXPECT_GT(GameManager::CurrentFrame()->Number, before);
    }
    bool IsMenuOpen() { return FindFirst<PauseMenu>()->settingsPanel->IsActive(); }
};

TEST_F(PauseTest, KeysOpenTheMenuWorkItAndCloseIt) {
    ASSERT_TRUE(IsPlaying());
    Press(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(IsMenuOpen());
    EXPECT_TRUE(VorlanManager::IsPaused);

    const int before = GameManager::CurrentFrame()->Number;
    // Down and up again lead back to the button that was chosen at first, which the return key
    // then presses.
    Press(SDL_SCANCODE_DOWN);
    Press(SDL_SCANCODE_UP);
    EXPECT_TRUE(IsMenuOpen());
    EXPECT_EQ(GameManager::CurrentFrame()->Number, before);  // nobody else plays
    Press(SDL_SCANCODE_RETURN);
    EXPECT_FALSE(IsMenuOpen());
    WaitUntilItGoesOn();

    // The second opening falls into the countdown of the first closing and must stop it, or the
    // match would go on behind the open menu.
    for (bool isOpen : {true, false, true, false}) {
        Press(SDL_SCANCODE_ESCAPE);
        EXPECT_EQ(IsMenuOpen(), isOpen);
    }
    WaitUntilItGoesOn();
}

// The key or stick is pushed while the countdown runs. The fighter must not move before its end,
// but must then run within six frames without a new press.
TEST_F(PauseTest, KeysHeldAtItsEndWorkAtOnce) {
    const auto place = [] { return GameManager::GetLocalPlayer()->Transform2D.Position.X.ToFloat(); };
    VirtualController controller;
    VorlanManager::UpdateControllerSupport(true);
    Step(3);
    for (bool hasController : {false, true}) {
        const auto run = [&](bool isRunning) {
            if (hasController) controller.Push(SDL_CONTROLLER_AXIS_LEFTX, isRunning ? 1 : 0);
            else SetKey(SDL_SCANCODE_D, isRunning);
        };
        Press(SDL_SCANCODE_ESCAPE);
        Press(SDL_SCANCODE_ESCAPE);
        run(true);
        const float before = place();
        for (int i = 0; i < 120 && VorlanManager::IsPaused; ++i) Step(1);
        EXPECT_EQ(place(), before);
        Step(6);
        EXPECT_GT(place(), before) << hasController;
        run(false);
        Step(30);
    }
}

TEST_F(PauseTest, WaitsForWhoeverIsCalledAway) {
    const int before = GameManager::CurrentFrame()->Number;
    Engine::Current().Pause(true);
    // Coming back doesn't close the menu: PauseMenu acts only on being called away.
    Engine::Current().Pause(false);
    Step(10);
    EXPECT_TRUE(IsMenuOpen());
    EXPECT_EQ(GameManager::CurrentFrame()->Number, before);
}

TEST_F(PauseTest, CanBeReachedWhileTheCountdownsWordsSlamIn) {
    // Started by hand, so that the words slam in anew during the frames that are checked.
    FindFirst<MatchCountdown>()->OnGameStart(*GameManager::Game());
    for (int frame = 0; frame < 20; ++frame) {
        Step(1);
        EXPECT_TRUE(EventSystem::CanReach(*FindFirst<PauseMenu>()->pauseButton)) << frame;
    }
}

TEST_F(PauseTest, NobodyPausesWhatHasBeenDecided) {
    const auto isDecided = [] { return !GameManager::CurrentFrame()->Global().GameState.IsPlaying(); };
    for (int i = 0; i < 60 * 300 && !isDecided(); ++i) Step(1);  // he only stands there
    ASSERT_TRUE(isDecided());
    // One more frame lets PauseMenu see that all is decided and hide its button, without which the
    // key has nothing to press.
    Step(1);
    Press(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(IsMenuOpen());
}

TEST_F(PauseTest, ControllerOpensTheMenuAndItsButtonsDontReachTheFighter) {
    VirtualController controller;
    VorlanManager::UpdateControllerSupport(true);
    auto press = [&](SDL_GameControllerButton button) {
        // Held for three frames and then let go for three, so that both the press and the release
        // are noticed.
        for (bool isDown : {true, false}) {
            controller.Press(button, isDown);
            Step(3);
        }
    };
    Step(3);
    press(SDL_CONTROLLER_BUTTON_START);
    EXPECT_TRUE(IsMenuOpen());
    press(SDL_CONTROLLER_BUTTON_A);  // resumes, and jumps in the match
    const float ground = GameManager::GetLocalPlayer()->Transform2D.Position.Y.ToFloat();
    EXPECT_FALSE(IsMenuOpen());
    WaitUntilItGoesOn();
    // The same height as before the countdown: the press that resumed hasn't made him jump.
    EXPECT_NEAR(GameManager::GetLocalPlayer()->Transform2D.Position.Y.ToFloat(), ground, 0.01f);
    press(SDL_CONTROLLER_BUTTON_START);
    press(SDL_CONTROLLER_BUTTON_START);
    EXPECT_FALSE(IsMenuOpen());

    Step(20);
    // The new match has to switch the controller on again, which PauseMenu does through Close and
    // Resume when a game starts; otherwise the start button would stay dead.
    VorlanManager::UpdateGamepadInputSettings(false);  // as the results leave it
    FindFirst<LocalMatch>()->PlayNext();
    Step(3);
    press(SDL_CONTROLLER_BUTTON_START);
    EXPECT_TRUE(IsMenuOpen());
}

}  // namespace
}  // namespace vorlan
