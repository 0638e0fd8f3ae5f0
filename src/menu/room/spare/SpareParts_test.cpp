/*
 * Tries out seldom used components on a single scene, within a game whose accounts are reached
 * over a lossy line. The fixture waits until the game is quiet, registers an animation, reads the
 * desk from JSON and lets two frames pass, so the tests begin with living objects. They then step
 * frames by hand and read the outcome from components found by name.
 */
#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/VirtualController.h"
#include "engine/objects/SceneFile.h"
#include "match/view/spare/HandGrab.h"
#include "menu/room/spare/CharacterSlot.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"
#include "ui/CursorInputModule.h"
#include "ui/spare/CanvasMesh.h"
#include "ui/spare/ChartManager.h"
#include "ui/spare/SmallWidgets.h"
#include "ui/spare/UIGrid.h"

#include <set>

namespace vorlan {
namespace {

// Remembers the name of the cursor that grabbed it, so that a test can tell whether and by what it
// was reached.
struct Token : Component, ControllerGrabReceiver {
    std::string grabbedBy;
    void OnControllerGrabbed(SceneObject& cursor) override { grabbedBy = cursor.name; }
};

// One scene with what authors may use and the shipped ones don't.
struct SparePartsTest : accounts::AccountsFixture {
    // Members are built in this order: the line needs the base's accounts and the game needs the
    // line, so the two can't change places.
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};
    SceneObject* desk = nullptr;

    SparePartsTest() {
        game.WaitUntilQuiet();
        auto moves = std::make_unique<AnimatorController>();
        moves->states = {{.name = "Grab", .clip = "Victory", .timeFrom = "animTime"}};
        // Must be among the assets before the tree is read, as the Animator of "Hand" names it as
        // its controller.
        game.engine.assets.Add("test/grab", std::move(moves));
        // Components refer to others by the name of their object, as each CharacterSlot does to
        // the Image beside it for its portrait. "Row" is inactive because it is only the pattern
        // for the grid's records, which end up under "Rows".
        desk = &game.engine.Adopt(ReadObjectTree(ParseJson("desk", R"({"name": "Desk", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"},
            {"type": "CursorInputModule", "isVisible": true, "cursorObjects": ["Cursor"]},
            {"type": "ChartManager", "chartGroups": {"Attack": "ui/icons/attack"}},
            {"type": "UIGrid", "wrapper": "Rows", "record": "Row",
                "unEvenBackgroundColor": "#FF0000", "evenBackgroundColor": "#0000FF"},
            {"type": "UI3DMesh", "meshFilters": ["Bust"]}
        ], "children": [
            {"name": "Token", "components": [{"type": "Rectangle", "anchoredPosition": [400, 0, 0]}, {"type": "Image"}]},
            {"name": "Spartacus", "components": [{"type": "Rectangle"}, {"type": "Image"},
                {"type": "CharacterSlot", "character": "Spartacus", "portrait": "Spartacus"}]},
            {"name": "Cupid", "components": [{"type": "Rectangle"}, {"type": "Image"},
                {"type": "CharacterSlot", "character": "Cupid", "portrait": "Cupid"}]},
            {"name": "Rows", "components": [{"type": "Rectangle"}]},
            {"name": "Row", "active": false, "components": [{"type": "Rectangle"}, {"type": "Image"},
                {"type": "UIGridRecord", "name": "Name", "background": "Row", "slider": "Bar"}
            ], "children": [
                {"name": "Name", "components": [{"type": "Rectangle"}, {"type": "Label"}]},
                {"name": "Bar", "components": [{"type": "Rectangle"}, {"type": "Slider", "maxValue": 10}]}]},
            {"name": "Bust", "components": [{"type": "Rectangle"},
                {"type": "ModelRenderer", "model": "models/fighters/thor"}]},
            {"name": "Panel", "components": [{"type": "Rectangle"}, {"type": "SetActiveCanvas"}]},
            {"name": "Hand", "components": [{"type": "ModelRenderer", "model": "models/fighters/thor"},
                {"type": "Animator", "controller": "test/grab"},
                {"type": "HandGrab", "animator": "Hand", "playbackSpeed": 1, "sandMaterial": "Skin"}]},
            {"name": "Cursor", "components": [{"type": "Rectangle", "sizeDelta": [0, 0]},
                {"type": "ControllerPointer", "defaultUiElements": ["Arrow"]}
            ], "children": [{"name": "Arrow", "active": false, "components": [{"type": "Rectangle"}]}]}]})")),
            nullptr);
        game.Step(2);
    }
    template <class Part>
    Part& Find(const char* name) const {
        // Both lookups are dereferenced unchecked, so the object and the component have to exist.
        return *desk->Find(name)->GetComponent<Part>();
    }
};

TEST_F(SparePartsTest, AControllersCursorReachesEverythingAndGrabsIt) {
    // Added here and not in the JSON, since Token is a type of this test alone.
    auto& token = desk->Find("Token")->AddComponent<Token>();
    const Transform& cursor = desk->Find("Cursor")->transform;
    const SceneObject& arrow = *desk->Find("Cursor/Arrow");
    EXPECT_FALSE(arrow.IsActive());
    VirtualController controller;
    VorlanManager::UpdateControllerSupport(true);
    game.Step(10);
    EXPECT_TRUE(arrow.IsActive());
    EXPECT_FALSE(EventSystem::Current().followsKeys);
    // Holds the stick for the given frames, then releases it and waits three more, so that the
    // cursor is at rest when it is looked at.
    const auto push = [&](float to, int frames) {
        controller.Push(SDL_CONTROLLER_AXIS_LEFTX, to);
        game.Step(frames);
        controller.Push(SDL_CONTROLLER_AXIS_LEFTX, 0);
        game.Step(3);
    };
    // The token lies 400 to the right, and fifty frames at full push bring the cursor onto it.
    push(1, 50);
    controller.Press(SDL_CONTROLLER_BUTTON_A, true);
    game.Step(5);
    EXPECT_EQ(token.grabbedBy, "Cursor");
    EXPECT_TRUE(arrow.IsActive());
    controller.Press(SDL_CONTROLLER_BUTTON_A, false);
    // Longer than the way to the edge, to show that the cursor is held on the screen: it stops at
    // 1279, and after 240 frames the other way at 0.
    push(1, 120);
    EXPECT_EQ(cursor.Position().x, 1279);
    push(-1, 240);
    EXPECT_EQ(cursor.Position().x, 0);
    // Both effects of switching on have to be undone: the arrow hides, and the event system
    // follows the keys again.
    VorlanManager::UpdateControllerSupport(false);
    game.Step(3);
    EXPECT_FALSE(arrow.IsActive());
    EXPECT_TRUE(EventSystem::Current().followsKeys);
}

TEST_F(SparePartsTest, FightersListsAndMeshesAreShown) {
    // The fixture's player has Spartacus but not Cupid, which covers both tints.
    EXPECT_EQ(Find<Image>("Spartacus").colour, glm::vec4(1));
    EXPECT_EQ(Find<Image>("Cupid").colour, VorlanManager::Instance()->characterLockedColor);

    Sprite* picture = ChartManager::Instance()->GetSprite("Attack");
    EXPECT_TRUE(picture);
    EXPECT_FALSE(ChartManager::Instance()->GetSprite("Luck"));
    auto& grid = *desk->GetComponent<UIGrid>();
    // One value is a number and one isn't: "7" sets the slider to 7 of its 10, while "much" leaves
    // it at 0.
    for (const char* value : {"7", "much"}) grid.CreateRecord("Strength", value, picture);
    const SceneObject& rows = *desk->Find("Rows");
    // Rows are counted from one for their colours: child 0 is the first, hence uneven and red, and
    // child 1 is even and blue.
    EXPECT_EQ(rows.Child(0).GetComponent<Image>()->colour, glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(rows.Child(1).GetComponent<Image>()->colour, glm::vec4(0, 0, 1, 1));
    EXPECT_EQ(rows.Child(0).Find("Bar")->GetComponent<Slider>()->value, 7);
    EXPECT_EQ(rows.Child(1).Find("Bar")->GetComponent<Slider>()->value, 0);
    grid.Clear();
    // The rows are counted only after a further frame, in which their removal can take effect.
    game.Step();
    EXPECT_EQ(rows.ChildCount(), 0);

    // The model's own renderer is off because the canvas draws it. The CanvasMesh used below isn't
    // in the JSON; it has been added to "Bust" by the time the test runs.
    EXPECT_FALSE(Find<ModelRenderer>("Bust").IsEnabled());
    GlyphAtlas glyphs;
    CanvasPicture painted;
    CanvasPainter painter(painted, glyphs, glm::mat4(1), 1);
    Find<CanvasMesh>("Bust").Paint(painter);
    std::set<uint32_t> colours;
    // The set keeps each colour once, so a mesh painted in a single colour would give 1 and fail.
    for (const auto& vertex : painted.vertices) colours.insert(vertex.colour);
    EXPECT_GT(colours.size(), 3u) << "those of his materials";

    // "Panel" is what gets hidden, as it carries the SetActiveCanvas.
    VorlanManager::HideActiveCanvas();
    EXPECT_FALSE(desk->Find("Panel")->IsActive());
}

TEST_F(SparePartsTest, AHandOfSandRisesOutOfTheGroundAsItsTimeGoesOn) {
    auto& hand = Find<HandGrab>("Hand");
    const auto& animator = Find<Animator>("Hand");
    // The height of 1.5 is expected to reach the sand material as _YPosition.
    hand.SpawnEffect({0, 1.5f, 0});
    game.Step(30);
    // Thirty frames make half the clip, so one frame is about 0.017 of it and the tolerance of
    // 0.02 forgives being one frame off.
    EXPECT_NEAR(animator.NormalisedTime(), 0.5f, 0.02f);
    EXPECT_EQ(Find<ModelRenderer>("Hand").FindMaterial("Skin")->Float("_YPosition"), 1.5f);
    game.Step(60);
    // Ninety frames would come to 1.5 at that pace, but the time stops at the clip's end.
    EXPECT_EQ(animator.NormalisedTime(), 1);
}

}  // namespace
}  // namespace vorlan
