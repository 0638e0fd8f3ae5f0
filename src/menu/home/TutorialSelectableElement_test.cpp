/*
 * Plays a tutorial of three steps on a small menu and checks after each press what is pointed at,
 * what is dimmed and what is given back. One element sits on a button, one on a tab that is open
 * from the start, one on a closed tab and one on a button that the tutorial keeps shut.
 */
#include "menu/home/TutorialSelectableElement.h"

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/objects/SceneFile.h"
#include "menu/tutorial/PlayFabDataManager.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using TutorialSelectableElementTest = accounts::AccountsFixture;

TEST_F(TutorialSelectableElementTest, OneControlAfterTheOtherIsPointedAtAndTheRestIsDim) {
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    // Added before the menu is read, because its JSON refers to them by name, from step1 to step3.
    for (const float sequence : {1.0f, 2.0f, 3.0f}) {
        auto step = std::make_unique<TutorialUI>();
        step->stepSequence = sequence;
        game.engine.assets.Add("step" + std::to_string(int(sequence)), std::move(step));
    }
    // Each control's minimum is the sequence of one step, so each is the goal of exactly one. The
    // curve has the same value at both ends, which makes the expected scale independent of the
    // frame.
    SceneObject& menu = game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
        {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "PlayFabDataManager"},
        {"type": "TutorialManager", "changeColors": true, "imageDisabledColor": [1, 1, 1, 0.25], "textDisabledColor": [1, 1, 1, 0.5],
            "tutorials": [{"tutorial": "step1"}, {"tutorial": "step2"}, {"tutorial": "step3"}]}
    ], "children": [
        {"name": "Button", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Button"},
            {"type": "TutorialSelectableElement", "minimumTutorialStepIdSequence": 1, "marksStepAsExecuted": true,
                "activeParticleEffect": "Effect", "sizeAnimationCurve": {"keys": [{"time": 0, "value": 1.5}, {"time": 1, "value": 1.5}]}}],
            "children": [{"name": "Effect", "components": [{"type": "Rectangle"}]}]},
        {"name": "OpenTab", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Toggle", "isOn": true},
            {"type": "TutorialSelectableElement", "minimumTutorialStepIdSequence": 2, "marksStepAsExecuted": true}]},
        {"name": "Tab", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "Toggle"},
            {"type": "TutorialSelectableElement", "minimumTutorialStepIdSequence": 3, "marksStepAsExecuted": true}]},
        {"name": "Other", "components": [{"type": "Rectangle"}, {"type": "Image", "colour": [0, 0, 0, 0]}, {"type": "Button"},
            {"type": "TutorialSelectableElement", "enabledInTutorial": false}], "children": [
            {"name": "Picture", "components": [{"type": "Rectangle"}, {"type": "Image"}]},
            {"name": "Text", "components": [{"type": "Rectangle"}, {"type": "Label"}]}]}]})")),
        nullptr);
    game.WaitUntilQuiet();
    const SceneObject &button = *menu.Find("Button"), &other = *menu.Find("Other");
    glm::vec4& picture = other.Find("Picture")->GetComponent<Image>()->colour;
    const glm::vec4 &text = other.Find("Text")->GetComponent<Label>()->colour,
                    &ground = other.GetComponent<Image>()->colour;
    EXPECT_EQ(button.transform.LocalScale().x, 1.5f);
    EXPECT_TRUE(button.Find("Effect")->IsActive());
    // Its minimum is 3 and the tutorial is at 1.
    EXPECT_FALSE(menu.Find("Tab")->GetComponent<Toggle>()->IsInteractable());
    // The ground was transparent before, and dimming mustn't bring it up to 0.25.
    EXPECT_EQ(glm::vec3(picture.a, text.a, ground.a), glm::vec3(0.25f, 0.5f, 0));
    // The colours are applied again in each frame, so red has to survive while its alpha of 1 is
    // brought down to 0.25.
    picture = {1, 0, 0, 1};  // by whoever shows something else there
    game.Step();
    EXPECT_EQ(picture, glm::vec4(1, 0, 0, 0.25f));

    // Completes step 1. Step 2 then finds its tab on and completes without a press, which takes
    // the index from 0 past 1 to 2.
    button.GetComponent<Button>()->Click();
    game.Step(5);
    // The button is no longer the goal, so its own scale must be back and its effect gone.
    EXPECT_EQ(button.transform.LocalScale().x, 1);
    EXPECT_FALSE(button.Find("Effect")->IsActive());
    EXPECT_EQ(TutorialProgress::TutorialStepIndex(), 2) << "the open tab needs no press";
    // The last step, after which nothing may stay dimmed.
    menu.Find("Tab")->GetComponent<Toggle>()->SetIsOn(true);
    game.Step(5);
    EXPECT_TRUE(TutorialProgress::TutorialCompleted.Get());
    // The alpha comes back, but the red that was set meanwhile stays.
    EXPECT_EQ(picture, glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(text.a, 1);
}

}  // namespace
}  // namespace vorlan
