/*
 * Shows invitation toasts in a running match and checks which control they name and whether the
 * right stick answers them. The fixture plays with a virtual controller and steps the match after
 * each change of a button, so that the game notices it. Controller support and the pause are
 * static state of VorlanManager, which is why the fixture sets the one at its start and clears the
 * other at its end.
 */
#include "app/ControlNames.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
#include "engine/devices/VirtualController.h"
#include "hud/MatchEnding.h"
#include "match/view/MatchSceneTest.h"
#include "ui/ToastWrapper.h"

namespace vorlan {
namespace {

// A friend invites a player who has a controller in his hands, wherever he is in his match.
class InvitationTest : public MatchSceneTest {
protected:
    InvitationTest() : MatchSceneTest({.Players = {"Spartacus"}, .Bots = {"Thor"}}, 300) {
        VorlanManager::UpdateControllerSupport(true);
    }
    // The flag is static, so it would outlive a test that ends in the pause.
    ~InvitationTest() override { VorlanManager::IsPaused = false; }

    // Three steps down and three steps up make one whole press. This hides the base's Press, which
    // takes keys and has to be called by its full name.
    void Press(SDL_GameControllerButton button) {
        for (bool isDown : {true, false}) {
            controller.Press(button, isDown);
            Step(3);
        }
    }
    void Show(const std::string& place) {
        if (place == "pause") Press(SDL_CONTROLLER_BUTTON_START);
        if (place != "results") return;
        FindFirst<MatchEnding>()->endGameController->Object().SetActive(true);
        VorlanManager::UpdateGamepadInputSettings(false);
    }

    VirtualController controller;
};

TEST_F(InvitationTest, IsAnsweredWhereverNobodyFights) {
    const struct {
        std::string place, button;
        bool isHeard;
    } cases[] = {{"fight", "start", false}, {"pause", "rightstick", true}, {"results", "rightstick", true}};
    // All cases share one match, so the results come up after the pause case without anybody
    // having closed the pause.
    for (const auto& [place, button, isHeard] : cases) {
        Show(place);
        int answers = 0;
        VorlanManager::Instance()->ShowToast(
            {.text = "invites you to fight", .header = "Ben", .onClick = [&] { ++answers; }}, ToastLocation::Top);
        Step(3);
        auto* toast = FindFirst<ToastController>();
        ASSERT_TRUE(toast) << place;
        EXPECT_EQ(toast->answerKey->text, ControlName(button)) << place;
        Press(SDL_CONTROLLER_BUTTON_RIGHTSTICK);
        // True compares as 1, so a press that answers twice fails as well.
        EXPECT_EQ(answers, isHeard) << place;
        // The handler refers to a local of this round, and the next round's FindFirst must not
        // meet the old toast.
        toast->DestroyToast();
        Step(1);
    }
}

TEST_F(InvitationTest, NamesNoButtonToWhoeverPlaysWithKeys) {
    VorlanManager::Instance()->ShowToast({.text = "invites you to fight", .onClick = [] {}}, ToastLocation::Top);
    const auto isButtonNamed = [this] {
        Step(3);
        return FindFirst<ToastController>()->answerKey->Object().IsActiveInHierarchy();
    };
    EXPECT_TRUE(isButtonNamed());
    MatchSceneTest::Press(SDL_SCANCODE_D);
    EXPECT_FALSE(isButtonNamed());
    Press(SDL_CONTROLLER_BUTTON_X);
    EXPECT_TRUE(isButtonNamed());
}

TEST_F(InvitationTest, TakesNoButtonThatDoesAnythingElse) {
    const std::string button = InputMap::Current().Bound("Answer", ControlKind::Button);
    // The action named Answer must have the button exactly once and the others not at all, since
    // true counts as 1 and false as 0.
    for (const ActionBinding& action : engine.assets.Load<InputBindings>("input/bindings")->actions)
        EXPECT_EQ(std::ranges::count(action.buttons, button), action.name == "Answer") << action.name;
}

}  // namespace
}  // namespace vorlan
