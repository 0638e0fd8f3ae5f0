/*
 * Plays fingers and keys into a running engine and checks which controls get clicked, selected or
 * refused. The fixture builds a small scene from JSON and notes the name of each clicked button in
 * `clicks`, so that one string shows both what was clicked and in what order. Events go through
 * Devices as SDL sends them, and take effect in the engine step that follows.
 */
#include "engine/controls/Button.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/Devices.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

// Two buttons beside each other, and one above that opens something.
class ControlsTest : public testing::Test {
protected:
    ControlsTest() {
        engine.assets.Open(VORLAN_CONTENT);
        engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [
            {"name": "Canvas", "components": [{"type": "Rectangle"}, {"type": "Canvas"}, {"type": "CanvasGroup"}],
             "children": [
                {"name": "Left", "components": [{"type": "Rectangle", "anchoredPosition": [-200, 0, 0]},
                    {"type": "Image"}, {"type": "Button"}]},
                {"name": "Right", "components": [{"type": "Rectangle", "anchoredPosition": [200, 0, 0]},
                    {"type": "Image"}, {"type": "Button"}]},
                {"name": "Up", "components": [{"type": "Rectangle", "anchoredPosition": [-150, 200, 0]},
                    {"type": "Image"}, {"type": "Button", "onClick": [{"object": "Opened", "call": "SetActive", "with": true}]}]},
                {"name": "Opened", "active": false}
             ]}]})")));
        engine.Step();
        for (const char* name : {"Left", "Right", "Up"})
            subscriptions.push_back(Find(name).onClick.Add([this, name] { clicks += name; }));
    }
    SceneObject& Object(const char* name) { return *engine.ActiveScene().Find("Canvas")->Find(name); }
    Button& Find(const char* name) { return *Object(name).GetComponent<Button>(); }

    // Places count in pixels from the lower left of a screen of 1280 by 720, while SDL wants
    // fractions counted from the top. A height of 560 becomes 1 - 560 / 720, about 0.22.
    void Finger(uint32_t type, int finger, glm::vec2 place) {
        SDL_Event event{.type = type};
        event.tfinger.fingerId = finger;
        event.tfinger.x = place.x / 1280;
        event.tfinger.y = 1 - place.y / 720;
        Devices::Current().Handle(event);
        engine.Step();
    }
    // Down and up get a frame each, so that the direction is back to none before the next key, and
    // pressing the same key twice counts as two pushes.
    void Key(SDL_Scancode key) {
        for (uint32_t type : {SDL_KEYDOWN, SDL_KEYUP}) {
            SDL_Event event{.type = type};
            event.key.keysym.scancode = key;
            Devices::Current().Handle(event);
            engine.Step();
        }
        engine.Step();
    }

    Engine engine;
    std::string clicks;
    // Declared last and so destroyed first, while the engine and `clicks`, which the callbacks
    // write to, still exist.
    std::vector<Subscription> subscriptions;
};

// The middle of the screen, (640, 360), plus the anchoredPosition of each button: 640 - 200 = 440
// for Left.
constexpr glm::vec2 LeftPlace{440, 360}, RightPlace{840, 360}, UpPlace{490, 560};

TEST_F(ControlsTest, ControlThatIsPressedInVainIsToldOnce) {
    Find("Left").interactable = false;
    Finger(SDL_FINGERDOWN, 1, LeftPlace);
    EXPECT_EQ(EventSystem::Current().Refused(), &Find("Left"));
    // A refusal holds only for the frame in which it was noted, so one step is enough to end it.
    engine.Step();
    EXPECT_FALSE(EventSystem::Current().Refused());
    Finger(SDL_FINGERUP, 1, LeftPlace);
    // Left is still not interactable itself, but now its group isn't either, and then
    // DisabledControlOf names nobody.
    Object("Left").Parent()->GetComponent<CanvasGroup>()->interactable = false;  // something else lies over it
    Finger(SDL_FINGERDOWN, 1, LeftPlace);
    EXPECT_FALSE(EventSystem::Current().Refused());
    EXPECT_EQ(clicks, "");
}

TEST_F(ControlsTest, FingersClickWhereTheyPressAndLetGo) {
    Finger(SDL_FINGERDOWN, 1, LeftPlace);
    Finger(SDL_FINGERDOWN, 2, UpPlace);
    EXPECT_EQ(Find("Left").State(), SelectableState::Pressed);
    EXPECT_EQ(clicks, "");
    // Finger 1 lets go above another control than the one it pressed, which clicks neither of
    // them. Finger 2 stays down meanwhile and keeps its own press.
    Finger(SDL_FINGERMOTION, 1, RightPlace);
    Finger(SDL_FINGERUP, 1, RightPlace);
    EXPECT_EQ(clicks, "");
    Finger(SDL_FINGERUP, 2, UpPlace);
    EXPECT_EQ(clicks, "Up");
    // Done by the call in the scene's own onClick list, beside the listener that the fixture
    // added.
    EXPECT_TRUE(Object("Opened").IsActive());
}

// The new scene's button isn't among those that write to `clicks`, so the selection is what tells.
// The tile is 1600 wide to lie under the finger before and after the drag of 200: letting go above
// the same control must not be enough once the list has taken the drag.
TEST_F(ControlsTest, OnlyWhatIsClickedIsSelected) {
    engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [
        {"name": "Canvas", "components": [{"type": "Rectangle"}, {"type": "Canvas"}], "children": [
            {"name": "List", "components": [{"type": "Rectangle", "sizeDelta": [800, 300]}, {"type": "Image"},
                {"type": "ScrollView", "content": "List/Row", "horizontal": true}],
             "children": [{"name": "Row", "components": [{"type": "Rectangle", "sizeDelta": [2000, 300]}], "children": [
                {"name": "Tile", "components": [{"type": "Rectangle", "sizeDelta": [1600, 300]}, {"type": "Image"},
                    {"type": "Button"}]}]}]}]}]})")));
    engine.Step();
    const EventSystem& events = EventSystem::Current();
    Finger(SDL_FINGERDOWN, 1, LeftPlace);
    Finger(SDL_FINGERMOTION, 1, LeftPlace + glm::vec2(200, 0));
    Finger(SDL_FINGERUP, 1, LeftPlace + glm::vec2(200, 0));
    EXPECT_EQ(events.Selected(), nullptr) << "he has only moved the list";
    for (int i = 0; i < 60; ++i) engine.Step();
    Finger(SDL_FINGERDOWN, 1, LeftPlace);
    Finger(SDL_FINGERUP, 1, LeftPlace);
    ASSERT_TRUE(events.Selected());
    EXPECT_EQ(events.Selected()->Object().name, "Tile");
}

TEST_F(ControlsTest, KeysMoveTheSelectionAndChoose) {
    // Without a selection, confirming only selects something, and Submit ends there.
    Key(SDL_SCANCODE_RETURN);
    EXPECT_EQ(clicks, "");  // nothing is selected yet
    Find("Left").Select();
    Key(SDL_SCANCODE_RIGHT);
    Key(SDL_SCANCODE_RETURN);
    // Back to Left first, because Up stands almost straight above it: 50 to the side and 200 up.
    Key(SDL_SCANCODE_LEFT);
    Key(SDL_SCANCODE_UP);
    Key(SDL_SCANCODE_RETURN);
    EXPECT_EQ(clicks, "RightUp");
}

TEST_F(ControlsTest, KeysLeadToWhatStandsBesideAndNotToWhatIsNearerAbove) {
    // Now 300 to the side and 150 up from Left, about 335 away, while Right is 400 away but at the
    // same height.
    Object("Up").GetRectangle()->anchoredPosition = {100, 150, 0};
    Find("Left").Select();
    Key(SDL_SCANCODE_RIGHT);
    Key(SDL_SCANCODE_RETURN);
    EXPECT_EQ(clicks, "Right");
}

// As on a room's seats, with its settings below.
TEST_F(ControlsTest, KeysGoFromOneGroupToTheNextAtWhateverHeight) {
    engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [
        {"name": "Canvas", "components": [{"type": "Rectangle"}, {"type": "Canvas"}], "children": [
            {"name": "Seat1", "components": [{"type": "Rectangle", "anchoredPosition": [-150, 0, 0], "sizeDelta": [280, 400]}],
             "children": [{"name": "Left", "components": [{"type": "Rectangle", "anchoredPosition": [0, -100, 0],
                "sizeDelta": [200, 80]}, {"type": "Image"}, {"type": "Button"}]}]},
            {"name": "Seat2", "components": [{"type": "Rectangle", "anchoredPosition": [150, 0, 0], "sizeDelta": [280, 400]}],
             "children": [{"name": "Right", "components": [{"type": "Rectangle", "anchoredPosition": [0, 150, 0],
                "sizeDelta": [80, 80]}, {"type": "Image"}, {"type": "Button"}]},
                {"name": "Level", "active": false, "components": [{"type": "Rectangle", "anchoredPosition": [90, -100, 0],
                "sizeDelta": [80, 80]}, {"type": "Image"}, {"type": "Button"}]}]},
            {"name": "Below", "components": [{"type": "Rectangle", "anchoredPosition": [60, -250, 0], "sizeDelta": [100, 80]},
                {"type": "Image"}, {"type": "Button"}]}]}]})")));
    engine.Step();
    const SceneObject& canvas = *engine.ActiveScene().Find("Canvas");
    const auto& left = *canvas.Find("Seat1/Left")->GetComponent<Button>();
    const auto& right = *canvas.Find("Seat2/Right")->GetComponent<Button>();
    const auto& below = *canvas.Find("Below")->GetComponent<Button>();
    // Left is at (-150, -100) from the middle, Right at (150, 150) and Below at (60, -250). Below
    // is nearer, about 258 against 390, but Right belongs to the seat that stands beside.
    EXPECT_EQ(EventSystem::Neighbour(left, {1, 0}), &right);
    EXPECT_EQ(EventSystem::Neighbour(left, {0, -1}), &below);
    EXPECT_EQ(EventSystem::Neighbour(right, {0, -1}), &below);

    SceneObject& level = *canvas.Find("Seat2/Level");  // further away, but at the same height
    level.SetActive(true);
    engine.Step();
    EXPECT_EQ(EventSystem::Neighbour(left, {1, 0}), level.GetComponent<Button>());
}

TEST_F(ControlsTest, GroupsAboveAControlSwitchItOff) {
    engine.ActiveScene().Find("Canvas")->GetComponent<CanvasGroup>()->interactable = false;
    // Keys and fingers are both tried, as they are stopped in different places: a key reaches
    // Choose with a selected control, while a finger has to find one to press.
    Find("Left").Select();
    Key(SDL_SCANCODE_RETURN);
    Finger(SDL_FINGERDOWN, 1, RightPlace);
    Finger(SDL_FINGERUP, 1, RightPlace);
    EXPECT_EQ(clicks, "");
    EXPECT_EQ(Find("Left").State(), SelectableState::Normal) << "it looks as before";
}

TEST_F(ControlsTest, FingersNeedNotHitSmallControlsExactly) {
    Object("Left").GetRectangle()->sizeDelta = {20, 20};
    engine.Step();
    // The button reaches 10 pixels from its middle. `beside` is 20 and 15 pixels outside it, so 25
    // from its corner, and `tooFar` is 40 from its edge: a finger's reach lies between the two.
    const glm::vec2 beside = LeftPlace + glm::vec2(30, -25), tooFar = LeftPlace + glm::vec2(50, 0);
    EXPECT_EQ(EventSystem::ControlAt(beside), nullptr) << "a mouse is exact";
    for (const glm::vec2 place : {beside, tooFar}) {
        Finger(SDL_FINGERDOWN, 1, place);
        Finger(SDL_FINGERUP, 1, place);
    }
    EXPECT_EQ(clicks, "Left");
}

TEST_F(ControlsTest, ASlowFrameIsNoLongPress) {
    // In one row with Right and beyond it, so that a held key has somewhere to go on to.
    Object("Up").GetRectangle()->anchoredPosition = {400, 0, 0};
    engine.Step();
    Find("Left").Select();
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.scancode = SDL_SCANCODE_RIGHT;
    Devices::Current().Handle(event);
    // A whole second passes, more than the first pause of 0.4, but FollowStick counts no more than
    // 1/30 of a second for each of these frames.
    for (int i = 0; i < 4; ++i) engine.Step(0.25f);
    EXPECT_EQ(EventSystem::Current().Selected(), &Find("Right"));
    for (int i = 0; i < 30; ++i) engine.Step();
    EXPECT_EQ(EventSystem::Current().Selected(), &Find("Up"));
}

TEST_F(ControlsTest, AHeldKeyRunsToTheEndOfTheRow) {
    // To the right of Right but 200 higher, so not in its row. Holding the key stops before it,
    // and only a new push leads there.
    Object("Up").GetRectangle()->anchoredPosition = {400, 200, 0};
    engine.Step();
    Find("Left").Select();
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.scancode = SDL_SCANCODE_RIGHT;
    Devices::Current().Handle(event);
    for (int i = 0; i < 120; ++i) engine.Step();
    EXPECT_EQ(EventSystem::Current().Selected(), &Find("Right"));
    event.type = SDL_KEYUP;
    Devices::Current().Handle(event);
    engine.Step();
    Key(SDL_SCANCODE_RIGHT);
    EXPECT_EQ(EventSystem::Current().Selected(), &Find("Up"));
}

TEST_F(ControlsTest, AThumbThatRollsToAnotherSideNeedNotLetGo) {
    const auto turn = [&](uint32_t type, SDL_Scancode key) {
        SDL_Event event{.type = type};
        event.key.keysym.scancode = key;
        Devices::Current().Handle(event);
        for (int i = 0; i < 3; ++i) engine.Step();
    };
    Find("Left").Select();
    turn(SDL_KEYDOWN, SDL_SCANCODE_RIGHT);
    // Both keys are held now. The old direction weighs one and a half times as much, so it stays
    // at right until that key is let go, and then turns up at once without waiting for the pause.
    turn(SDL_KEYDOWN, SDL_SCANCODE_UP);
    EXPECT_EQ(EventSystem::Current().Selected(), &Find("Right"));
    turn(SDL_KEYUP, SDL_SCANCODE_RIGHT);
    EXPECT_EQ(EventSystem::Current().Selected(), &Find("Up"));
}

TEST_F(ControlsTest, WhoeverPlaysByKeysAlwaysHasASelection) {
    Find("Right").Select();
    // The key matters: a lost selection is replaced only if the keyboard or a controller was used
    // last, and Select alone doesn't make it so.
    Key(SDL_SCANCODE_LEFT);
    ASSERT_EQ(EventSystem::Current().Selected(), &Find("Left"));
    Object("Left").SetActive(false);
    // Long enough for the patience of KeepSelection to run out. From where Left was, Up is about
    // 206 away and Right 400.
    for (int i = 0; i < 40; ++i) engine.Step();
    EXPECT_EQ(EventSystem::Current().Selected(), &Find("Up")) << "the nearest one";
}

}  // namespace
}  // namespace vorlan
