/*
 * Checks the shipped texts against each other, against the services' catalogue, and against the
 * code, scenes and templates that use them. TextsOf joins a language's files into one object and
 * KeysOf flattens that into dotted keys, which most of the tests compare as sets. The last tests
 * walk through whole folders and count what they checked, so that they can't pass by finding
 * nothing.
 */
#include "app/Text.h"
#include "base/JoinJson.h"
#include "base/Json.h"
#include "engine/objects/ContentSource.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <regex>
#include <set>

// Whether the game speaks each of its languages whole.
namespace vorlan {
namespace {

const std::filesystem::path Content = VORLAN_CONTENT;

// Takes the files whose names end in the language, such as "menu.german.json" for "german", and
// joins them into one object, whichever file a text stands in.
boost::json::object TextsOf(const std::string& language) {
    boost::json::object texts;
    for (const auto& file : std::filesystem::directory_iterator(Content / "texts")) {
        const std::string name = file.path().filename().string();
        if (!name.ends_with("." + language + ".json")) continue;
        const std::unique_ptr<ContentSource> folder = OpenContent(Content / "texts");
        JoinJson(JsonPlace(ParseJson(name, folder->Read(name).value())).Object(), texts);
    }
    // Loops over the keys of an empty language would pass without checking anything, so it is
    // reported here.
    EXPECT_FALSE(texts.empty()) << language;
    return texts;
}

// Enters sections as well as the texts in them: {"general": {"ok": "OK"}} gives "general" and
// "general.ok". The search through code and content relies on this, as it accepts a section's name
// too.
void AddKeys(const boost::json::object& section, const std::string& prefix, std::set<std::string>& keys) {
    for (const auto& [key, value] : section) {
        const std::string name = prefix + std::string(key);
        keys.insert(name);
        if (value.is_object()) AddKeys(value.get_object(), name + ".", keys);
    }
}

std::set<std::string> KeysOf(const std::string& language) {
    std::set<std::string> keys;
    AddKeys(TextsOf(language), "", keys);
    return keys;
}

TEST(ShippedTexts, AreThereInBothLanguages) {
    const std::set<std::string> english = KeysOf("english"), german = KeysOf("german");
    for (const std::string& key : english) {
        EXPECT_TRUE(german.contains(key)) << "German lacks " << key;
        EXPECT_EQ(key, ToLower(key)) << "would never be found";
    }
    for (const std::string& key : german) {
        const bool isSold = key.starts_with("catalogue.");  // the service names what it sells in English itself
        EXPECT_TRUE(isSold || english.contains(key)) << "English lacks " << key;
    }
}

TEST(ShippedTexts, NameInGermanWhatIsSold) {
    const std::set<std::string> german = KeysOf("german");
    const std::string file = "catalogue.service.json";
    const JsonDocument sold = ParseJson(file, OpenContent(Content / "services")->Read(file).value());
    for (const boost::json::value& item : sold.Root.at("Items").as_array()) {
        std::string key = "catalogue." + std::string(item.at("ItemId").as_string());
        // Ten is the length of "catalogue.", whose dot has to stay. Dots in the item's id become
        // underscores, since a dot in a key leads into a section: the id "hat.red" is looked up as
        // "catalogue.hat_red".
        std::replace(key.begin() + 10, key.end(), '.', '_');
        EXPECT_TRUE(german.contains(key)) << "German lacks " << key;
        const bool hasText = item.as_object().contains("Description");
        // Holds both ways: a description needs a German text, and a German text without a
        // description is an error as well.
        EXPECT_EQ(german.contains(key + "_text"), hasText) << key;
    }
}

TEST(ShippedTexts, CallEveryFighterByOneName) {
    const boost::json::object english = TextsOf("english"), german = TextsOf("german");
    // As one string, the whole language can be searched at once, whatever section a name is used
    // in.
    const std::string all = boost::json::serialize(german);
    for (const auto& [fighter, texts] : english.at("characters").as_object()) {
        const auto* name = texts.as_object().if_contains("name");
        // Fighters without a name, or with the same one in both languages, have nothing to mix up.
        // For the others the English name must not turn up anywhere in the German texts.
        if (!name || *name == german.at("characters").at(fighter).at("name")) continue;
        EXPECT_EQ(all.find(std::string(name->as_string())), all.npos) << "German says " << *name;
    }
}

// Whatever begins like a key has to be one, or a section with some.
TEST(ShippedTexts, HaveEveryKeyThatCodeAndContentAskFor) {
    const std::set<std::string> keys = KeysOf("english");
    const std::string stores = OpenContent(Content / "services")->Read("stores.service.json").value();
    int asked = 0;
    // Matches a quoted lower-case word followed by one or more dotted parts, quotes included.
    // "menu.play" is found, while "menu" and "Menu.play" are not. The first group holds the word
    // before the first dot.
    const std::regex quoted(R"re("([a-z]+)(\.[a-z0-9_]+)+")re");
    for (const std::filesystem::path& folder : {Content, Content.parent_path() / "src"}) {
        const std::unique_ptr<ContentSource> files = OpenContent(folder);
        for (const std::string& file : files->Files()) {
            const bool isRead = file.ends_with(".json") || file.ends_with(".cpp") || file.ends_with(".h");
            // The services' files and the programs have quoted names of their own, tests may use
            // invented ones, and the texts themselves would only confirm what they define.
            const bool isOfServices = file.find("services/") != file.npos || file.starts_with("programs/");
            if (!isRead || isOfServices || file.find("_test.") != file.npos || file.starts_with("texts/")) continue;
            const std::string text = files->Read(file).value();
            for (std::sregex_iterator found(text.begin(), text.end(), quoted), end; found != end; ++found) {
                // The match still has its quotes here, so that it has to be a whole string in the
                // stores' file and not just a part of a longer one.
                if (stores.find(found->str()) != stores.npos) continue;  // a store's id looks like a key
                const std::string key = found->str().substr(1, found->str().size() - 2);
                // A first word that is no key itself marks some other dotted string, such as a
                // file's name. Without this check each of those would be reported as a lacking
                // text.
                if (!keys.contains((*found)[1])) continue;
                EXPECT_TRUE(keys.contains(key)) << file << " asks for " << key;
                ++asked;
            }
        }
    }
    // Guards against a wrong folder or a pattern that no longer matches, with which the loops
    // would end without a single failure.
    EXPECT_GT(asked, 100);
}

// Reports labels with words of their own that nothing translates.
void CheckLabels(const boost::json::value& value, const std::string& file) {
    static const std::set<std::string> SameEverywhere{"VORLAN", "VERSUS", "VS", "XP", "ms", "P1", "P2", "P3", "P4"};
    // Goes down through lists and objects to any depth, so that the components of nested objects
    // are checked as well.
    if (const auto* list = value.if_array())
        for (const boost::json::value& each : *list) CheckLabels(each, file);
    const auto* object = value.if_object();
    if (!object) return;
    for (const auto& [key, each] : *object) CheckLabels(each, file);
    const auto* components = object->contains("components") ? object->at("components").if_array() : nullptr;
    if (!components) return;
    // The label and its translation may stand in either order among the components, so both are
    // gathered first and judged after the loop.
    std::string words;
    bool isTranslated = false;
    for (const boost::json::value& component : *components) {
        const std::string_view type = component.at("type").as_string();
        if (type == "LocalizedText") isTranslated = true;
        if (type == "Label" && component.as_object().contains("text")) words = component.at("text").as_string();
    }
    // Only letters with two cases differ here: "Play" becomes "play" and "PLAY", but "12:30" and
    // an empty text stay the same both ways and need no translation.
    const bool hasWords = ToLower(words) != ToUpper(words) && !SameEverywhere.contains(words);
    EXPECT_TRUE(isTranslated || !hasWords) << file << " says \"" << words << "\" in every language";
}

TEST(ShippedTexts, FillEveryLabel) {
    const std::unique_ptr<ContentSource> files = OpenContent(Content);
    int checked = 0;
    for (const std::string& file : files->Files()) {
        if (!file.ends_with(".scene.json") && !file.ends_with(".template.json")) continue;
        CheckLabels(ParseJson(file, files->Read(file).value()).Root, file);
        ++checked;
    }
    EXPECT_GT(checked, 100);
}

}  // namespace
}  // namespace vorlan
