/*
 * Plays through the controls as a user would: SDL events go in at Devices, the engine steps, and
 * the tests look at values, texts, the selection and notices. Show builds a canvas from JSON and
 * comes first, as the tests find their controls on the canvas it returns. Finger, Key and Type
 * step the engine after an event, while Send leaves events waiting so that several meet in one
 * frame. Places are in pixels of a 1280 by 720 screen, counted from the lower left.
 */
#include "engine/controls/Button.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/EventSystem.h"
#include "engine/controls/InputField.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/devices/InputMap.h"
#include "engine/devices/VirtualController.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace vorlan {
namespace {

// GoogleTest builds the fixture anew for each test, so each has an engine of its own, and scenes
// and time don't carry over.
class WidgetsTest : public testing::Test {
protected:
    WidgetsTest() { engine.assets.Open(VORLAN_CONTENT); }

    // Takes the children as JSON objects parted by commas, without brackets around them, and puts
    // them into a canvas. The step gives the new scene a frame before the test touches it. A
    // second call replaces the scene, so references into the first must not be used after it.
    SceneObject& Show(const std::string& children) {
        engine.ReplaceScene(ReadObjectTree(ParseJson("test",
            R"({"children": [{"name": "Canvas", "components": [{"type": "Rectangle"}, {"type": "Canvas"}], "children": [)" +
                children + "]}]}")));
        engine.Step();
        return engine.ActiveScene().Child(0);
    }

    void Finger(uint32_t type, glm::vec2 place) {
        SDL_Event event{.type = type};
        // SDL gives fingers in parts of the window, with y from the top down. The middle (640,
        // 360) becomes (0.5, 0.5), and (640, 540) becomes (0.5, 0.25).
        event.tfinger.x = place.x / 1280;
        event.tfinger.y = 1 - place.y / 720;
        Devices::Current().Handle(event);
        engine.Step();
    }
    void Tap(glm::vec2 place) {
        Finger(SDL_FINGERDOWN, place);
        Finger(SDL_FINGERUP, place);
    }
    // Down and up come in frames of their own, so this is a whole press, never one held on.
    void Key(SDL_Scancode key, uint16_t modifiers = 0) {
        for (uint32_t type : {SDL_KEYDOWN, SDL_KEYUP}) {
            Send(key, type, modifiers);
            engine.Step();
        }
    }
    void Type(const char* text, uint32_t type = SDL_TEXTINPUT) {
        Send(text, type);
        engine.Step();
    }
    // These wait for the next frame, which may bring several.
    void Send(SDL_Scancode key, uint32_t type = SDL_KEYDOWN, uint16_t modifiers = 0) {
        SDL_Event event{.type = type};
        event.key.keysym.scancode = key;
        event.key.keysym.mod = modifiers;
        Devices::Current().Handle(event);
    }
    void Send(const char* text, uint32_t type = SDL_TEXTINPUT) {
        SDL_Event event{.type = type};
        // The two event types keep their text in different members. Longer text would be cut off.
        std::strncpy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, text, sizeof(event.text.text) - 1);
        Devices::Current().Handle(event);
    }
    // As an input method does when something ends its work.
    void HandOver(const char* text) {
        // The unfinished text is cleared, the letters arrive as typed ones, and an empty edit
        // follows. Nothing steps the engine here, so the three reach the field in the same frame.
        Send("", SDL_TEXTEDITING);
        Send(text);
        Send("", SDL_TEXTEDITING);
    }

    Engine engine;
};

// Where a control stands unless its anchoredPosition moves it.
constexpr glm::vec2 Middle{640, 360};

// Capital letters are notices of switching on, small ones of switching off. The toggle that was
// tapped tells first and the one it replaces after it, so one tap gives "Ba".
TEST_F(WidgetsTest, OneToggleOfAGroupIsOn) {
    SceneObject& canvas = Show(R"({"name": "Group", "components": [{"type": "Rectangle"}, {"type": "ToggleGroup"}]},
        {"name": "A", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Toggle", "group": "Group", "isOn": true}]},
        {"name": "B", "components": [{"type": "Rectangle", "anchoredPosition": [200, 0, 0]}, {"type": "Image"},
            {"type": "Toggle", "group": "Group"}]})");
    auto& a = *canvas.Find("A")->GetComponent<Toggle>();
    auto& b = *canvas.Find("B")->GetComponent<Toggle>();
    std::string told;
    Subscription ofA = a.onValueChanged.Add([&](bool isOn) { told += isOn ? "A" : "a"; });
    Subscription ofB = b.onValueChanged.Add([&](bool isOn) { told += isOn ? "B" : "b"; });
    Tap(Middle + glm::vec2(200, 0));
    EXPECT_EQ(told, "Ba");
    // This asks B to go off, which SetIsOn refuses without a notice, as B is the last one on and
    // the group has no allowSwitchOff.
    Tap(Middle + glm::vec2(200, 0));  // the last one stays on
    EXPECT_EQ(told, "Ba");
    EXPECT_EQ(canvas.Find("Group")->GetComponent<ToggleGroup>()->ActiveToggles(), std::vector{&b});
}

// The slider is 400 wide around x = 640, so it reaches from 440 to 840. Having no handle, it
// measures along its own rectangle.
TEST_F(WidgetsTest, SlidersFollowFingersAndKeys) {
    SceneObject& canvas = Show(R"({"name": "Slider", "components": [{"type": "Rectangle", "sizeDelta": [400, 60]},
        {"type": "Image"}, {"type": "Slider", "maxValue": 100, "wholeNumbers": true}]})");
    auto& slider = *canvas.Find("Slider")->GetComponent<Slider>();
    Finger(SDL_FINGERDOWN, Middle);
    EXPECT_EQ(slider.value, 50);
    // At x = 740 it is (740 - 440) / 400 = 0.75 of the way. The 200 upwards lead off the slider,
    // but a drag that began on it goes on and only x counts.
    Finger(SDL_FINGERMOTION, Middle + glm::vec2(100, 200));
    EXPECT_EQ(slider.value, 75);
    // Far beyond the right end, where the part is kept at 1.
    Finger(SDL_FINGERMOTION, Middle + glm::vec2(900, 0));
    Finger(SDL_FINGERUP, Middle + glm::vec2(900, 0));
    EXPECT_EQ(slider.value, 100);
    // A step is a twentieth of the range, here 100 / 20 = 5.
    Key(SDL_SCANCODE_LEFT);
    EXPECT_EQ(slider.value, 95);
}

// OnMove decides this. At the end a key that is held on still counts as used, so the selection
// stays, while a fresh press that can't change the value is passed on and moves it.
TEST_F(WidgetsTest, KeysLeadOnFromASlidersEndOnceTheyAreLetGo) {
    SceneObject& canvas =
        Show(R"({"name": "Slider", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Slider"}]},
        {"name": "Next", "components": [{"type": "Rectangle", "anchoredPosition": [200, 0, 0]}, {"type": "Image"}, {"type": "Button"}]})");
    auto& slider = *canvas.Find("Slider")->GetComponent<Slider>();
    slider.Select();
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.scancode = SDL_SCANCODE_RIGHT;
    Devices::Current().Handle(event);
    // Long enough for the held key to go through the 20 steps of 0.05 and then to push on against
    // the end. The last step is clamped, so the value is exactly 1.
    for (int i = 0; i < 240; ++i) engine.Step();
    EXPECT_EQ(slider.value, 1);
    EXPECT_EQ(EventSystem::Current().Selected(), &slider);
    event.type = SDL_KEYUP;
    Devices::Current().Handle(event);
    engine.Step();
    // A new press at the end: the value stays 1, OnMove returns false, and the selection goes to
    // the button on the right.
    Key(SDL_SCANCODE_RIGHT);
    EXPECT_EQ(EventSystem::Current().Selected(), canvas.Find("Next")->GetComponent<Selectable>());
}

// The key goes down in one scene and is still down when the next one replaces it. There it must
// not move the selection until it has been let go and pressed again.
TEST_F(WidgetsTest, KeysHeldFromBeforeDontLeadAwayFromWhatComesUp) {
    // An empty canvas, only there to have a scene while the key goes down.
    Show("");
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.scancode = SDL_SCANCODE_RIGHT;
    Devices::Current().Handle(event);
    engine.Step();
    SceneObject& canvas =
        Show(R"({"name": "Again", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Button"}]},
        {"name": "On", "components": [{"type": "Rectangle", "anchoredPosition": [200, 0, 0]}, {"type": "Image"}, {"type": "Button"}]})");
    auto* again = canvas.Find("Again")->GetComponent<Selectable>();
    again->Select();
    // The button on the right would be reached by now if the old press counted.
    for (int i = 0; i < 240; ++i) engine.Step();
    EXPECT_EQ(EventSystem::Current().Selected(), again);
    event.type = SDL_KEYUP;
    Devices::Current().Handle(event);
    engine.Step();
    Key(SDL_SCANCODE_RIGHT);
    EXPECT_EQ(EventSystem::Current().Selected(), canvas.Find("On")->GetComponent<Selectable>());
}

// The list has its pivot at its top and hangs 30 below the dropdown's middle, which is the lower
// edge of a control 60 high. Its single line has to serve for three options.
TEST_F(WidgetsTest, DropdownOpensAListAndTakesTheChoice) {
    SceneObject& canvas = Show(R"({"name": "Dropdown", "components": [{"type": "Rectangle", "sizeDelta": [200, 60]},
            {"type": "Image"}, {"type": "Dropdown", "caption": "Text", "list": "List",
                "options": [{"text": "One"}, {"text": "Two"}, {"text": "Three"}]}], "children": [
        {"name": "Text", "components": [{"type": "Rectangle"}, {"type": "Label"}]},
        {"name": "List", "active": false, "components": [
            {"type": "Rectangle", "pivot": [0.5, 1], "anchoredPosition": [0, -30, 0], "sizeDelta": [200, 0]},
            {"type": "VerticalLayoutGroup"}, {"type": "ContentSizeFitter", "verticalFit": "PreferredSize"}], "children": [
            {"name": "Line", "components": [{"type": "Rectangle"}, {"type": "LayoutElement", "preferredHeight": 50, "preferredWidth": 200},
                {"type": "Image"}, {"type": "Button"}], "children": [
                {"name": "Text", "components": [{"type": "Rectangle", "sizeDelta": [200, 50]}, {"type": "Label"}]}]}]}]})");
    auto& dropdown = *canvas.Find("Dropdown")->GetComponent<Dropdown>();
    const auto* caption = canvas.Find("Dropdown/Text")->GetComponent<Label>();
    EXPECT_EQ(caption->text, "One");
    Tap(Middle);
    ASSERT_TRUE(dropdown.IsOpen());
    // Below the middle come 30 to the list's top, 50 for the first line and 25 to the middle of
    // the second. That is "Two", with the index 1.
    Tap(Middle - glm::vec2(0, 30 + 50 + 25));
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.value, 1);
    EXPECT_EQ(caption->text, "Two");
    Tap(Middle);
    Tap({10, 10});  // beside it
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.value, 1);
}

// Typing takes the keyboard for itself: the P that goes down here is bound to "Pause", yet the
// player doesn't hold that until the field is left. The test also follows the caret through
// letters of several bytes and up to the limit of 8.
TEST_F(WidgetsTest, KeysAreOnlyLettersWhileSomebodyTypes) {
    SceneObject& canvas = Show(R"({"name": "Field", "components": [{"type": "Rectangle", "sizeDelta": [400, 60]},
        {"type": "Image"}, {"type": "InputField", "label": "Text", "characterLimit": 8}], "children": [
        {"name": "Text", "components": [{"type": "Rectangle", "sizeDelta": [380, 60]}, {"type": "Label", "wraps": false}]}]})");
    auto& field = *canvas.Find("Field")->GetComponent<InputField>();
    std::string submitted;
    Subscription listening = field.onSubmit.Add([&](const std::string& text) { submitted = text; });
    const InputPlayer& player = InputMap::Current().Player(0);
    Tap(Middle);
    ASSERT_TRUE(field.IsTyping());
    SDL_Event down{.type = SDL_KEYDOWN};
    down.key.keysym.scancode = SDL_SCANCODE_P;
    Devices::Current().Handle(down);
    Type("Pörtal");
    EXPECT_FALSE(player.Held("Pause"));
    // "Pörtal" becomes "Pörta". Three steps to the left then put the caret right after the ö,
    // which the next backspace takes out whole.
    Key(SDL_SCANCODE_BACKSPACE);
    Key(SDL_SCANCODE_LEFT);
    Key(SDL_SCANCODE_LEFT);
    Key(SDL_SCANCODE_LEFT);
    Key(SDL_SCANCODE_BACKSPACE);  // two bytes, one letter
    EXPECT_EQ(field.text, "Prta");
    Type("\xed\xa0\xbd\xf4\x90\x80\x80");  // no letters, though some keyboards send them. No text could hold them
    // The field holds 4 letters of at most 8, so only "0123" still fits. It goes in at the caret,
    // after the P.
    Type("0123456789");
    EXPECT_EQ(field.text, "P0123rta");
    Key(SDL_SCANCODE_RETURN);
    EXPECT_EQ(submitted, "P0123rta");
    EXPECT_FALSE(field.IsTyping());
    // The P was never let go, so it counts again as soon as nobody types.
    EXPECT_TRUE(player.Held("Pause"));
}

// Counts how often going back got through to the screen itself.
struct TestScreen : Component, CancelReceiver {
    int timesLeft = 0;
    void OnCancel() override { ++timesLeft; }
};

// Going back is taken by the innermost thing first. The first press of B ends the typing and gives
// up "Ada", and only the second reaches the screen.
TEST_F(WidgetsTest, ControllerLeavesTheFieldBeforeTheScreen) {
    SceneObject& canvas =
        Show(R"({"name": "Field", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "InputField"}]})");
    const auto& field = *canvas.Find("Field")->GetComponent<InputField>();
    const auto& screen = canvas.AddComponent<TestScreen>();
    VirtualController controller;
    const auto goBack = [&] {
        // Held for three frames and then up for three, so that a press lasting several frames
        // still counts once.
        for (bool isDown : {true, false}) {
            controller.Press(SDL_CONTROLLER_BUTTON_B, isDown);
            for (int i = 0; i < 3; ++i) engine.Step();
        }
    };
    Tap(Middle);
    Type("Ada");
    goBack();
    EXPECT_FALSE(field.IsTyping());
    EXPECT_EQ(field.text, "") << "as it was";
    EXPECT_EQ(screen.timesLeft, 0);
    goBack();
    EXPECT_EQ(screen.timesLeft, 1);
}

// Escape always ends the typing here. Whether it also leaves the screen depends on how the typing
// began: a field activated by code and left untouched doesn't hold the player back, while one that
// was tapped or typed into does.
TEST_F(WidgetsTest, EscapeLeavesAFieldFirstOnlyIfThePlayerWantedToType) {
    SceneObject& canvas =
        Show(R"({"name": "Field", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "InputField"}]})");
    auto& field = *canvas.Find("Field")->GetComponent<InputField>();
    const auto& screen = canvas.AddComponent<TestScreen>();
    // Each way to begin is paired with the number of screens that one Escape leaves.
    const std::pair<std::function<void()>, int> ways[] = {{[&] { field.Activate(); }, 1}, {[&] { Tap(Middle); }, 0},
        {[&] { field.Activate(), engine.Step(), Type("Ada"); }, 0}};
    for (const auto& [begin, screensLeft] : ways) {
        // The ways share one scene, so only the difference counts.
        const int before = screen.timesLeft;
        begin();
        ASSERT_TRUE(field.IsTyping());
        engine.Step();
        Key(SDL_SCANCODE_ESCAPE);
        EXPECT_FALSE(field.IsTyping());
        EXPECT_EQ(screen.timesLeft - before, screensLeft);
    }
}

// Tab has to pass over the field that is inactive and find the next one although it lies deeper,
// under a parent of its own.
TEST_F(WidgetsTest, TabGoesOnToTheNextField) {
    // Ends with the brace that closes its object, which is why the pieces before it in the tree
    // leave theirs open.
    const std::string rest = R"("components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "InputField"}]})";
    SceneObject& canvas = Show(R"({"name": "Name", )" + rest + R"(, {"name": "Hidden", "active": false, )" + rest +
                               R"(, {"name": "Mail", "children": [{"name": "Field", "components": [{"type": "Rectangle",
        "anchoredPosition": [200, 0, 0]}, {"type": "Image"}, {"type": "InputField"}]}]})");
    const auto& name = *canvas.Find("Name")->GetComponent<InputField>();
    const auto& mail = *canvas.Find("Mail/Field")->GetComponent<InputField>();
    Tap(Middle);
    Type("Ada");
    Key(SDL_SCANCODE_TAB);
    Type("ada@here");
    EXPECT_EQ(name.text, "Ada");
    EXPECT_EQ(mail.text, "ada@here");
    // Shift turns the direction round.
    Key(SDL_SCANCODE_TAB, KMOD_SHIFT);
    Type("Eve");
    EXPECT_EQ(name.text, "Eve");  // all of it was selected
}

// Phones give a finger's number to the next one, which may come in the same slow frame.
TEST_F(WidgetsTest, TwoQuickTapsAreTwoPresses) {
    SceneObject& canvas =
        Show(R"({"name": "Button", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Button"}]})");
    int presses = 0;
    Subscription listening = canvas.Find("Button")->GetComponent<Button>()->onClick.Add([&] { ++presses; });
    Finger(SDL_FINGERDOWN, Middle);
    SDL_Event up{.type = SDL_FINGERUP};
    up.tfinger.x = up.tfinger.y = 0.5f;
    // No step follows, so this finger's lifting and the next one's touch fall into the same frame.
    // If they were merged into one long press, there would be only one click.
    Devices::Current().Handle(up);
    Finger(SDL_FINGERDOWN, Middle);
    Finger(SDL_FINGERUP, Middle);
    EXPECT_EQ(presses, 2);
}

// Without a window manager nobody says when the window has the focus again.
TEST_F(WidgetsTest, WhoeverIsCalledAwayHasntChosenButIsHereOnceHePresses) {
    // Losing the focus calls off the press under way, so lifting the finger afterwards is no
    // click. No event for regaining the focus is sent, and still the next tap must count.
    SceneObject& canvas =
        Show(R"({"name": "Button", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Button"}]})");
    int presses = 0;
    Subscription listening = canvas.Find("Button")->GetComponent<Button>()->onClick.Add([&] { ++presses; });
    Finger(SDL_FINGERDOWN, Middle);
    SDL_Event focus{.type = SDL_WINDOWEVENT};
    focus.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    Devices::Current().Handle(focus);
    Finger(SDL_FINGERUP, Middle);
    EXPECT_EQ(presses, 0);
    Tap(Middle);
    EXPECT_EQ(presses, 1);
}

// A control that has just come to this place ignores a press at first, as the player aimed at what
// was there before.
TEST_F(WidgetsTest, AQuickTapDoesntHitWhatAListHasJustMovedThere) {
    SceneObject& canvas =
        Show(R"({"name": "Row", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Button"}]})");
    Button& row = *canvas.Find("Row")->GetComponent<Button>();
    int presses = 0;
    Subscription listening = row.onClick.Add([&] { ++presses; });
    // Sets the time by hand, from the clock that HaveJustAppeared also uses.
    row.appearedAt = engine.time.unscaledElapsed;
    Tap(Middle);
    EXPECT_EQ(presses, 0);
    // After these frames the row has been there long enough to be meant.
    for (int i = 0; i < 30; ++i) engine.Step();
    Tap(Middle);
    EXPECT_EQ(presses, 1);
}

// Both buttons are in the same place, and the later one in the tree takes the first tap and hides
// itself. The one below must not get the second tap of a double tap, though nobody has set its
// appearedAt here.
TEST_F(WidgetsTest, SecondTapDoesntHitWhatTheFirstHasUncovered) {
    SceneObject& canvas = Show(
        R"({"name": "Below", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Button"}]},
        {"name": "Above", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Button"}]})");
    SceneObject& above = *canvas.Find("Above");
    int presses = 0;
    Subscription closing = above.GetComponent<Button>()->onClick.Add([&] { above.SetActive(false); });
    Subscription listening = canvas.Find("Below")->GetComponent<Button>()->onClick.Add([&] { ++presses; });
    Tap(Middle);
    Tap(Middle);
    EXPECT_EQ(presses, 0);
    engine.Step(1);
    Tap(Middle);
    EXPECT_EQ(presses, 1);
}

// Letters still being composed are shown in the label and hide the placeholder, but they are not
// in the field's text. An empty edit gives them up and brings the placeholder back.
TEST_F(WidgetsTest, FieldShowsWhatIsNotYetTypedUntilItIsGivenUp) {
    SceneObject& canvas = Show(R"({"name": "Field", "components": [{"type": "Rectangle", "sizeDelta": [400, 60]},
        {"type": "Image"}, {"type": "InputField", "label": "Text", "placeholder": "Hint"}], "children": [
        {"name": "Text", "components": [{"type": "Rectangle"}, {"type": "Label"}]}, {"name": "Hint"}]})");
    const auto& shown = canvas.Find("Field/Text")->GetComponent<Label>()->text;
    Tap(Middle);
    Type("ら", SDL_TEXTEDITING);
    EXPECT_EQ(shown, "ら");
    EXPECT_FALSE(canvas.Find("Field/Hint")->IsActive());
    Type("", SDL_TEXTEDITING);
    EXPECT_EQ(shown, "");
    EXPECT_TRUE(canvas.Find("Field/Hint")->IsActive());
    EXPECT_EQ(canvas.Find("Field")->GetComponent<InputField>()->text, "");
}

// The field takes over the unfinished letters when it is left, and the input method may hand the
// same ones over again later. They must be neither lost nor doubled, whether the field ends by a
// tap elsewhere, by Submit or by being hidden.
TEST_F(WidgetsTest, WhatAnInputMethodHasntFinishedCountsOnceHoweverTheFieldEnds) {
    SceneObject& canvas = Show(R"({"name": "Field", "components": [{"type": "Rectangle", "sizeDelta": [400, 60]},
        {"type": "Image"}, {"type": "InputField"}]}, {"name": "Send", "components": [{"type": "Rectangle",
        "anchoredPosition": [300, 0, 0]}, {"type": "Image"}, {"type": "Button"}]})");
    auto& field = *canvas.Find("Field")->GetComponent<InputField>();
    const std::function<void()> ways[] = {[&] { Tap(Middle + glm::vec2(300, 0)); }, [&] { field.Submit(); },
        [&] { canvas.SetActive(false), canvas.SetActive(true); }};
    for (const auto& end : ways) {
        field.SetText("");
        field.Activate();
        Type("한");
        Type("글", SDL_TEXTEDITING);
        end();
        EXPECT_FALSE(field.IsTyping());
        EXPECT_EQ(field.text, "한글");
        field.Activate();  // as a chat does for the next line
        // The late repetition of what the field already has, now arriving in a field that is
        // active again. It is swallowed, so the text stays as it was.
        HandOver("글");
        engine.Step();
        EXPECT_EQ(field.text, "한글");
        // The same letter really typed does count, as only one repetition is swallowed. It
        // replaces the whole text that the field had when it was activated.
        Type("글");
        EXPECT_EQ(field.text, "글");
        field.Deactivate();
    }
}

// Everything after the first step waits for the same frame, as on a slow device. Sorting it into
// letters first and keys afterwards would mix up the lines, so the events must be worked off one
// by one.
TEST_F(WidgetsTest, LettersAndKeysOfOneFrameKeepTheirOrder) {
    const std::string rest = R"("components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "InputField"}]})";
    SceneObject& canvas = Show(R"({"name": "Chat", )" + rest + R"(, {"name": "Name", )" + rest);
    auto& chat = *canvas.Find("Chat")->GetComponent<InputField>();
    std::vector<std::string> lines;
    // Clears the field and opens it again from within its own notice, so what follows a Return in
    // the queue belongs to the next line.
    Subscription sending = chat.onSubmit.Add([&](const std::string& text) {
        lines.push_back(text);
        chat.SetText("");
        chat.Activate();
    });
    chat.Activate();
    engine.Step();
    Send("hello");
    Send(SDL_SCANCODE_RETURN);
    Send("글", SDL_TEXTEDITING);
    // Return ends the composing and sends "글". What the input method then hands over is the
    // repetition, which must not start the next line.
    Send(SDL_SCANCODE_RETURN);
    HandOver("글");
    Send("녕", SDL_TEXTEDITING);
    // The space ends the composing too, so 녕 stands before it even though its repetition arrives
    // after the space.
    Send(SDL_SCANCODE_SPACE);
    Send(" ");
    HandOver("녕");
    Send("Eve");
    Send(SDL_SCANCODE_RETURN);
    Send(SDL_SCANCODE_A);
    Send("Ada");
    Send(SDL_SCANCODE_HOME);
    Send("I am ");
    Send(SDL_SCANCODE_TAB);
    Send("Eve");
    for (int i = 0; i < 2; ++i) engine.Step();
    EXPECT_EQ(lines, (std::vector<std::string>{"hello", "글", "녕 Eve"}));
    EXPECT_EQ(chat.text, "I am Ada");
    EXPECT_EQ(canvas.Find("Name")->GetComponent<InputField>()->text, "Eve");
}

// The view is 200 high and the content 600, so 400 are hidden. The first button stands 50 above
// the middle of the screen, and the last one 500 below the first, outside the mask.
TEST_F(WidgetsTest, ListsScrollAndHideWhatIsOutside) {
    SceneObject& canvas = Show(R"({"name": "View", "components": [{"type": "Rectangle", "sizeDelta": [200, 200]},
        {"type": "Image"}, {"type": "Mask"}, {"type": "ScrollView", "content": "Content"}], "children": [
        {"name": "Content", "components": [{"type": "Rectangle", "anchorMin": [0.5, 1], "anchorMax": [0.5, 1], "pivot": [0.5, 1],
            "sizeDelta": [200, 600]}], "children": [
            {"name": "First", "components": [{"type": "Rectangle", "anchoredPosition": [0, 250, 0]}, {"type": "Image"}, {"type": "Button"}]},
            {"name": "Last", "components": [{"type": "Rectangle", "anchoredPosition": [0, -250, 0]}, {"type": "Image"}, {"type": "Button"}]}]}]})");
    auto& view = *canvas.Find("View")->GetComponent<ScrollView>();
    auto& first = *canvas.Find("View/Content/First")->GetComponent<Button>();
    auto& last = *canvas.Find("View/Content/Last")->GetComponent<Button>();
    std::string clicks;
    Subscription listening = first.onClick.Add([&] { clicks += "first"; });
    EXPECT_EQ(view.NormalizedPosition().y, 1);
    // Reaching is for pointers and ends at the mask. Selecting doesn't, or keys could never get to
    // a line further down.
    EXPECT_TRUE(EventSystem::CanReach(first));
    EXPECT_FALSE(EventSystem::CanReach(last));
    EXPECT_TRUE(EventSystem::CanSelect(last));  // keys lead there

    Finger(SDL_FINGERDOWN, Middle + glm::vec2(0, 50));  // on the first button
    // Ten steps of 20 upwards, 200 in all. That is about half of what is hidden, and coasting
    // afterwards only leads further down.
    for (int i = 1; i <= 10; ++i) Finger(SDL_FINGERMOTION, Middle + glm::vec2(0, 50 + 20 * i));
    Finger(SDL_FINGERUP, Middle + glm::vec2(0, 250));
    // Gives the coasting time to run out.
    for (int i = 0; i < 120; ++i) engine.Step();
    EXPECT_EQ(clicks, "");  // that was no press
    EXPECT_LT(view.NormalizedPosition().y, 0.6f);
    // The lower end: the content has moved up by 400, which brings the last button into the view
    // and takes the first one out at the top.
    view.SetNormalizedPosition({0, 0});
    engine.Step();
    EXPECT_TRUE(EventSystem::CanReach(last));
    EXPECT_FALSE(EventSystem::CanReach(first));
}

}  // namespace
}  // namespace vorlan
