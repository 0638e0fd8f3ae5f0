/*
 * Tests layout, painting, text and developer windows, mostly on a running engine. A test sets the
 * size of the screen if it matters, then Load builds a scene with one canvas from the JSON of its
 * children and runs a frame, so that everything is laid out when it returns. After changing a
 * component a test runs engine.Step again, or RebuildLayout for one object. Tests that look at
 * triangles call pictures.Paint first and read the vertices of the screen's picture. Those of line
 * breaks and fonts call BreakText or Font::Shape directly and need no scene.
 */
#include "base/Log.h"
#include "engine/canvas/DeveloperGui.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Utf8.h"
#include "engine/devices/Devices.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"

#include <gmock/gmock.h>

#include <map>

namespace vorlan {
namespace {

using testing::ElementsAre;

class CanvasTest : public testing::Test {
protected:
    // Takes one or more JSON objects with commas between them, without the brackets around them.
    // It replaces the scene, so a test may call it repeatedly; `engine.screen` must be set before,
    // as the frame at the end lays out for it.
    void Load(std::string children) {
        std::string scene =
            R"({"children": [{"name": "Canvas", "components": [{"type": "Rectangle"}, {"type": "Canvas"}],
            "children": [)" +
            children + "]}]}";
        engine.ReplaceScene(ReadObjectTree(ParseJson("test", scene)));
        engine.Step();
    }
    // The path begins below the canvas. The object must exist and have a Rectangle, as nothing
    // here checks for null.
    Rectangle& Find(const char* path) {
        return *engine.ActiveScene().Find("Canvas/" + std::string(path))->GetRectangle();
    }
    glm::vec2 SizeOf(const char* path) { return Find(path).Size(); }

    Engine engine;
    CanvasPictures pictures;
};

TEST_F(CanvasTest, GrowsWithTheScreenAndRectanglesFollowTheirAnchors) {
    engine.screen = {2560, 1440};
    Load(R"({"name": "Bar", "components": [
        {"type": "Rectangle", "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "sizeDelta": [-20, 50]}]})");
    // The screen is twice the reference size, so a unit is 2 pixels. The bar spans the canvas less
    // 20 units, 1280 - 20 = 1260, which leaves 10 units or 20 pixels on each side. It hangs from
    // the top: 50 units are 100 pixels, from 1440 down to 1340.
    EXPECT_EQ(SizeOf("Bar"), glm::vec2(1260, 50));
    auto corners = Find("Bar").WorldCorners();
    EXPECT_EQ(glm::vec2(corners[0]), glm::vec2(20, 1340));
    EXPECT_EQ(glm::vec2(corners[2]), glm::vec2(2540, 1440));
    EXPECT_TRUE(Find("Bar").Contains({30, 1345}));
    EXPECT_FALSE(Find("Bar").Contains({10, 1345}));
}

TEST_F(CanvasTest, RowSharesItsSpaceAndColumnFitsItsText) {
    Load(R"({"name": "Row", "components": [{"type": "Rectangle", "sizeDelta": [400, 100]},
            {"type": "HorizontalLayoutGroup", "padding": [10, 0, 10, 0], "spacing": 20, "expandsHeight": true}],
         "children": [
            {"name": "A", "components": [{"type": "Rectangle"}, {"type": "LayoutElement", "minWidth": 60}]},
            {"name": "B", "components": [{"type": "Rectangle"}, {"type": "LayoutElement", "flexibleWidth": 1}]},
            {"name": "Hidden", "active": false, "components": [{"type": "Rectangle"}]},
            {"name": "C", "components": [{"type": "Rectangle"}, {"type": "LayoutElement", "flexibleWidth": 2}]}]},
        {"name": "Column", "components": [{"type": "Rectangle", "sizeDelta": [120, 0]},
            {"type": "VerticalLayoutGroup", "expandsWidth": true}, {"type": "ContentSizeFitter", "verticalFit": "PreferredSize"}],
         "children": [{"name": "Text", "components": [{"type": "Rectangle"}, {"type": "Label", "text": "one two three four five six"}]}]})");
    // Of 400 units, 20 go to the padding and 40 to the two gaps; the inactive child takes neither
    // space nor a gap. A needs 60 of the other 340, and B and C share 280 as 1 to 2.
    EXPECT_EQ(SizeOf("Row/A"), glm::vec2(60, 100));
    EXPECT_EQ(SizeOf("Row/B"), glm::vec2(280.0f / 3, 100));
    EXPECT_EQ(SizeOf("Row/C"), glm::vec2(560.0f / 3, 100));
    // The row is centred on 640 and reaches 200 to the right, less the padding of 10.
    EXPECT_FLOAT_EQ(Find("Row/C").WorldCorners()[2].x, 640 + 190);

    Label& label = *Find("Column/Text").Object().GetComponent<Label>();
    float tall = SizeOf("Column").y;
    label.text = "one";
    RebuildLayout(Find("Column").Object());
    EXPECT_EQ(SizeOf("Column").x, 120);
    // Six words in 120 units must have wrapped into several lines, so the column shrinks to a
    // third or less with a single word.
    EXPECT_GE(tall, SizeOf("Column").y * 3);
}

TEST_F(CanvasTest, TextFitsOnceMoreWhenTheWindowChanges) {
    // The scale falls from 1.25 to 1 while the text is shown, and a size chosen for the first need
    // not fit at the second. A hundred widths are tried because only some of them may be that
    // tight; the message names the one that fails.
    for (int width = 200; width < 300; ++width) {
        engine.screen = {1600, 900};
        Load(R"({"name": "Text", "components": [{"type": "Rectangle", "sizeDelta": [)" + std::to_string(width) +
             R"(, 40]}, {"type": "Label", "text": "WELCOME TO VORLAN", "size": 34, "minSize": 10, "wraps": false}]})");
        const Label& label = *Find("Text").Object().GetComponent<Label>();
        EXPECT_TRUE(label.Fits());
        engine.screen = {1280, 720};
        engine.Step();
        EXPECT_TRUE(label.Fits()) << width;
    }
}

TEST_F(CanvasTest, TextGivesUpInAWindowThatIsTooSmallForAnything) {
    // The scale is the smaller of 20 / 1280 and 12 / 720, that is 1 / 64, so the rectangle is less
    // than one pixel high. The search for a size must still come to an end, or Load would not
    // return.
    engine.screen = {20, 12};
    Load(R"({"name": "Text", "components": [{"type": "Rectangle", "sizeDelta": [100, 40]},
        {"type": "Label", "text": "WELCOME TO VORLAN", "size": 34, "minSize": 10, "wraps": false}]})");
    EXPECT_FALSE(Find("Text").Object().GetComponent<Label>()->Fits());
}

TEST_F(CanvasTest, NeighboursShrinkTogether) {
    auto text = [](std::string name, std::string text) {
        return R"({"name": ")" + name + R"(", "components": [{"type": "Rectangle", "sizeDelta": [100, 40]},
            {"type": "Label", "text": ")" +
               text + R"(", "size": 30, "minSize": 10, "wraps": false}]})";
    };
    Load(R"({"name": "Row", "components": [{"type": "EqualTexts"}], "children": [)" + text("Long", "Heavy attack") +
         ", " + text("Short", "Jump") + "]}, " + text("Alone", "Jump"));
    auto widthOf = [&](const char* path) {
        const std::vector<Label::Caret> carets = Find(path).Object().GetComponent<Label>()->Carets();
        return carets.back().place.x - carets.front().place.x;
    };
    // "Heavy attack" has to shrink to fit, and "Jump" beside it follows, though it would fit at
    // full size as its twin outside the row does. Once the long text is short too, both twins must
    // be equally wide again.
    EXPECT_LT(widthOf("Row/Short"), widthOf("Alone") * 0.8f);
    Find("Row/Long").Object().GetComponent<Label>()->text = "Grab";
    engine.Step();
    EXPECT_EQ(widthOf("Row/Short"), widthOf("Alone"));
}

TEST_F(CanvasTest, MaskCutsAndGroupFades) {
    Load(R"({"name": "Window", "components": [{"type": "Rectangle", "sizeDelta": [100, 100]}, {"type": "Mask"},
                {"type": "CanvasGroup", "alpha": 0.5}],
             "children": [{"components": [{"type": "Rectangle", "sizeDelta": [300, 20]}, {"type": "Image", "colour": "#FF0000"}]},
                 {"components": [{"type": "Rectangle", "anchoredPosition": [200, 0, 0]}, {"type": "Image"}]}]})");
    pictures.Paint();
    glm::vec2 min(1e9f), max(-1e9f);
    for (const auto& vertex : pictures.screen.vertices) {
        min = glm::min(min, glm::vec2(vertex.position));
        max = glm::max(max, glm::vec2(vertex.position));
        // Red is the lowest byte and opacity the highest: half of 255 rounds to 128, which is
        // 0x80. This also proves that the second image, which is white and stands wholly outside
        // the mask, has left no vertex.
        EXPECT_EQ(vertex.colour, 0x800000ffu);
    }
    // The mask spans 590 to 690 and the image, 300 wide and 20 high around (640, 360), is cut to
    // that. Upright edges have no rim, so the limits are exact. Without any vertices the starting
    // values would fail here.
    EXPECT_EQ(min, glm::vec2(590, 350));
    EXPECT_EQ(max, glm::vec2(690, 370));
    EXPECT_EQ(pictures.screen.batches.size(), 1u);
}

// The card that frames a picture may be dark, and the picture white.
TEST_F(CanvasTest, SlantedMaskFadesWithinAPixel) {
    Load(
        R"({"name": "Window", "components": [{"type": "Rectangle", "sizeDelta": [100, 100]}, {"type": "Mask", "slant": 0.5}],
             "children": [{"components": [{"type": "Rectangle", "sizeDelta": [300, 20]}, {"type": "Image"}]}]})");
    pictures.Paint();
    std::map<uint32_t, std::pair<float, float>> ends;  // of what is solid and of what can't be seen any more
    for (const auto& [position, uv, colour] : pictures.screen.vertices) {
        // Only the lower side of the image is measured, for there the ends of the solid part and
        // of the faded part lie at one height.
        if (position.y != 350) continue;
        auto& [left, right] = ends.try_emplace(colour >> 24, position.x, position.x).first->second;
        left = std::min(left, position.x);
        right = std::max(right, position.x);
    }
    ASSERT_EQ(ends.size(), 2u);
    // The rim is one pixel wide at right angles to the edge. The sides lean by 0.5 for each unit
    // of height, so measured level it is the root of 1 + 0.25, about 1.12.
    EXPECT_NEAR(ends[0].second - ends[255].second, 1.1f, 0.1f);
    EXPECT_NEAR(ends[255].first - ends[0].first, 1.1f, 0.1f);
}

TEST_F(CanvasTest, TextIsShapedBrokenAndColoured) {
    const Font& font = Font::Default();
    auto lineTexts = [&](std::string text, float width) {
        std::vector<size_t> counts;
        for (const auto& line : BreakText(font, text, 20, width).lines) counts.push_back(line.glyphs.size());
        return counts;
    };
    EXPECT_THAT(lineTexts("aaa bbb ccc", 1000), ElementsAre(11));
    // The space at which a line breaks isn't counted in either line, whereas one inside a line is,
    // as in the 5 and 5 below.
    EXPECT_THAT(lineTexts("aaa bbb ccc", 60), ElementsAre(3, 3, 3));
    EXPECT_THAT(lineTexts("aa bb cc dd", 110), ElementsAre(5, 5)) << "a single word ends the text";
    EXPECT_THAT(lineTexts("a\n\nb", 60), ElementsAre(1, 0, 1));
    // A word too long for the line is broken inside, since there is no space to break at.
    EXPECT_THAT(lineTexts("aaaaaaaaaa", 70), ElementsAre(5, 5));
    EXPECT_THAT(lineTexts("a\xcc\x81", 70), ElementsAre(1));  // a letter and its accent become one glyph
    // Broken UTF-8 must still give lines: a byte that never occurs, a sequence cut short by a
    // bracket and one cut short by the end.
    EXPECT_FALSE(lineTexts("\xff\xc3(\xf0\x9f", 70).empty());
    std::string piled = "q";
    for (int i = 0; i < 60; ++i) piled += "\xcc\x81";
    EXPECT_LT(lineTexts(piled, 70)[0], 6u) << "accents climb out of the line";

    MarkedText marked = ReadMarkup("a<color=red>b<color=#00FF00>c</color>d</color>e<i>");
    // Unknown marks such as <i> stay in the text. ColourAt counts in the plain text, so d is at 3,
    // where the end of the inner colour brings back the red around it.
    EXPECT_EQ(marked.plain, "abcde<i>");
    EXPECT_EQ(marked.ColourAt(0), nullptr);
    EXPECT_EQ(marked.ColourAt(1)->colour, glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(marked.ColourAt(2)->colour, glm::vec4(0, 1, 0, 1));
    EXPECT_EQ(marked.ColourAt(3)->colour, glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(marked.ColourAt(4), nullptr);
}

TEST_F(CanvasTest, HebrewAndArabicRunFromRightToLeft) {
    // Glyphs are read in the order they stand in, and each is traced back to its character by its
    // cluster, a place in bytes. Brackets therefore appear as they were written, even where the
    // glyph shown is the mirrored one.
    auto seen = [](std::string text, float width = 1e6f) {  // the characters from left to right, a line each
        std::vector<std::string> lines;
        for (const TextBlock::Line& line : BreakText(Font::Default(), text, 20, width).lines) {
            std::string& characters = lines.emplace_back();
            float right = 0;
            for (const ShapedGlyph& glyph : line.glyphs) {
                size_t end = glyph.cluster;
                NextCharacter(text, end);
                characters += text.substr(glyph.cluster, end - glyph.cluster);
                EXPECT_GE(glyph.x, right - 1) << text;
                right = glyph.x + glyph.advance;
            }
        }
        return lines;
    };
    // The first letter decides the direction of the paragraph, and numbers keep their own order
    // within Hebrew.
    EXPECT_THAT(seen("Thor אבג 42 wins"), ElementsAre("Thor 42 גבא wins"));
    EXPECT_THAT(seen("אבג Thor 42 דה"), ElementsAre("הד Thor 42 גבא"));
    EXPECT_THAT(seen("Thor דה אבגדהאב", 100), ElementsAre("Thor הד", "באהדגבא"));
    EXPECT_THAT(seen("אב (ג) Thor!", 65), ElementsAre(")ג( בא", "!Thor"));  // still a line of that paragraph
    EXPECT_THAT(seen("سلم"), ElementsAre("ملس"));
    const auto joined = BreakText(Font::Default(), "سس", 20, 1e6f).lines[0].glyphs;
    EXPECT_NE(joined[0].glyph, joined[1].glyph);  // a letter looks different at the end of a word
}

TEST_F(CanvasTest, ChineseAndJapaneseBreakAnywhereButBeforeTheirStops) {
    Font font;
    font.files = {"DejaVuSans.ttf", "DroidSansFallbackFull.ttf"};
    const std::string text = "勝者は雷神。準備";
    std::vector<size_t> counts;
    for (const TextBlock::Line& line : BreakText(font, text, 20, 105).lines) {
        counts.push_back(line.glyphs.size());
        for (const ShapedGlyph& glyph : line.glyphs) EXPECT_TRUE(glyph.glyph != 0 && glyph.face == 1);
    }
    // Five characters of 20 fit into 105, but the sixth is a full stop, which must not begin a
    // line. So the fifth goes down with it, and the eight are split evenly.
    EXPECT_THAT(counts, ElementsAre(4, 4));
}

TEST_F(CanvasTest, WhatPlayersWriteShowsNoBoxes) {
    const std::string texts[] = {"Jürgen Łukasz Ωμέγα Жанна", "שלום سلام Գոռ ლევანი", "한글 漢字 かな",
        "ไทย हिन्दी বাংলা தமிழ்", "తెలుగు ગુજરાતી ਪੰਜਾਬੀ ಕನ್ನಡ", "മലയാളം සිංහල ខ្មែរ မြန်မာ አማርኛ",
        "😂🤣👍🙏🎉🔥🤔💪✨👀💯🎮⚔️❤️🥇🤡👻⚽🥰🥳🫡",
        "👍🏽 👩‍🚀 👨‍👩‍👧 🇩🇪 🏴󠁧󠁢󠁳󠁣󠁴󠁿 1️⃣"};
    engine.assets.Open(VORLAN_CONTENT);
    for (const char* name : {"fonts/default", "fonts/plain", "ui/calm"}) {
        const Font& font = *engine.assets.Load<Font>(name);
        // Glyph 0 is the box that a font shows for what it lacks. The texts include emoji joined
        // from several characters, whose parts must be found as well.
        for (const std::string& text : texts)
            for (const ShapedGlyph& glyph : font.Shape(text, 24))
                EXPECT_NE(glyph.glyph, 0u) << name << ": " << text.substr(glyph.cluster);
    }
}

TEST_F(CanvasTest, EverySignOfANameIsSeen) {
    const LogCapture log;
    Font font;
    font.files = {"LeagueSpartan-Black.otf", "Symbola_hint.ttf", "missing.ttf"};
    // A skin tone melts into the emoji before it, but after a letter it stays a glyph of its own,
    // so nobody can hide it in a name.
    EXPECT_EQ(font.Shape("👍🏽", 24).size(), 1u);
    EXPECT_EQ(font.Shape("Ada🏽", 24).size(), 4u);
    EXPECT_EQ(font.Shape("한", 24).at(0).face, 1);  // the other one's box can't be seen
    // A font file that can't be found is reported, while the others go on working.
    EXPECT_THAT(log.errors, testing::HasSubstr("missing.ttf"));
}

class Watch : public Component {
public:
    glm::vec4 area{10, 110, 300, 250};

private:
    void OnGui(DeveloperGui& gui) override {
        // The window writes its new place back into `area` when it is dragged, which is what the
        // test reads.
        gui.Window(area, "Watch");
        gui.Label({10, 20, 280, 200}, "Speed:\t12");
    }
};

TEST_F(CanvasTest, DevelopersDragTheirWindowsByTheTitle) {
    Watch& watch = NewObject("watch").AddComponent<Watch>();
    auto mouse = [&](uint32_t type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        // SDL_Event is a union, so the position must go into the member that belongs to the type.
        // Each event gets its own frame, as the window is drawn and dragged within OnGui.
        if (type == SDL_MOUSEMOTION) event.motion.x = x, event.motion.y = y;
        else event.button.x = x, event.button.y = y;
        Devices::Current().Handle(event);
        engine.Step();
        pictures.Paint();
    };
    mouse(SDL_MOUSEBUTTONDOWN, 50, 200);  // below the title
    mouse(SDL_MOUSEMOTION, 90, 200);
    mouse(SDL_MOUSEBUTTONUP, 90, 200);
    EXPECT_EQ(watch.area, glm::vec4(10, 110, 300, 250));
    // This press is 5 below the upper side of the window and so on its title. Moving by (40, 20)
    // takes the window from (10, 110) to (50, 130), and the motion after the release must not
    // change it.
    mouse(SDL_MOUSEBUTTONDOWN, 50, 115);
    mouse(SDL_MOUSEMOTION, 90, 135);
    mouse(SDL_MOUSEBUTTONUP, 90, 135);
    mouse(SDL_MOUSEMOTION, 200, 300);
    EXPECT_EQ(watch.area, glm::vec4(50, 130, 300, 250));
    EXPECT_GT(pictures.screen.vertices.size(), 50u);
}

TEST_F(CanvasTest, TellsOfChangedTextsOnce) {
    std::vector<std::string> told;
    // Subscribed before the scene is loaded, so that the first text is heard too. The frame in
    // which nothing changes must add no second "A".
    Subscription subscription = Label::TextChanged().Add([&](Label& label) { told.push_back(label.text); });
    Load(R"({"name": "Text", "components": [{"type": "Rectangle"}, {"type": "Label", "text": "A"}]})");
    engine.Step();
    Find("Text").Object().GetComponent<Label>()->text = "B";
    engine.Step();
    EXPECT_THAT(told, ElementsAre("A", "B"));
}

}  // namespace
}  // namespace vorlan
