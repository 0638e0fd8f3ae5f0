#include "input/InputControlManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"
#include "input/LocalInput.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace vorlan {
namespace {

struct InputControlManagerTest : testing::Test {
    Engine engine;
    InputControlManager* manager = nullptr;
    LocalInput* input = nullptr;

    InputControlManagerTest() {
        engine.assets.Open(VORLAN_CONTENT);
        SceneObject& object = NewObject("Input");
        manager = &object.AddComponent<InputControlManager>();
        input = &object.AddComponent<LocalInput>();
        input->inputControlManager = manager;
    }

    void Hold(SDL_Scancode key) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym.scancode = key;
        Devices::Current().Handle(event);
    }
};

TEST_F(InputControlManagerTest, DeadZoneActsOnEachAxisByItself) {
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
    EXPECT_EQ(input->GetInput(1).Directional, pressed.Directional);
}

}  // namespace
}  // namespace vorlan
