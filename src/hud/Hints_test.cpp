/*
 * Plays a match of one player against a bot and reads the tips that appear. The fixture brings the
 * match to its first tip, and the tests then put fighters and items where they need them, step the
 * simulation and compare the text, place or opacity of the plate. Most of them reach the tips
 * through Shown, which also checks that there is no more than one at a time.
 */
#include "engine/canvas/Canvas.h"
#include "engine/devices/VirtualController.h"
#include "engine/drawing/Camera.h"
#include "hud/FightersBehind.h"
#include "hud/KeyHints.h"
#include "hud/MatchTips.h"
#include "hud/TutorialHud.h"
#include "match/flow/GameManager.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/MatchSceneTest.h"

namespace vorlan {
namespace {

// A newcomer's match.
class HintsTest : public MatchSceneTest {
protected:
    HintsTest() : MatchSceneTest({.Players = {"Thor"}, .Bots = {"Spartacus"}}) {
        // Bounded, so that a match in which no tip ever comes fails in the tests instead of
        // hanging here.
        for (int i = 0; i < 600 && Read().empty(); ++i) Step(1);
        static_cast<sim::Frame&>(GameManager::Game()->Current()).Global().GameState.Phase = sim::GamePhase::Gameplay;
        Step(1);
    }
    std::vector<const LessonPlate*> Shown() {
        const std::vector<const LessonPlate*> all{
            FindFirst<MatchTips>()->plate.Get(), FindFirst<TutorialHud>()->tip.Get()};
        std::vector<const LessonPlate*> shown;
        std::ranges::copy_if(all, std::back_inserter(shown), [](auto* each) { return each->Object().IsActive(); });
        EXPECT_LE(shown.size(), 1);
        return shown;
    }
    std::string Read() {
        if (!GameManager::SimRunning() || Shown().empty()) return "";
        return Shown()[0]->before->text;
    }
    glm::vec2 Place() {
        // Needs a plate that is shown, since the first one is taken without a test. Opposite
        // corners give its middle, which stays comparable when texts differ in size.
        const auto corners = Shown()[0]->Object().GetRectangle()->WorldCorners();
        return (glm::vec2(corners[0]) + glm::vec2(corners[2])) / 2.0f;
    }
    void StepWithPlayerAt(sim::FixedVector2 place, int frames) {
        // His position is written anew before each step, so neither gravity nor a blow takes him
        // further than one frame can. Damage is cleared as well, so that the bot's hits don't add
        // up.
        for (int i = 0; i < frames; ++i) {
            auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
            sim::Character& player = *frame.GetCharacter(GameManager::GetLocalPlayer()->EntityRef());
            player.Transform2D.Position = place;
            player.CharacterInfo.GeneralInfo.TotalDamage = 0;
            Step(1);
        }
    }
};

TEST_F(HintsTest, WhatSavesAFighterReplacesAllElseAtOnceAndTheRestComesAgain) {
    const std::string general = Read();
    ASSERT_EQ(general, "LAST ONE STANDING WINS!");
    const glm::vec2 place = Place();
    // This is beside and below the stage, where he has to save himself.
    StepWithPlayerAt({11, -2}, 2);
    EXPECT_EQ(Read(), "FALLING?");
    EXPECT_EQ(Place(), place);
    StepWithPlayerAt({0, 1}, 3);
    EXPECT_EQ(Read(), general);
    // The general tip must come back to where it was, although another plate was shown in between.
    EXPECT_EQ(Place(), place);
}

TEST_F(HintsTest, TellHowToComeBackUntilAFighterHasRisenFromTwoFalls) {
    Step(60);  // until he may fight
    for (int i = 0; i < 2; ++i) {
        StepWithPlayerAt({11, -2}, 2);
        EXPECT_EQ(Read(), "FALLING?");
        SetKey(SDL_SCANCODE_W, true);
        Press(SDL_SCANCODE_K);
        Step(6);
        SetKey(SDL_SCANCODE_W, false);
        StepWithPlayerAt({0, 1}, 1);
        // He has to land before the next fall, or both would be one. The limit ends the wait if he
        // never does.
        for (int frame = 0; frame < 120 && !GameManager::GetLocalPlayer()->CollisionInfo.below; ++frame) Step(1);
        Step(20);  // until he can jump again
    }
    // Two falls from which he rose are enough, so the third must bring no such advice.
    StepWithPlayerAt({11, -2}, 2);
    EXPECT_NE(Read(), "FALLING?");
}

TEST_F(HintsTest, LetWhoeverFellWithoutHelpingHimselfReadOnWhatHadSavedHim) {
    auto isLost = [] { return GameManager::GetLocalPlayer()->CharacterInfo.RespawnInfo.IsRespawning; };
    StepWithPlayerAt({11, -2}, 2);
    for (int i = 0; i < 120 && !isLost(); ++i) Step(1);
    ASSERT_TRUE(isLost());
    Step(100);
    EXPECT_EQ(Read(), "NEXT TIME YOU FALL:");
    for (int i = 0; i < 120 && isLost(); ++i) Step(1);
    Step(2);
    EXPECT_NE(Read(), "FALLING?");

    // Now he is lost from above the stage, not by falling, so advice on falling would be out of
    // place.
    StepWithPlayerAt({11, 4}, 20);
    StepWithPlayerAt({15, 8}, 1);  // struck out
    Step(2);
    ASSERT_TRUE(isLost());
    EXPECT_NE(Read(), "NEXT TIME YOU FALL:");
}

TEST_F(HintsTest, WhatIsAtHandWaitsUntilAFighterIsSafe) {
    auto isPickUpTip = [this] { return Read().starts_with("PICK UP") || Read().starts_with("HEAL YOURSELF"); };
    auto standsBesideAnItem = [this, isPickUpTip] {
        StepWithPlayerAt({0, 1}, 1);
        // The bot is kept away and every item laid at the player's feet in each frame, until the
        // tip appears or 30 frames are over.
        for (int i = 0; i < 30 && !isPickUpTip(); ++i) {
            auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
            for (sim::Character& each : frame.GetAllCharacters())
                if (each.EntityRef() != GameManager::GetLocalPlayer()->EntityRef()) each.Transform2D.Position = {-6, 1};
            for (sim::Item& item : frame.GetAllItems())
                item.Transform2D.Position = GameManager::GetLocalPlayer()->Transform2D.Position;
            Step(1);
        }
        return isPickUpTip();
    };
    auto waitForAnItem = [&] {
        // Items come in their own time, so this tries up to 60 times with 30 frames between. That
        // makes at most 60 * 31 + 60 * 30 = 3660 frames.
        for (int i = 0; i < 60 && !standsBesideAnItem(); ++i) Step(30);
    };
    waitForAnItem();
    ASSERT_TRUE(isPickUpTip()) << "no item came";
    StepWithPlayerAt({11, -2}, 2);
    EXPECT_EQ(Read(), "FALLING?");
    waitForAnItem();  // a bot may have taken the first one
    EXPECT_TRUE(isPickUpTip());
}

TEST_F(HintsTest, GeneralAdviceWaitsWhileAFighterStandsWhereItComes) {
    const std::string general = Read();
    const auto stepWithRivalAt = [this](sim::FixedVector2 rivals, sim::FixedVector2 own, int frames) {
        for (int i = 0; i < frames; ++i) {
            for (sim::Character& each : static_cast<sim::Frame&>(GameManager::Game()->Current()).GetAllCharacters())
                if (each.EntityRef() != GameManager::GetLocalPlayer()->EntityRef()) each.Transform2D.Position = rivals;
            StepWithPlayerAt(own, 1);
        }
    };
    // The rival is already where the general tip would come, while the urgent one is shown
    // regardless of him.
    stepWithRivalAt({3, 8}, {11, -2}, 60);
    EXPECT_EQ(Read(), "FALLING?");
    stepWithRivalAt({3, 8}, {0, 1}, 20);
    // Nothing is urgent any more, but the rival still stands in the way, so no plate may show.
    EXPECT_EQ(Read(), "");
    stepWithRivalAt({3, 1}, {0, 1}, 60);
    EXPECT_EQ(Read(), general);
}

TEST_F(HintsTest, LetFightersShineThroughAndLeaveOnceTheirReaderStays) {
    FindFirst<KeyHints>()->Object().SetActive(false);  // they would be in the way
    const SceneObject& plate = Shown()[0]->Object();
    const SceneObject& reader =
        GameManager::Instance()->Characters.at(GameManager::GetLocalPlayer()->EntityRef())->Object();
    glm::vec2 place = Place();
    int behind = 0, longest = 0, moves = 0;
    for (int i = 0; i < 90 && plate.IsActive(); ++i) {
        StepWithPlayerAt({0, 9}, 1);
        const glm::vec2 now = Place();
        // The exchange stores the new place and returns the old one, so each change of place adds
        // 1.
        moves += std::exchange(place, now) != now;
        // Counts frames in a row and starts again at 0 as soon as he is visible, so the last value
        // tells whether he still is hidden at the end.
        behind = IsBehind(*plate.GetRectangle(), reader) ? behind + 1 : 0;
        longest = std::max(longest, behind);
        // The first 12 frames are left for the plate to fade.
        if (behind > 12) EXPECT_LT(plate.GetComponent<CanvasGroup>()->alpha, 0.8f);
    }
    EXPECT_GT(longest, 12) << "he never came there";
    EXPECT_EQ(behind, 0);
    // One move is wanted: none would leave him hidden, and more would mean that the plate flits
    // about.
    EXPECT_EQ(moves, 1);
}

// Who plays with keys may have a controller plugged in, and the other way round.
TEST_F(HintsTest, NameTheKeyOrButtonThatThePlayerUses) {
    VirtualController controller;
    VorlanManager::UpdateControllerSupport(true);
    Step(3);
    const auto jumpsWith = [this](const std::string& name) {
        // Gives the hints a few frames to take up the device that was used last.
        Step(3);
        const std::vector<KeyHintElement*> keys = FindAll<KeyHintElement>(true);
        return std::ranges::any_of(keys, [&](const KeyHintElement* each) { return each->key->text == name; });
    };
    EXPECT_TRUE(jumpsWith("A"));
    Press(SDL_SCANCODE_D);
    EXPECT_TRUE(jumpsWith("Space"));
    controller.Push(SDL_CONTROLLER_AXIS_LEFTX, 0.3f);  // it is worn
    EXPECT_TRUE(jumpsWith("Space"));
    controller.Push(SDL_CONTROLLER_AXIS_LEFTX, 1);
    EXPECT_TRUE(jumpsWith("A"));
    // Moving the mouse is no use of the keyboard, so the controller's names stay.
    Devices::Current().Handle({.motion = {.type = SDL_MOUSEMOTION, .x = 3}});
    EXPECT_TRUE(jumpsWith("A"));
}

}  // namespace
}  // namespace vorlan
