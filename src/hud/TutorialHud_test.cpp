/*
 * Plays the tutorial scene through real input events and checks what the HUD shows in return. Most
 * waiting is done by stepping until a condition holds, with a limit on the frames, so the tests
 * don't depend on exactly when a step begins. A fighter has to be chosen before there is a local
 * player, which is why several tests begin with that choice.
 */
#include "hud/TutorialHud.h"
#include "engine/devices/Devices.h"
#include "engine/drawing/Camera.h"
#include "engine/platform/Platform.h"
#include "hud/FightersBehind.h"
#include "hud/GivesWay.h"
#include "hud/PauseMenu.h"
#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"

namespace vorlan {
namespace {

// A player at the keyboard, in the tutorial's own scene.
class TutorialHudTest : public MatchSceneTest {
protected:
    TutorialHudTest() : MatchSceneTest({.Mode = "tutorial", .Players = {"Anubis"}}, 60) {}

    void TapTheMiddle() {
        // Finger positions are fractions of the window, so 0.5 is the middle at any size. The
        // steps after each event let the press and the release be seen on separate frames.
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
        // The condition is tested before each step and once more at the end, so it may also come
        // true on the last one.
        for (int i = 0; i < frames && !condition(); ++i) Step(1);
        return condition();
    }
    const TutorialHud& Hud() { return *FindFirst<TutorialHud>(); }
};

TEST_F(TutorialHudTest, LetsAPlayerChooseAFighterAndTellsHimToJump) {
    ASSERT_TRUE(GameManager::SimRunning()) << log.text;
    ASSERT_TRUE(Await([&] { return Hud().TutorialChooseCharacter->IsActive(); }));
    EXPECT_FALSE(GameManager::GetLocalPlayer());
    Press(SDL_SCANCODE_LEFT);  // shows him where he is
    // Right and left cancel each other out, so Return takes the fighter that was marked at first.
    for (const SDL_Scancode key : {SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT, SDL_SCANCODE_RETURN}) Press(key);
    ASSERT_TRUE(Await([] { return GameManager::GetLocalPlayer() != nullptr; }));
    EXPECT_EQ(GameManager::CurrentFrame()->GetPlayerConfig(*GameManager::GetLocalPlayer()).UserName, "Thor");
    EXPECT_FALSE(Hud().TutorialChooseCharacter->IsActive());

    EXPECT_FALSE(Hud().TutorialJumpTwice->Object().IsActive());
    SetKey(SDL_SCANCODE_D, true);  // through both waypoints on the ground
    Step(60);
    SetKey(SDL_SCANCODE_D, false);
    // The tick is up for less than a second, so it is awaited closely and before the next plate.
    EXPECT_TRUE(Await([&] { return Hud().TutorialWalk->tick->IsActiveInHierarchy(); }, 60));
    SetKey(SDL_SCANCODE_A, true);
    EXPECT_TRUE(Await([&] { return Hud().TutorialJumpTwice->Object().IsActive(); }, 300));
    EXPECT_EQ(Hud().TutorialJumpTwice->key->text, "Space");
}

TEST_F(TutorialHudTest, NeverHidesTheRingToRunToBehindItsWords) {
    ASSERT_TRUE(Await([&] { return Hud().TutorialChooseCharacter->IsActive(); }));
    for (const SDL_Scancode key : {SDL_SCANCODE_LEFT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT, SDL_SCANCODE_RETURN})
        Press(key);
    const SceneObject& plate = Hud().TutorialWalk->Object();
    ASSERT_TRUE(Await([&] { return plate.IsActive(); }));
    // Puts the fighter and the ring back in their places before each of 240 steps, since the
    // simulation would move him on. Returns the number of frames in which the plate covered the
    // ring.
    const auto countHidden = [&](sim::FixedVector2 place, sim::FixedVector2 placeOfRing) {
        int hidden = 0;
        for (int i = 0; i < 240; ++i) {
            auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
            frame.GetCharacter(GameManager::GetLocalPlayer()->EntityRef())->Transform2D.Position = place;
            const sim::TutorialStepInfo& step = frame.Global().TutorialInfo.CurrentStepInfo;
            frame.GetTutorialWaypoint(step.CurrentWaypoint)->Transform2D.Position = placeOfRing;
            Step(1);
            const Ref<SceneObject> ring = plate.GetComponent<GivesWay>()->subject;
            hidden += ring && IsBehind(*plate.GetRectangle(), *ring);
        }
        return hidden;
    };
    // Tries 5 x 5 x 5 = 125 arrangements. Fewer than 60 of the 240 frames may be hidden, which
    // leaves the plate some time to give way.
    for (int x = -6; x <= 6; x += 3)
        for (int y = 2; y <= 6; ++y)
            for (int ring = -6; ring <= 6; ring += 3)
                EXPECT_LT(countHidden({x, y}, {ring, 0}), 60) << "from " << x << ", " << y << " to " << ring;
}

TEST_F(TutorialHudTest, CanBePausedThoughNoButtonSaysSo) {
    ASSERT_TRUE(GameManager::SimRunning()) << log.text;
    const PauseMenu& menu = *FindFirst<PauseMenu>();
    // The same key opens the menu, closes it and opens it again.
    for (const bool isPaused : {true, false, true}) {
        Press(SDL_SCANCODE_ESCAPE);
        EXPECT_EQ(menu.settingsPanel->IsActive(), isPaused);
        EXPECT_FALSE(menu.pauseButton->Object().IsActive());
    }
}

TEST_F(TutorialHudTest, OnAPhoneAThumbPressesTheFighterHimself) {
    Platform::Current().isMobile = true;
    ASSERT_TRUE(Await([&] { return Hud().TutorialChooseCharacter->IsActive(); }));
    Step(2);
    TapTheMiddle();  // before he can have seen them
    // These 60 frames prove that the early tap chose nobody, and also give the fighters time to
    // appear before the second tap.
    EXPECT_FALSE(Await([] { return GameManager::GetLocalPlayer() != nullptr; }, 60));
    TapTheMiddle();
    ASSERT_TRUE(Await([] { return GameManager::GetLocalPlayer() != nullptr; }));
    EXPECT_EQ(GameManager::CurrentFrame()->GetPlayerConfig(*GameManager::GetLocalPlayer()).UserName, "Thor");
}

TEST_F(TutorialHudTest, ShowsAllFightersOnATablet) {
    engine.screen.width = 1024;
    engine.screen.height = 768;
    ASSERT_TRUE(Await([&] { return Hud().TutorialChooseCharacter->IsActive(); }));
    // A 4:3 screen shows less of the width, so a point left of the middle must still lie to the
    // right of the screen's left edge.
    const glm::vec3 besideTheFirst{-2, 1, 0};
    EXPECT_GT(Camera::Main()->WorldToScreen(besideTheFirst).x, 0);
}

}  // namespace
}  // namespace vorlan
