/*
 * Checks the way from key or controller to the input of a tick. The fixture builds a manager and a
 * LocalInput on one object, feeds it SDL events or a virtual controller, steps the engine and
 * reads what LocalInput hands out. Devices have to be stepped before their state is read, and
 * tests that start a match shut the simulation down at the end.
 */
#include "input/InputControlManager.h"

#include "app/VorlanManager.h"
#include "engine/devices/Devices.h"
#include "engine/devices/VirtualController.h"
#include "engine/objects/Engine.h"
#include "input/LocalInput.h"
#include "match/flow/LocalMatch.h"
#include "match/flow/SimRunner.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace vorlan {
namespace {

struct InputControlManagerTest : testing::Test {
    // Declared first, so that it exists before the constructor makes objects and outlives the two
    // plain pointers, which own nothing.
    Engine engine;
    InputControlManager* manager = nullptr;
    LocalInput* input = nullptr;

    InputControlManagerTest() {
        // Opened before the components are added, because the manager asks for its bindings as
        // soon as it is created.
        engine.assets.Open(VORLAN_CONTENT);
        SceneObject& object = NewObject("Input");
        manager = &object.AddComponent<InputControlManager>();
        input = &object.AddComponent<LocalInput>();
        input->inputControlManager = manager;
    }

    void Hold(SDL_Scancode key, bool isHeld = true) {
        // Goes straight to the devices, without a window or a real keyboard. A key stays held
        // until a second call with false.
        SDL_Event event{};
        event.type = isHeld ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.scancode = key;
        Devices::Current().Handle(event);
    }
};

TEST_F(InputControlManagerTest, DeadZoneActsOnEachAxisByItself) {
    // 0.3 lies on the edge and passes, -0.29 lies within and becomes 0.
    EXPECT_EQ(manager->NullifyWhenInDeadzone({0.3f, -0.29f}), glm::vec2(0.3f, 0));
    EXPECT_EQ(manager->NullifyWhenInDeadzone({0.2f, 0.9f}), glm::vec2(0, 0.9f));
}

TEST_F(InputControlManagerTest, KeysPlayOnADesktop) {
    Hold(SDL_SCANCODE_D);
    Hold(SDL_SCANCODE_SPACE);
    engine.Step();
    auto [pressed, flags] = input->PollInput(0);
    EXPECT_EQ(pressed.Directional, sim::FixedVector2(1, 0));
    EXPECT_TRUE(pressed.Jump.IsDown());
    EXPECT_FALSE(pressed.Grab.IsDown());
    EXPECT_EQ(flags, sim::SimInputFlags::Repeatable);
    // Another seat number gives the same direction here.
    EXPECT_EQ(input->GetInput(1).Directional, pressed.Directional);
}

TEST_F(InputControlManagerTest, AShortPressBetweenTwoTicksCountsInTheNext) {
    // The request has to stand before the LocalMatch that is to play it is added.
    LocalMatch::Request = {.Players = {"Spartacus"}, .Bots = {"Thor"}};
    NewObject("Match").AddComponent<LocalMatch>();
    for (int i = 0; i < 3; ++i) engine.Step();
    const auto jumps = [this] { return input->PollInput(0).first.Jump.IsDown(); };
    // A step of no time lets the devices and components see a frame while the simulation doesn't
    // advance.
    const auto passTimeWithoutTick = [this] { engine.Step(0); };
    Hold(SDL_SCANCODE_SPACE);
    passTimeWithoutTick();
    Hold(SDL_SCANCODE_SPACE, false);
    passTimeWithoutTick();
    // Pressed and released before anybody polled, the jump is still reported, and just once: the
    // next poll finds it gone.
    EXPECT_TRUE(jumps());
    passTimeWithoutTick();
    EXPECT_FALSE(jumps());
    SimRunner::ShutdownAll(true);
}

// In lessons the touch controls' place is taken by the keys, and a controller plays beside them.
TEST_F(InputControlManagerTest, AControllerPlaysUnlessItRestsOrIsSwitchedOffOrWorksTheMenu) {
    VirtualController controller;
    auto push = [&](float move, float strike) {  // to the right, and the second stick down
        controller.Push(SDL_CONTROLLER_AXIS_LEFTX, move);
        controller.Push(SDL_CONTROLLER_AXIS_RIGHTY, strike);
        // Several steps, so that the pushed axes have arrived before the input is read.
        for (int i = 0; i < 3; ++i) engine.Step();
        return input->GetInput(0);
    };
    const sim::FixedVector2 none(0, 0);
    for (const char* mode : {"lives", "tutorial"}) {
        VorlanManager::UpdateControllerSupport(true);
        LocalMatch::Request = {.Mode = mode, .Players = {"Spartacus"}, .Bots = {"Thor"}};
        Ref<SceneObject> match = &NewObject("Match");
        match->AddComponent<LocalMatch>();
        for (int i = 0; i < 3; ++i) engine.Step();
        // The kind differs between the modes, but all the checks below must hold in both.
        EXPECT_EQ(
            InputControlManager::GetInputType() == InputControlType::Controller, mode == std::string_view("lives"));

        // 0.2 is within the dead zone of 0.3 on either stick, so neither direction nor strike
        // comes through.
        EXPECT_EQ(push(0.2f, -0.2f).Directional, none) << mode;  // worn sticks rest there
        EXPECT_FALSE(input->GetInput(0).HeavyAttack.IsDown());
        // With both sticks pushed the second one gives the direction. SDL counts down as positive,
        // the simulation as negative, hence -1.
        EXPECT_EQ(push(1, 1).Directional, sim::FixedVector2(0, -1));
        EXPECT_TRUE(input->GetInput(0).HeavyAttack.IsDown());
        EXPECT_EQ(push(1, 0).Directional, sim::FixedVector2(1, 0));
        EXPECT_FALSE(input->GetInput(0).HeavyAttack.IsDown());

        VorlanManager::UpdateControllerSupport(false);
        // Held as well, to show that switching off silences buttons and not just sticks.
        controller.Press(SDL_CONTROLLER_BUTTON_X, true);
        EXPECT_EQ(push(1, 1).Directional, none);
        EXPECT_FALSE(input->GetInput(0).NormalAttack.IsDown() || input->GetInput(0).HeavyAttack.IsDown());

        VorlanManager::UpdateControllerSupport(true);
        // Held through the pause: key and stick together must give nothing while paused, and the
        // key must work again afterwards without a new press.
        Hold(SDL_SCANCODE_D);
        VorlanManager::IsPaused = true;
        EXPECT_EQ(push(1, 0).Directional, none);
        VorlanManager::IsPaused = false;
        EXPECT_EQ(push(0, 0).Directional, sim::FixedVector2(1, 0));  // the key
        // Key and button are let go before the next mode, which would otherwise begin with them
        // down.
        Hold(SDL_SCANCODE_D, false);
        controller.Press(SDL_CONTROLLER_BUTTON_X, false);
        Destroy(match.Get());
        engine.Step();
    }
    SimRunner::ShutdownAll(true);
}

// The menu hears them all, and nobody puts away the one that he doesn't play with.
TEST_F(InputControlManagerTest, WhicheverControllerIsTakenUpPlays) {
    VorlanManager::UpdateControllerSupport(true);
    // Both are connected all the time, so neither gets its turn by the other being unplugged.
    VirtualController first, second;
    for (int i = 0; i < 2; ++i) engine.Step();
    for (VirtualController* taken : {&first, &second}) {
        taken->Push(SDL_CONTROLLER_AXIS_LEFTX, 1);
        taken->Press(SDL_CONTROLLER_BUTTON_X, true);
        for (int i = 0; i < 3; ++i) engine.Step();
        EXPECT_EQ(input->GetInput(0).Directional, sim::FixedVector2(1, 0));
        EXPECT_TRUE(input->GetInput(0).NormalAttack.IsDown());
        // Put to rest before the other is taken up, so that the second round can't pass on what
        // the first controller still holds.
        taken->Push(SDL_CONTROLLER_AXIS_LEFTX, 0);
        taken->Press(SDL_CONTROLLER_BUTTON_X, false);
        for (int i = 0; i < 3; ++i) engine.Step();
        EXPECT_FALSE(input->GetInput(0).NormalAttack.IsDown());
    }
}

}  // namespace
}  // namespace vorlan
