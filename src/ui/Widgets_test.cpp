#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"
#include "ui/ChildSizeFitter.h"
#include "ui/DropdownButton.h"
#include "ui/FadeTo.h"
#include "ui/ScrollRectExtended.h"
#include "ui/SmallWidgets.h"
#include "ui/TrailTweenToTarget.h"
#include "ui/VorlanSlider.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

using testing::ElementsAre;

class UiWidgetsTest : public testing::Test {
protected:
    // What the test names lies on a canvas.
    SceneObject& Show(const std::string& children) {
        engine.ReplaceScene(ReadObjectTree(ParseJson("test",
            R"({"children": [{"name": "Canvas", "components": [{"type": "Rectangle"}, {"type": "Canvas"}], "children": [)" +
                children + "]}]}")));
        return engine.ActiveScene().Child(0);
    }
    void Wait(int frames, float seconds = 1.0f / 60) {
        for (int i = 0; i < frames; ++i) engine.Step(seconds);
    }

    Engine engine;
};

TEST_F(UiWidgetsTest, SliderShowsItsValueAndWhenThereIsAWholeOne) {
    SceneObject& canvas =
        Show(R"({"name": "Bar", "components": [{"type": "Rectangle"}, {"type": "Slider", "maxValue": 10},
        {"type": "Image"}, {"type": "Label"}, {"type": "VorlanSlider", "valueText": "Bar", "showMaxInValueText": true,
            "filledImage": "Bar"}]})");
    SceneObject& bar = *canvas.Find("Bar");
    auto& shown = *bar.GetComponent<VorlanSlider>();
    Sprite& normal = engine.assets.Add("normal", std::make_unique<Sprite>());
    Sprite& full = engine.assets.Add("full", std::make_unique<Sprite>());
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
    Subscription listening = button.onClick.Add([&] { chosen.push_back(button.CurrentValue().text); });
    for (int i = 0; i < 3; ++i) button.OnButtonClicked();
    button.SetValue(3);
    button.SetValue(-1);
    button.ShowValue(1);  // that is no choice
    EXPECT_EQ(button.CurrentValue().text, "two");
    EXPECT_THAT(chosen, ElementsAre("two", "three", "one"));
}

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
    canvas.Find("List/Content")->GetRectangle()->sizeDelta.y = 50;
    EXPECT_EQ(hints(0), std::pair(false, false));
}

TEST_F(UiWidgetsTest, SizesFollowTheirContent) {
    SceneObject& canvas =
        Show(R"({"name": "Box", "components": [{"type": "Rectangle"}, {"type": "ChildSizeFitter"}], "children": [
            {"name": "In", "components": [{"type": "Rectangle", "anchoredPosition": [50, 0, 0], "sizeDelta": [200, 80]}]}]},
        {"name": "A", "components": [{"type": "Rectangle", "sizeDelta": [80, 1]}, {"type": "LayoutElement"}]},
        {"name": "B", "scale": [2, 1, 1], "components": [{"type": "Rectangle", "sizeDelta": [100, 1]}, {"type": "LayoutElement"}]},
        {"name": "Same", "components": [{"type": "ElementSizeSyncer", "syncWidth": true, "elements": ["A", "B"]}]})");
    Wait(1);
    const Rectangle& box = *canvas.Find("Box")->GetRectangle();
    EXPECT_EQ(box.sizeDelta, glm::vec2(200, 80));
    canvas.Find("Box/In")->GetRectangle()->sizeDelta = {10, 100};
    canvas.Find("Box")->GetComponent<ChildSizeFitter>()->CheckForChanges();
    EXPECT_EQ(box.sizeDelta, glm::vec2(200, 100)) << "it never shrinks";
    for (const char* name : {"A", "B"}) EXPECT_EQ(canvas.Find(name)->GetComponent<LayoutElement>()->minWidth, 50);
}

TEST_F(UiWidgetsTest, DotsComeAndGoBehindAText) {
    SceneObject& canvas =
        Show(R"({"name": "Text", "components": [{"type": "Rectangle"}, {"type": "Label", "text": "Wait"},
        {"type": "TextLoaderIndicator"}]})");
    std::vector<std::string> seen;
    for (int i = 0; i < 4; ++i) {
        Wait(1, 1.01f);
        seen.push_back(canvas.Find("Text")->GetComponent<Label>()->text);
    }
    EXPECT_THAT(seen, ElementsAre("Wait.", "Wait..", "Wait...", "Wait."));
}

TEST_F(UiWidgetsTest, FadeWaitsAndEndsAtItsGoal) {
    SceneObject& canvas =
        Show(R"({"name": "Veil", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "FadeTo",
        "Delay": 0.5, "From": [0, 0, 0, 0], "To": [1, 1, 1, 1], "Curve": {"keys": [
            {"time": 0, "value": 0, "outTangent": 1}, {"time": 1, "value": 1, "inTangent": 1}]}}]})");
    const glm::vec4& colour = canvas.Find("Veil")->GetComponent<Image>()->colour;
    Wait(4, 0.1f);
    EXPECT_EQ(colour, glm::vec4(0));
    Wait(6, 0.1f);
    EXPECT_NEAR(colour.a, 0.5f, 0.15f);
    Wait(8, 0.1f);
    EXPECT_EQ(colour, glm::vec4(1));
    EXPECT_FALSE(canvas.Find("Veil")->GetComponent<FadeTo>()->IsEnabled());
}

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
    fly(0);
    EXPECT_EQ(done, 1) << "there is nothing to wait for";
    fly(30);
    Wait(10);
    EXPECT_EQ(trail.ChildCount(), 30);
    fly(120);  // in place of the others
    Wait(180);
    EXPECT_EQ(hits, 50);
    EXPECT_EQ(counted, 1100) << "50 coins of 2 each";
    EXPECT_EQ(done, 2);
    EXPECT_EQ(trail.ChildCount(), 0);
}

}  // namespace
}  // namespace vorlan
