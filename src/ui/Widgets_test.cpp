/*
 * Checks the small widgets of the user interface from the outside. Nearly every test hands Show a
 * piece of scene as JSON, finds its objects by name, acts on them as a player or other code would,
 * and lets frames pass with Wait before it looks at the result. Wait takes a number of frames and,
 * if wanted, the seconds that each lasts. The expected numbers follow from the values in the JSON,
 * so the two must be changed together.
 */
#include "app/VorlanManager.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/Selectable.h"
#include "engine/devices/Devices.h"
#include "ui/DropdownButton.h"
#include "ui/FadeTo.h"
#include "ui/ScrollRectExtended.h"
#include "ui/ToastWrapper.h"
#include "ui/TrailTweenToTarget.h"
#include "ui/UiWidgetsTest.h"
#include "ui/VorlanSlider.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

using testing::ElementsAre;

// The value goes from 3 down to 0.5, so the test also sees the full image give way to the normal
// one. The text carries the maximum because showMaxInValueText is set, and the fill is the value's
// part of 10: 0.3, then 0.05.
TEST_F(UiWidgetsTest, SliderShowsItsValueAndWhenThereIsAWholeOne) {
    SceneObject& canvas =
        Show(R"({"name": "Bar", "components": [{"type": "Rectangle"}, {"type": "Slider", "maxValue": 10},
        {"type": "Image"}, {"type": "Label"}, {"type": "VorlanSlider", "valueText": "Bar", "showMaxInValueText": true,
            "filledImage": "Bar"}]})");
    SceneObject& bar = *canvas.Find("Bar");
    auto& shown = *bar.GetComponent<VorlanSlider>();
    Sprite& normal = engine.assets.Add("normal", std::make_unique<Sprite>());
    Sprite& full = engine.assets.Add("full", std::make_unique<Sprite>());
    // The sprites are made in code and not named in the JSON, so they are handed over before the
    // first frame runs.
    shown.normalImage = normal;
    shown.imageWhenFull = full;
    Wait(1);
    for (auto [value, text, sprite] : {std::tuple(3.0f, "3/10", &full), {0.5f, "0.5/10", &normal}}) {
        bar.GetComponent<Slider>()->SetValue(value);
        EXPECT_EQ(bar.GetComponent<Label>()->text, text);
        EXPECT_FLOAT_EQ(shown.filledImage->fillAmount, value / 10);
        EXPECT_EQ(shown.filledImage->sprite, sprite);
    }
}

TEST_F(UiWidgetsTest, ButtonGoesThroughItsOptionsInACircle) {
    auto& button = Show("").AddComponent<DropdownButton>();
    button.SetOptions({"one", "two", "three"});
    std::vector<std::string> chosen;
    // The subscription has to be kept in a variable for as long as the clicks are to be heard.
    Subscription listening = button.onClick.Add([&] { chosen.push_back(button.CurrentValue().text); });
    // It starts at "one", so three clicks choose "two" and "three" and come round to "one" again.
    for (int i = 0; i < 3; ++i) button.OnButtonClicked();
    // Three options have the indices 0 to 2. Both 3 and -1 lie outside, and neither may change the
    // value or call onClick.
    button.SetValue(3);
    button.SetValue(-1);
    button.ShowValue(1);  // that is no choice
    EXPECT_EQ(button.CurrentValue().text, "two");
    EXPECT_THAT(chosen, ElementsAre("two", "three", "one"));
}

// The coins are put below Trail, which is its own container, so its children are the coins still
// in flight.
TEST_F(UiWidgetsTest, WhatIsWonFliesToWhereItIsCounted) {
    SceneObject& canvas = Show(R"({"name": "From", "components": [{"type": "Rectangle"}]},
        {"name": "To", "components": [{"type": "Rectangle", "anchoredPosition": [300, 0, 0]}]},
        {"name": "Trail", "components": [{"type": "Rectangle"}, {"type": "TrailTweenToTarget", "trailContainer": "Trail",
            "origin": "From", "target": "To", "templateIcon": "Coin"}]},
        {"name": "Coin", "active": false, "components": [{"type": "Rectangle"}, {"type": "Image"}]})");
    SceneObject& trail = *canvas.Find("Trail");
    int hits = 0, done = 0;
    int64_t counted = 0;
    auto fly = [&](int amount) {
        trail.GetComponent<TrailTweenToTarget>()->SetupTween({.currentAmount = 1000,
            .change = amount,
            .onHit =
                [&](int64_t soFar) {
                    ++hits;
                    counted = soFar;
                },
            .onComplete = [&] { ++done; }});
    };
    // A change of 0 sends no coins, yet onComplete must come before SetupTween returns, as no
    // frame passes before the check.
    fly(0);
    EXPECT_EQ(done, 1) << "there is nothing to wait for";
    fly(30);
    Wait(10);
    EXPECT_EQ(trail.ChildCount(), 30);
    // The second flight starts while all 30 coins of the first are in the air. Those must vanish
    // without a hit or an onComplete.
    fly(120);  // in place of the others
    Wait(180);
    // The hits are those of the second flight alone, whose 120 is carried by 50 coins.
    EXPECT_EQ(hits, 50);
    EXPECT_EQ(counted, 1100) << "50 coins of 2 each";
    // One for the change of 0 and one for the second flight; the one cut short doesn't count.
    EXPECT_EQ(done, 2);
    EXPECT_EQ(trail.ChildCount(), 0);
}

// There is room for two messages, so the third pushes out "Copied", the oldest. After that one
// goes because its condition fails and one because it is pressed.
TEST_F(UiWidgetsTest, MessagesGoWhenTheyNoLongerHoldAndTheOldestMakesRoom) {
    SceneObject& canvas = Show(R"({"name": "Toasts", "components": [{"type": "Rectangle"},
        {"type": "ToastWrapper", "totalAmountOfToastPossible": 2, "toastMessage": "Toast"}]},
        {"name": "Toast", "active": false, "components": [{"type": "Rectangle"}, {"type": "VorlanButton"},
            {"type": "ToastController", "header": "Toast/Header", "message": "Toast/Text", "button": "Toast", "texts": "Toast/Text"}],
            "children": [{"name": "Header", "components": [{"type": "Rectangle"}, {"type": "Label"}]},
                {"name": "Text", "components": [{"type": "Rectangle"}, {"type": "Label"}]}]})");
    SceneObject& list = *canvas.Find("Toasts");
    auto& toasts = *list.GetComponent<ToastWrapper>();
    // Gives the toasts three frames to come or go, then reads their texts in the order of the
    // children.
    const auto shown = [&] {
        Wait(3);
        std::vector<std::string> texts;
        for (auto* toast : list.GetComponentsInChildren<ToastController>()) texts.push_back(toast->message->text);
        return texts;
    };
    bool isHere = true;
    int pressed = 0;
    toasts.ShowMessage({.text = "Copied"});
    toasts.ShowMessage({.text = "Ada is here", .isTrue = [&] { return isHere; }});
    toasts.ShowMessage({.text = "Ben asks", .onClick = [&] { ++pressed; }});
    EXPECT_THAT(shown(), ElementsAre("Ada is here", "Ben asks"));
    // The toast asks isTrue again while it is shown, so changing the captured variable is enough
    // to remove it.
    isHere = false;
    EXPECT_THAT(shown(), ElementsAre("Ben asks"));
    list.GetComponentInChildren<ToastController>()->button->Click();
    EXPECT_THAT(shown(), ElementsAre());
    EXPECT_EQ(pressed, 1);
}

// Four messages meet room for three, so "One" has to go and the others keep their order.
TEST_F(UiWidgetsTest, MessagesInMenusStandBelowEachOther) {
    SceneObject& canvas = Show(R"({"name": "Toasts", "components": [{"type": "Rectangle"}, {"type": "ToastWrapper",
            "totalAmountOfToastPossible": 3, "toastMessage": "Toast", "isPile": true, "belowHeader": 60}]},
        {"name": "Toast", "active": false, "components": [{"type": "Rectangle", "sizeDelta": [400, 32]}, {"type": "VorlanButton"},
            {"type": "ToastController", "header": "Toast/Header", "message": "Toast/Text", "button": "Toast", "texts": "Toast/Text"}],
            "children": [{"name": "Header", "components": [{"type": "Rectangle"}, {"type": "Label"}]},
                {"name": "Text", "components": [{"type": "Rectangle"}, {"type": "Label"}]}]})");
    // Names the running scene as the menu's, since the pile is meant for menus.
    NewObject("Vorlan").AddComponent<VorlanManager>().MenuConfig.menuScene = engine.ActiveScene().name;
    SceneObject& list = *canvas.Find("Toasts");
    for (const char* text : {"One", "Two", "Three", "Four"})
        list.GetComponent<ToastWrapper>()->ShowMessage({.text = text});
    Wait(3);
    std::vector<std::string> texts;
    // The first card may begin no higher than belowHeader, and y grows upwards, hence the minus.
    float lowest = -60;
    for (auto* toast : list.GetComponentsInChildren<ToastController>()) {
        texts.push_back(toast->message->text);
        const Rectangle& card = *toast->Object().GetRectangle();
        EXPECT_LE(card.anchoredPosition.y, lowest) << toast->message->text;
        // The lower edge of this card is the limit for the next. With cards of 32 and the first at
        // -60, the second may begin at -92 at the highest and the third at -124.
        lowest = card.anchoredPosition.y - card.sizeDelta.y;
    }
    EXPECT_THAT(texts, ElementsAre("Two", "Three", "Four"));
}

// Taps go on at a steady pace while the button appears in the middle of them. None may press it
// until the fingers have rested for a while.
TEST_F(UiWidgetsTest, ThumbsThatStillFightPressNothingThatComesUpUnderThem) {
    SceneObject& canvas = Show(R"({"name": "Continue", "active": false, "components": [
        {"type": "Rectangle", "sizeDelta": [200, 200]}, {"type": "Image"}, {"type": "VorlanButton"}, {"type": "CanvasGroup"},
        {"type": "RestingHands", "group": "Continue"}]})");
    SceneObject& object = *canvas.Find("Continue");
    int presses = 0;
    Subscription pressed = object.GetComponent<VorlanButton>()->onClick.Add([&] { ++presses; });
    auto tap = [&] {
        for (uint32_t type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
            SDL_Event event{.type = type};
            // SDL gives finger positions as parts of the window from 0 to 1, so this is its
            // middle.
            event.tfinger.x = event.tfinger.y = 0.5f;
            Devices::Current().Handle(event);
            Wait(1);
        }
    };
    for (int i = 0; i < 12; ++i) {
        // Four taps come before the button is there and eight after, about 25 frames of rest
        // between them, which is too little.
        if (i == 4) object.SetActive(true);
        tap();
        Wait(24);
    }
    EXPECT_EQ(presses, 0);
    // Together with the wait at the end of the loop this makes about 49 frames of rest, which is
    // enough.
    Wait(24);
    tap();
    EXPECT_EQ(presses, 1);

    object.SetActive(false);
    Wait(60);
    object.SetActive(true);
    // These 20 frames alone would be too few; the 60 before the button came up count as well.
    Wait(20);  // whoever has waited for it needn't wait on
    tap();
    EXPECT_EQ(presses, 2);
}

// Position 1 is the top of the list and 0 its bottom, so each end hides the hint that points
// beyond it, and the middle shows both.
TEST_F(UiWidgetsTest, ListHintsThatThereIsMore) {
    SceneObject& canvas = Show(R"({"name": "List", "components": [{"type": "Rectangle"},
            {"type": "ScrollView", "content": "Content"}, {"type": "ScrollRectExtended", "topOverlay": "Up", "bottomOverlay": "Down"}],
        "children": [{"name": "Content", "components": [{"type": "Rectangle", "anchorMin": [0.5, 1], "anchorMax": [0.5, 1],
            "pivot": [0.5, 1], "sizeDelta": [100, 300]}]}, {"name": "Up"}, {"name": "Down"}]})");
    auto& list = *canvas.Find("List")->GetComponent<ScrollRectExtended>();
    auto hints = [&](float position) {
        list.ScrollToY(position);
        Wait(7);
        return std::pair(canvas.Find("List/Up")->IsActive(), canvas.Find("List/Down")->IsActive());
    };
    EXPECT_EQ(hints(1), std::pair(false, true));
    EXPECT_EQ(hints(0.5f), std::pair(true, true));
    EXPECT_EQ(hints(0), std::pair(true, false));
    // Content this short fits into the list, and there is nothing more to hint at in either
    // direction.
    canvas.Find("List/Content")->GetRectangle()->sizeDelta.y = 50;
    EXPECT_EQ(hints(0), std::pair(false, false));
}

TEST_F(UiWidgetsTest, AListFollowsWhoeverMovesThroughItAsFarAndFastAsItsAuthorWants) {
    SDL_Event arrow{.type = SDL_KEYDOWN};
    arrow.key.keysym.scancode = SDL_SCANCODE_DOWN;
    Devices::Current().Handle(arrow);
    std::vector<std::pair<float, float>> offsets;  // after a tenth of a second, and in the end
    // The same list three times: as it is by default, with a larger offset and with a lower speed.
    // Each text is put into the JSON of AutoScrollRect, so it begins with a comma.
    for (const char* wishes : {"", R"(, "offset": 60)", R"(, "scrollSpeed": 3)"}) {
        SceneObject& canvas = Show(std::string(R"({"name": "List", "components": [{"type": "Rectangle"},
                {"type": "ScrollView", "content": "Content"}, {"type": "AutoScrollRect")") +
                                   wishes + R"(}],
            "children": [{"name": "Content", "components": [{"type": "Rectangle", "anchorMin": [0.5, 1], "anchorMax": [0.5, 1],
                "pivot": [0.5, 1], "sizeDelta": [100, 900]}], "children": [{"name": "Button", "components": [
                {"type": "Rectangle", "sizeDelta": [50, 50]}, {"type": "Selectable"}]}]}]})");
        // Selecting the button is what the list follows; nothing here scrolls it directly.
        canvas.Find("List/Content/Button")->GetComponent<Selectable>()->Select();
        const auto& view = *canvas.Find("List")->GetComponent<ScrollView>();
        Wait(6);
        const float soon = view.Offset().y;
        Wait(300);
        offsets.emplace_back(soon, view.Offset().y);
    }
    const auto [usual, farther, slower] = std::tuple(offsets.at(0), offsets.at(1), offsets.at(2));
    // The default offset is 24, so an offset of 60 takes the list 36 farther.
    EXPECT_EQ(farther.second - usual.second, 60 - 24);
    // The speed changes only how long it takes: after six frames the slow list is less than half
    // as far, but it ends at the same place.
    EXPECT_EQ(slower.second, usual.second);
    EXPECT_LT(slower.first, usual.first / 2);
}

// A centred text moves left by half the width of whatever is added to it. The indicator has to
// make up for that, or the word would jitter with each dot.
TEST_F(UiWidgetsTest, DotsComeAndGoBehindAText) {
    SceneObject& canvas = Show(R"({"name": "Text", "components": [{"type": "Rectangle"},
        {"type": "Label", "text": "Wait", "alignment": "Center"}, {"type": "TextLoaderIndicator"}]})");
    const auto& label = *canvas.Find("Text")->GetComponent<Label>();
    // The left edge of the first letter, measured with the rectangle's own shift, since either of
    // the two may move.
    const auto start = [&] {
        return label.Object().GetRectangle()->anchoredPosition.x + label.Carets().front().place.x;
    };
    const float firstStart = start();
    std::vector<std::string> seen;
    for (int i = 0; i < 4; ++i) {
        seen.push_back(label.text);
        EXPECT_NEAR(start(), firstStart, 0.6f) << "the text moves with its dots";
        // One frame of slightly more than a second, enough for the next dot; after three dots it
        // begins again with one.
        Wait(1, 1.01f);
    }
    EXPECT_THAT(seen, ElementsAre("Wait.", "Wait..", "Wait...", "Wait."));
}

// The tile has 0.2 of the extra width: 1480 is 200 more than 1280, which makes 130 + 40 = 170.
// Going back to 1280 shows that the 40 are taken off and don't pile up.
TEST_F(UiWidgetsTest, WideScreensAreSharedAsLongAsTheyAreWide) {
    Show(R"({"name": "Screen", "components": [
        {"type": "Rectangle", "anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]}, {"type": "MenuScreen"}],
        "children": [{"name": "Tile", "components": [
            {"type": "Rectangle", "sizeDelta": [130, 154]}, {"type": "WideShare", "share": 0.2}]}]})");
    const Rectangle& tile = *engine.ActiveScene().Find("Canvas/Screen/Tile")->GetRectangle();
    const auto widthOn = [&](int width) {
        engine.screen = {width, 720};
        Wait(2);
        return tile.Size().x;
    };
    EXPECT_FLOAT_EQ(widthOn(1280), 130);
    EXPECT_FLOAT_EQ(widthOn(1480), 170);
    EXPECT_FLOAT_EQ(widthOn(1280), 130);
}

// The curve is a straight line from 0 to 1 within one second, after a delay of half a second.
TEST_F(UiWidgetsTest, FadeWaitsAndEndsAtItsGoal) {
    SceneObject& canvas =
        Show(R"({"name": "Veil", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "FadeTo",
        "Delay": 0.5, "From": [0, 0, 0, 0], "To": [1, 1, 1, 1], "Curve": {"keys": [
            {"time": 0, "value": 0, "outTangent": 1}, {"time": 1, "value": 1, "inTangent": 1}]}}]})");
    const glm::vec4& colour = canvas.Find("Veil")->GetComponent<Image>()->colour;
    // 0.4 seconds have passed, so the delay still holds and the colour is that of From.
    Wait(4, 0.1f);
    EXPECT_EQ(colour, glm::vec4(0));
    // Now it is one second, half of it spent fading, so alpha is near 0.5. The tolerance leaves
    // room for about one frame more or less.
    Wait(6, 0.1f);
    EXPECT_NEAR(colour.a, 0.5f, 0.15f);
    // At 1.8 seconds the fade, due to end at 1.5, must have reached To exactly and switched itself
    // off.
    Wait(8, 0.1f);
    EXPECT_EQ(colour, glm::vec4(1));
    EXPECT_FALSE(canvas.Find("Veil")->GetComponent<FadeTo>()->IsEnabled());
}

}  // namespace
}  // namespace vorlan
