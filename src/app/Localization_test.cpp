/*
 * Runs LocalizationManager and LocalizedText against small text files held in memory. The fixture
 * registers languages and assets but loads none, so each test decides when the first language
 * arrives. Covered are lookup and tags, texts that embed themselves, failed language changes and
 * labels that refill.
 */
#include "app/LocalizationManager.h"
#include "app/LocalizedText.h"
#include "engine/objects/TextAsset.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

class LocalizationTest : public testing::Test {
protected:
    Engine engine;
    LocalizationManager& texts = NewObject("Texts").AddComponent<LocalizationManager>();

    LocalizationTest() {
        // Klingon is switched off and has no texts, for the fallback to the default language.
        texts.languages = {{"English", {"English", true, "en"}}, {"German", {"Deutsch", true, "de"}},
            {"Klingon", {"tlhIngan", false, "tlh"}}};
        // Each entry stands for one case: a nested tag, a function, a missing key, a text within
        // itself, a pair in a circle, an unknown function and a value that isn't a string.
        AddText("texts/a.english", R"json({
            "general": {"world": "world", "hello": "Hello {general.world}", "loud": "Hello UPPER(({general.world})!",
                "gone": "Hello {general.nobody}", "self": "I am {general.self}", "ping": "{general.pong}",
                "pong": "{general.ping}", "odd": "smile({general.world})", "list": [1]}})json");
        // Shares the section "general" with the first file, so its keys are found only if sections
        // are merged rather than replaced.
        AddText("texts/b.english", R"({"general": {"more": "More", "deep": {"er": "Deeper"}}})");
        AddText("texts/a.german", R"({"general": {"world": "Welt"}})");
    }

    void AddText(const std::string& name, std::string text) {
        auto asset = std::make_unique<TextAsset>();
        asset->text = std::move(text);
        engine.assets.Add(name, std::move(asset));
    }
    static std::string Get(std::string_view key, std::string_view otherwise = {}) {
        return LocalizationManager::GetLocalizedValue(key, otherwise);
    }
};

TEST_F(LocalizationTest, FindsTextsAndExpandsTags) {
    EXPECT_EQ(Get("general.world"), "general.world") << "before there is a language a key stands for itself";
    texts.LoadLocalizedText("English", false);
    EXPECT_EQ(Get(" General.World "), "world");
    EXPECT_EQ(Get("general.hello"), "Hello world");
    // The text opens two parentheses and closes one; the tag takes in both.
    EXPECT_EQ(Get("general.loud"), "Hello WORLD!");
    EXPECT_EQ(Get("general.gone"), "Hello ");
    EXPECT_EQ(Get("general.more") + Get("general.deep.er"), "MoreDeeper") << "all files of a language are joined";
    // A list is no string, so the other text is used, and its tags are expanded too.
    EXPECT_EQ(Get("general.list", "otherwise {general.world}"), "otherwise world");
    EXPECT_EQ(Get("general.nothing"), "");
    // Captures from here on, so the log holds just what the next two lookups write.
    LogCapture log;
    EXPECT_EQ(Get("general.odd"), "world");
    EXPECT_EQ(Get("nowhere.at.all", "x"), "x");
    EXPECT_EQ(log.text,
        "Function smile is not supported as TextFunction! Using text: world\n"
        "Key: nowhere.at.all not found for language: English\n");
}

TEST_F(LocalizationTest, EndsWithTextsThatNameThemselves) {
    texts.LoadLocalizedText("English", false);
    EXPECT_EQ(Get("general.self"), "I am {general.self}");
    // ping leads to pong, whose tag names ping again and is left as written.
    EXPECT_EQ(Get("general.ping"), "{general.ping}");
    std::string many;
    // Each tag has 15 characters and expands to the 11 of "Hello world". After 1490 of them the
    // result has 16390, more than 16384, and the remaining tags are copied as they are.
    for (int i = 0; i < 100000; ++i) many += "{general.hello}";
    EXPECT_LE(LocalizationManager::ReplaceTags(many).size(), many.size() + 16 * 1024);
}

TEST_F(LocalizationTest, KeepsTheLanguageWhenAnotherCannotBeRead) {
    texts.LoadLocalizedText("English", false);
    AddText("texts/broken.french", R"({"general": )");
    texts.languages["French"] = {"Français", true, "fr"};
    LogCapture log;
    texts.LoadLocalizedText("French", true);
    EXPECT_EQ(Get("general.world"), "world");
    // Being disabled, it leads to English, which is loaded already, so the call returns without
    // reading.
    texts.LoadLocalizedText("Klingon", true);
    EXPECT_EQ(Get("general.world"), "world");
}

TEST_F(LocalizationTest, LabelsFollowTheLanguage) {
    SceneObject& object = NewObject("Label");
    Label& label = object.AddComponent<Label>();
    // Must be set before LocalizedText is added, whose OnCreate keeps it as the text for missing
    // keys.
    label.text = "authored";
    auto& filled = object.AddComponent<LocalizedText>();
    filled.key = "general.more";
    filled.prefix = "<";
    filled.suffix = ">";
    filled.uppercase = true;
    // The manager's own OnStart loads the first language during these steps; the test doesn't ask
    // for it.
    engine.Step();
    engine.Step();
    EXPECT_EQ(label.text, "<MORE>") << "as soon as the first language is there";
    texts.LoadLocalizedText("German", true);
    // The authored text passes through the same prefix, suffix and capitals as a found one.
    EXPECT_EQ(label.text, "<AUTHORED>") << "German lacks it";
    texts.LoadLocalizedText("English", true);
    EXPECT_EQ(label.text, "<MORE>");
}

}  // namespace
}  // namespace vorlan
