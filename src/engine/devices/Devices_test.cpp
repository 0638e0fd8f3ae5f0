/*
 * Checks how key, finger, mouse and controller events become the state that the game asks for.
 * Key() and Finger() hand made-up SDL events straight to Devices, and a key press counts from the
 * next engine.Step() on, so the tests go in the order event, step, question. What `player` answers
 * also depends on the controls authored in "input/bindings", so a change there can break a test
 * here. For controllers a VirtualController is plugged in, whose input comes by way of SDL itself.
 */
#include "engine/devices/InputMap.h"
#include "engine/devices/TouchStick.h"
#include "engine/devices/VirtualController.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/platform/Platform.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace vorlan {
namespace {

class DevicesTest : public testing::Test {
protected:
    // The bindings are an asset: without the content they can't load, and each action would read
    // as released.
    DevicesTest() { engine.assets.Open(VORLAN_CONTENT); }

    void Key(SDL_Scancode key, bool isDown) {
        SDL_Event event{};
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.scancode = key;
        devices.Handle(event);
    }
    void Finger(uint32_t type, SDL_FingerID finger, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = finger;
        event.tfinger.x = x;
        event.tfinger.y = y;
        devices.Handle(event);
    }

    // Has to stay the first member: InputMap::Current() asks Engine::Current(), so the engine must
    // exist before the references below it are bound.
    Engine engine;
    Devices& devices = Devices::Current();
    InputPlayer& player = InputMap::Current().Player(0);
};

// Down and up both arrive before the first step, so a plain "is it down now" would miss the tap.
// It has to show for exactly one frame, and not before that frame begins.
TEST_F(DevicesTest, ShortTapIsHeldForOneFrame) {
    Key(SDL_SCANCODE_SPACE, true);
    Key(SDL_SCANCODE_SPACE, false);
    EXPECT_FALSE(player.Held("Jump"));
    engine.Step();
    EXPECT_TRUE(player.Held("Jump") && player.WentDown("Jump"));
    engine.Step();
    EXPECT_TRUE(!player.Held("Jump") && !player.WentDown("Jump"));
}

// A slow frame may hold more than one press.
TEST_F(DevicesTest, WhatIsPressedAnewInTheSameFrameStaysHeld) {
    // Down, up and down again in one frame end with the key down, so it must not be let go after a
    // frame like a short tap. The finger uses the same number 7 twice and still has to count as
    // one touch.
    for (bool isDown : {true, false, true}) {
        Key(SDL_SCANCODE_SPACE, isDown);
        Finger(isDown ? SDL_FINGERDOWN : SDL_FINGERUP, 7, 0.5f, 0.5f);
    }
    for (int i = 0; i < 3; ++i) {
        engine.Step();
        EXPECT_TRUE(player.Held("Jump")) << i;
        EXPECT_EQ(devices.Touches().size(), 1u) << i;
    }
}

// After each stroke the latest press among the keys still held decides: D gives 1, A turns it to
// -1, Right to 1. Letting go of Right leaves D and the later A, so -1 again; without A only D is
// left, which gives 1, and then nothing, 0.
TEST_F(DevicesTest, OfTwoOppositeKeysTheLaterOneCounts) {
    const std::pair<SDL_Scancode, bool> strokes[] = {{SDL_SCANCODE_D, true}, {SDL_SCANCODE_A, true},
        {SDL_SCANCODE_RIGHT, true}, {SDL_SCANCODE_RIGHT, false}, {SDL_SCANCODE_A, false}, {SDL_SCANCODE_D, false}};
    std::vector<float> ways;
    for (auto [key, isDown] : strokes) {
        Key(key, isDown);
        engine.Step();
        ways.push_back(player.Axis("Horizontal"));
    }
    EXPECT_EQ(ways, (std::vector<float>{1, -1, 1, -1, 1, 0}));
}

TEST_F(DevicesTest, EveryBindingNamesAKeyOrControlThatExists) {
    auto* bindings = engine.assets.Load<InputBindings>("input/bindings");
    ASSERT_TRUE(bindings);
    // Authored keys must have a name that SDL knows; the "#" and number form, which the player's
    // own choices may have, fails here.
    auto expectKeys = [](const std::vector<std::string>& keys) {
        for (const std::string& key : keys)
            EXPECT_NE(SDL_GetScancodeFromName(key.c_str()), SDL_SCANCODE_UNKNOWN) << key;
    };
    for (const ActionBinding& action : bindings->actions) {
        expectKeys(action.keys);
        for (const std::string& button : action.buttons) {
            // Triggers are listed among the buttons, but SDL counts them as axes, so a name may be
            // known as either.
            bool isKnown = SDL_GameControllerGetButtonFromString(button.c_str()) != SDL_CONTROLLER_BUTTON_INVALID ||
                           SDL_GameControllerGetAxisFromString(button.c_str()) != SDL_CONTROLLER_AXIS_INVALID;
            EXPECT_TRUE(isKnown) << button;
        }
    }
    for (const AxisBinding& axis : bindings->axes) {
        expectKeys(axis.negativeKeys);
        expectKeys(axis.positiveKeys);
        EXPECT_NE(SDL_GameControllerGetAxisFromString(axis.stick.c_str()), SDL_CONTROLLER_AXIS_INVALID) << axis.name;
    }
}

TEST_F(DevicesTest, ControllerDrivesAxesAndLeavesNothingBehind) {
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER), 0);  // as the window does
    // In an optional, so that it can be unplugged in the middle of the test. SDL counts how often
    // a subsystem is started: the start above keeps it running after the controller has quit its
    // own, and the unplugging can still be noticed.
    std::optional<VirtualController> controller(std::in_place);
    engine.Step();
    engine.Step();
    ASSERT_EQ(player.JoystickCount(), 1);
    // Less than the resting zone, so Axis() gives exactly 0 while RawAxis() still shows the 0.06.
    controller->Push(SDL_CONTROLLER_AXIS_LEFTX, 0.06f);
    // SDL's vertical stick axis points down, so -1 is pushed up, which the game reads as 1.
    controller->Push(SDL_CONTROLLER_AXIS_LEFTY, -1);
    controller->Press(SDL_CONTROLLER_BUTTON_X, true);
    for (int i = 0; i < 3; ++i) engine.Step();
    EXPECT_EQ(player.Axis("Horizontal"), 0);
    EXPECT_GT(player.RawAxis("Horizontal"), 0);
    EXPECT_EQ(player.Axis("Vertical"), 1);
    EXPECT_TRUE(player.Held("NormalAttack"));
    EXPECT_EQ(devices.LastUsed(), DeviceKind::Controller);
    // The second player reads the same controllers; only the joystickMaps belong to each player
    // alone.
    EXPECT_TRUE(InputMap::Current().Player(1).Held("NormalAttack"));

    // Controls are looked up at each question, so switching the map off works at once, without a
    // step.
    player.joystickMaps[0].enabled = false;
    EXPECT_FALSE(player.Held("NormalAttack"));
    EXPECT_EQ(player.Axis("Vertical"), 0);
    player.joystickMaps[0].enabled = true;

    // It rests while another window has the focus, and what is held on when the game has it again counts once it moves.
    SDL_Event focus{.type = SDL_WINDOWEVENT};
    for (const bool isHere : {false, true}) {
        focus.window.event = isHere ? SDL_WINDOWEVENT_FOCUS_GAINED : SDL_WINDOWEVENT_FOCUS_LOST;
        devices.Handle(focus);
        engine.Step();
        EXPECT_EQ(player.Axis("Vertical"), 0);
        EXPECT_FALSE(player.Held("NormalAttack"));
        // The two values differ so that the second round brings a real movement. Y goes down while
        // the focus is away and comes up after it has returned, so Jump must not be held in either
        // round.
        controller->Push(SDL_CONTROLLER_AXIS_LEFTY, isHere ? -1 : -0.9f);
        controller->Press(SDL_CONTROLLER_BUTTON_Y, !isHere);
        for (int i = 0; i < 3; ++i) engine.Step();
        EXPECT_EQ(player.Axis("Vertical"), isHere);
        EXPECT_FALSE(player.Held("Jump"));
    }

    // X is still pressed at this moment; the attack has to end with the controller, as no release
    // will come.
    controller.reset();
    for (int i = 0; i < 3; ++i) engine.Step();
    EXPECT_EQ(player.JoystickCount(), 0);
    EXPECT_FALSE(player.Held("NormalAttack"));
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

TEST_F(DevicesTest, StickFollowsItsFingerUntilItLetsGoOrIsHidden) {
    SceneObject& object = NewObject("stick");
    object.AddComponent<Rectangle>().SetLocalPosition({320, 180, 0});
    TouchStick& stick = object.AddComponent<TouchStick>();
    stick.range = 100;
    // Finger 7 misses the stick and must not move it, though it came first. Finger 8 lands exactly
    // on its middle, so the value is still 0.
    Finger(SDL_FINGERDOWN, 7, 0.9f, 0.9f);
    Finger(SDL_FINGERDOWN, 8, 0.25f, 0.75f);
    engine.Step();
    EXPECT_EQ(stick.Value(), glm::vec2(0, 0));
    Finger(SDL_FINGERMOTION, 8, 0.5f, 0.75f);  // far outside by now
    engine.Step();
    EXPECT_EQ(stick.Value(), glm::vec2(1, 0));
    EXPECT_EQ(devices.Touches().size(), 2u);
    // Hiding resets the value at once through OnDisable(), without waiting for a frame.
    object.SetActive(false);
    EXPECT_EQ(stick.Value(), glm::vec2(0, 0));

    // Phones give a number anew once its finger has left.
    for (int i = 0; i < 2; ++i) {
        // In the first round the stick has already lost its finger by being hidden. In the second
        // it still follows number 8, which leaves and lands elsewhere within one frame, so the
        // number alone would make the stick follow the wrong touch.
        Finger(SDL_FINGERUP, 8, 0.5f, 0.75f);
        Finger(SDL_FINGERDOWN, 8, 0.9f, 0.1f);
        object.SetActive(true);
        engine.Step();
        EXPECT_EQ(stick.Value(), glm::vec2(0, 0));
        Finger(SDL_FINGERUP, 8, 0.9f, 0.1f);
        Finger(SDL_FINGERDOWN, 8, 0.25f, 0.75f);
        engine.Step();
        engine.Step();
        EXPECT_EQ(stick.Value(), glm::vec2(0, 0));
        Finger(SDL_FINGERMOTION, 8, 0.5f, 0.75f);
        engine.Step();
        EXPECT_EQ(stick.Value(), glm::vec2(1, 0));
    }
}

TEST_F(DevicesTest, WhoeverLosesAControlGetsTheOtherOne) {
    InputMap& inputs = InputMap::Current();
    // Jump had Space and the attack had J, so the two change places.
    inputs.Bind("Jump", ControlKind::Key, "J");
    EXPECT_EQ(inputs.Bound("Jump", ControlKind::Key), "J");
    EXPECT_EQ(inputs.Bound("NormalAttack", ControlKind::Key), "Space");
    inputs.Bind("Horizontal-", ControlKind::Key, "Left");  // which it had beside the other
    EXPECT_EQ(inputs.Bound("Horizontal-", ControlKind::Key), "Left");
    // A was only moved behind Left, not replaced, so it still works.
    Key(SDL_SCANCODE_A, true);
    engine.Step();
    EXPECT_EQ(player.Axis("Horizontal"), -1);

    // Nothing takes the way out of everywhere.
    for (const char* fixed : {"Escape", "AC Back"}) inputs.Bind("Grab", ControlKind::Key, fixed);
    // Grab had U and gets the P that Pause gives up. Escape and AC Back are passed over when a key
    // is given up, so all three keys below pause.
    inputs.Bind("Pause", ControlKind::Key, "U");
    EXPECT_EQ(inputs.Bound("Pause", ControlKind::Key), "U");
    EXPECT_EQ(inputs.Bound("Grab", ControlKind::Key), "P");
    for (const SDL_Scancode key : {SDL_SCANCODE_ESCAPE, SDL_SCANCODE_AC_BACK, SDL_SCANCODE_U}) {
        Key(key, true);
        engine.Step();
        EXPECT_TRUE(player.WentDown("Pause")) << key;
    }
}

TEST_F(DevicesTest, KeysWithoutANameCanBeChosenAndAreFoundAgain) {
    for (const SDL_Scancode key : {SDL_SCANCODE_NONUSBACKSLASH, SDL_SCANCODE_INTERNATIONAL1, SDL_SCANCODE_NONUSHASH}) {
        Key(key, true);
        engine.Step();
        // The key's name is taken in the frame in which it goes down, and the new binding already
        // finds it held, without another step.
        InputMap::Current().Bind("Grab", ControlKind::Key, InputMap::PressedControl(ControlKind::Key));
        EXPECT_TRUE(player.Held("Grab")) << key;
        Key(key, false);
        engine.Step();
        EXPECT_FALSE(player.Held("Grab")) << key;
    }
}

TEST_F(DevicesTest, TheUsualKeysChangeTheWindowForGoodAndPressNothing) {
    for (const auto& [key, modifier, isWhole] : {std::tuple(SDL_SCANCODE_RETURN, KMOD_LALT, true),
             {SDL_SCANCODE_F11, KMOD_NONE, false}, {SDL_SCANCODE_F11, KMOD_NONE, true}}) {
        SDL_Event event{.type = SDL_KEYDOWN};
        event.key.keysym.scancode = key;
        event.key.keysym.mod = modifier;
        devices.Handle(event);
        // The same stroke again as a repeat: if it counted, it would undo the change that the
        // first one made.
        event.key.repeat = 1;
        devices.Handle(event);
        engine.Step();
        EXPECT_EQ(engine.screen.isFullScreen, isWhole);
        EXPECT_EQ(Devices::PrefersWindow(), !isWhole);
        EXPECT_FALSE(player.Held("Submit"));
    }
}

TEST_F(DevicesTest, WhoeverOnlyWritesStillPointsWithTheMouse) {
    devices.Handle({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}});
    engine.Step();
    devices.SetTyping(true);
    Key(SDL_SCANCODE_RETURN, true);
    engine.Step();
    // Typing ends before Return comes up, so the release arrives outside of it and still must not
    // make the keyboard the last used device.
    devices.SetTyping(false);
    Key(SDL_SCANCODE_RETURN, false);
    engine.Step();
    EXPECT_EQ(devices.LastUsed(), DeviceKind::Mouse);
    Key(SDL_SCANCODE_DOWN, true);
    engine.Step();
    EXPECT_EQ(devices.LastUsed(), DeviceKind::Keyboard);
}

TEST_F(DevicesTest, APhoneHasAKeyboardOnceSomebodyUsesOne) {
    Platform::Current().isMobile = true;
    // Phones send these two for buttons of their own, so they are no sign of a keyboard.
    for (const SDL_Scancode key : {SDL_SCANCODE_AC_BACK, SDL_SCANCODE_VOLUMEUP}) Key(key, true);
    engine.Step();
    EXPECT_FALSE(player.HasKeyboard());
    EXPECT_NE(devices.LastUsed(), DeviceKind::Keyboard);
    Key(SDL_SCANCODE_A, true);
    engine.Step();
    EXPECT_TRUE(player.HasKeyboard());
    EXPECT_EQ(devices.LastUsed(), DeviceKind::Keyboard);
}

}  // namespace
}  // namespace vorlan
