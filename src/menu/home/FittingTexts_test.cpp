/*
 * Measures the texts of the shipped templates in every enabled language and at two screen sizes.
 * For each language Speak collects all texts by key, then Check builds each template on a screen
 * of its own and CheckLabels walks through its objects, hidden ones included. CheckLabel measures
 * a label with the text it has, and then with each text that WrittenTexts says the game may put
 * there. Rows that matched are gathered in a set over the whole run, so that the test can fail for
 * rows that no longer name a real label or key.
 */
#include "app/LocalizationManager.h"
#include "app/LocalizedText.h"
#include "app/Text.h"
#include "base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Label.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"
#include "engine/objects/TextAsset.h"

#include <fnmatch.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace vorlan {
namespace {

// What the game writes into labels by itself.
constexpr const char* Number = "2870";
constexpr bool Loud = true;  // in capitals
// One way in which a label gets its text at run time. The label alone doesn't tell which texts may
// land in it, so each pairing has to be listed for CheckLabel to try it.
struct Written {
    // Compared as a whole and without regard to case, with "Screen/" put before it.
    const char* label;              // its path, after the template's name
    // An extended shell pattern: "@(a|b)" takes one of the two and "!(a)" takes whatever is not a.
    // A "*" runs across dots too, so "match.items.*" also finds keys nested deeper.
    const char* key;                // a "*" stands for any
    // Format gets it three times, so it fills "{1}" and "{2}" as well.
    const char* argument = Number;  // for "{0}" in the text
    // Capitals usually take more room, so a label that shows them has to be measured with them.
    bool isLoud = false;
};
// Several rows may name the same label, and each is tried by itself. The row for
// "hud/Hud/Main/Left" tries the keys match.decided.left and match.decided.all_left, puts "Wukong
// Junior" where the text has "{0}", and measures the result in capitals. A row that finds no label
// or no key in any language fails the test, so renaming either means changing the row too.
constexpr Written WrittenTexts[] = {
    {"hud/End/Content/Results/Heads/DecidedBy", "match.decided.*", "Wukong Junior"},
    {"hud/FighterChoice/Name/Style", "characters.*.style"},
    {"hud/Hud/OutAmongBots/Text", "match.out.@(among_bots|fight_goes_on)"},
    {"hud/Hud/Main/Left", "match.decided.@(left|all_left)", "Wukong Junior", Loud},
    {"hud/Lesson/Before", "match.lessons.*", "", Loud},
    {"hud/Lesson/Before", "tutorial.execute.*", "", Loud},
    {"hud/Lesson/Before", "match.items.*", "", Loud},
    {"hud/Lesson/Before", "match.@(moves|goals).*", "", Loud},
    {"hud/Pause/Panel/Title/Text", "match.pause.@(title|menu)"},
    {"hud/Pause/Question/Panel/Buttons/Leave/Text", "match.@(leave|give_up).answer"},
    {"hud/Pause/Question/Panel/Text", "match.@(leave|give_up).@(duel|among_others|cost)", "ZURÜCK INS MATCH"},
    {"hud/Pause/Question/Panel/Title/Text", "match.@(leave|give_up).title"},
    {"hud/Tutorial/Message/Line/Text", "tutorial.readmessage.!(button_text)"},
    {"hud/Tutorial/Message/Continue/Text", "@(general.continue|tutorial.readmessage.button_text)", "", Loud},
    {"hud/Rewards/Experience/Text", "menu.fighter.next_level"},
    {"hud/Rewards/Header", "menu.end_game.rewards_header", "Wukong Junior", Loud},
    {"hud/Rewards/Won/NoChest/Sign/Name", "store.chests.@(none|full).header"},
    {"hud/Rewards/Won/NoChest/Sign/Next", "store.chests.@(none|full).text"},
    {"hud/Rewards/Won/Enough/Sign/Next", "match.end.enough.!(header)"},
    {"hud/Rewards/Won/Season/Header", "ranking.divisions.*"},
    {"hud/ChestIslet/Sign/Name", "catalogue.chest_@(wood|silver|gold)", Number, Loud},
    {"hud/ChestIslet/Sign/Name", "store.several.*", Number, Loud},
    {"menu/Arenas/Tile/Text", "menu.room.arenas.*", Number, Loud},
    {"menu/Attribute/Name", "menu.attributes.*.*"},
    {"menu/Characters/Ready/Text", "menu.fighters.@(ready|choose)"},
    {"menu/Characters/Plate/Region", "menu.fighter.regions.*"},
    {"menu/ChestInfo/Panel/Sculpture/Rarity", "store.rarities.*"},
    {"menu/ChestInfo/Panel/When", "store.chests.opens_*", "11 Stunden 45 Minuten"},
    {"menu/ChestInfo/Panel/Title/Text", "catalogue.chest_*", Number, Loud},
    {"menu/ChestOpening/Hint", "store.chests.continue"},
    {"menu/ChestOpening/Fighter/Use", "store.about.sculptures.*", "Wukong Junior"},
    {"menu/ChestOpening/Reward/About/Name", "store.sculptures_of", "Wukong Junior"},
    {"menu/ChestOpening/Reward/About/Name", "catalogue.sculpture_*"},
    {"menu/ChestOpening/Reward/About/Name", "store.currencies.*"},
    {"menu/ChestOpening/Reward/About/Rarity", "store.rarities.*"},
    {"menu/ChestOpening/Summary/Star/Text", "store.chests.@(upgrade|unlocked)", "Wukong Junior"},
    {"menu/ChoiceLine/Button/Text", "menu.settings.quality.*"},
    {"menu/ChestInfo/Panel/NothingNew/Text", "store.chests.nothing_new"},
    {"menu/ComesFirst/Text", "menu.tutorial.first.*"},
    {"menu/ControlLine/Button/Text", "menu.controls.waiting.button"},
    {"menu/ControlLine/Key/Text", "match.key_names.*"},
    {"menu/ControlLine/Key/Text", "menu.controls.waiting.key"},
    {"menu/Fighter/Page/Growth/Fight/Text", "menu.fighter.experience", "1900"},
    {"menu/Fighter/Page/Pane/Ready/Text", "menu.fighters.@(ready|choose)"},
    {"menu/Fighter/Page/Region/Text", "menu.fighter.regions.*"},
    {"menu/Fighter/UnansweredPopup/Panel/Text", "menu.fighter.unanswered.!(header)"},
    {"menu/FighterLook/Name", "catalogue.@(palette|skin)_!(*_text)"},
    {"menu/FighterStory/Lore", "characters.*.information"},
    {"menu/FighterStory/Special/About", "characters.*.special_about"},
    {"menu/FighterStory/Special/Name", "characters.*.special_move"},
    {"menu/FighterTalents/Large/Name", "characters.*.empowerments.*.#1.name"},
    {"menu/FighterTalents/Medium/Name", "talents.@(attack|agility|defence).@(fists|boots|sandals)"},
    {"menu/FighterTalents/Small/Name", "talents.@(attack|agility|defence).!(crown|fists|boots|sandals)"},
    {"menu/Funds/Panel/InSilver", "store.purchase.insufficient_funds.popup.in_silver", "12,800"},
    {"menu/Funds/Panel/Text", "store.purchase.insufficient_funds.popup.description"},
    {"menu/Funds/Panel/Text", "store.purchase.insufficient_funds.popup.@(pack_too_dear|later)"},
    {"menu/Funds/Panel/Text", "store.purchase.insufficient_funds.popup.silver"},
    {"menu/Funds/Panel/Text", "store.purchase.insufficient_funds.popup.more_silver"},
    {"menu/FundsConvert/Panel/Text", "store.purchase.insufficient_funds.convert.description"},
    {"menu/FundsConvert/Panel/Title/Text", "store.purchase.insufficient_funds.convert.header", "Vorlan-Münzen"},
    {"menu/GameMode/Region/Text", "menu.region.*"},
    {"menu/Leaderboard/Divisions/Division/From", "menu.leaderboards.top", "100"},
    {"menu/Leaderboard/Season/Text", "menu.leaderboards.rating", "Olympus"},
    {"menu/FirstHourOver/Header", "menu.tutorial.done.@(header|first_win)"},
    {"menu/LevelUp/Header", "menu.upgrade.level.header", "50"},
    {"menu/OfferPart/Name", "catalogue.!(*_text)"},
    {"menu/OfferPart/Name", "store.several.*"},
    {"menu/Profile/Owned/Fighters/Count", "menu.profile.owned", "13"},
    {"menu/Profile/Seasons/Season/Header", "menu.profile.seasons.season"},
    {"menu/Stars/Attributes/Panel/Row/Name", "menu.attributes.*.*"},
    {"menu/Stars/Attributes/Panel/Title/Text", "menu.talents.groups.*"},
    {"menu/Stars/NewStar/New/Lore", "characters.*.information"},
    {"menu/Store/Pages/Chests/Tile/About/Text", "catalogue.chest_*_text"},
    {"menu/Store/Pages/Coins/Tile/About/Text", "catalogue.coins_*_text"},
    {"menu/Store/Pages/Coins/Tile/Sale/Left/Text", "store.sale.left", "10"},
    {"menu/Store/Pages/Offers/Offer/Text", "catalogue.bundle_!(*_text)", Number, Loud},
    {"menu/Store/Pages/Gear/Looked/Plate/About", "catalogue.*_text"},
    {"menu/Store/Pages/Gear/Looked/Plate/About", "store.about.*", "Wukong Junior"},
    {"menu/Store/Pages/Gear/Looked/Plate/Name", "catalogue.!(*_text)", Number, Loud},
    {"menu/Store/Pages/Gear/Looked/Plate/Type", "store.types.*"},
    {"menu/Store/Pages/Gear/Shelves/Wear/Tile/Text", "catalogue.gear_!(*_text)", Number, Loud},
    {"menu/StoreError/Panel/Text", "store.error.*"},
    {"menu/StoreBoughtPopup/Panel/Tile/Name/Text", "catalogue.!(*_text)", Number, Loud},
    {"menu/StoreBoughtPopup/Panel/Steps/Use/Text", "store.purchase.@(equip|choose)"},
    {"menu/StoreItemPart/Name", "catalogue.!(*_text)"},
    {"menu/StoreItemPopup/Panel/Facts/About", "catalogue.*_text"},
    {"menu/StoreItemPopup/Panel/Facts/About", "store.about.*", "Wukong Junior"},
    {"menu/StoreItemPopup/Panel/Facts/Characters", "store.@(fits|not_yours|or_sculptures)", "Wukong Junior"},
    {"menu/StoreItemPopup/Panel/Facts/Special", "characters.*.special_about"},
    {"menu/StoreItemPopup/Panel/Facts/Story", "characters.*.information"},
    {"menu/StoreItemPopup/Panel/Sale/Left/Text", "store.sale.left", "10"},
    {"menu/StoreItemPopup/Panel/Title/Text", "catalogue.!(*_text)", Number, Loud},
    {"menu/StorePack/Sale/Left/Text", "store.sale.left", "10"},
    {"menu/StorePack/Text", "catalogue.bundle_pack_!(*_text)", Number, Loud},
    {"menu/StoreTile/Text", "catalogue.!(*_text)", Number, Loud},
    {"menu/TalentPopup/Panel/Words/Head/Group", "menu.talents.groups.*"},
    {"menu/TalentPopup/Panel/Hint", "menu.talents.hints.*"},
    {"menu/TalentPopup/Panel/Words/Power", "perks.*"},
    {"menu/TalentPopup/Panel/Words/Power", "characters.*.empowerments.*.#1.description"},
    {"menu/TalentPopup/Panel/Title/Text", "talents.@(attack|agility|defence).*", Number, Loud},
    {"menu/TalentPopup/Panel/Words/About", "talents.about.*.*"},
    {"menu/TalentPopup/Panel/Row/Name", "menu.attributes.*.*"},
    {"rooms/BotChoice/Panel/Text", "menu.room.difficulties.*"},
    {"rooms/Friend/Status", "menu.friends.status.*"},
    {"rooms/Friend/Action", "menu.friends.actions.*"},
    {"rooms/Friends/Me/Texts/Id", "menu.friends.my_id", "B4DC AFE5 B4DC AFE5"},
    {"rooms/ModeChoice/Mode/Icon", "menu.room.gamemodes.*.icon", "3"},
    {"rooms/ModeChoice/Mode/Name", "menu.room.gamemodes.*.name"},
    {"rooms/ModeChoice/Mode/Text", "menu.room.gamemodes.*.text"},
    {"rooms/Question/Panel/Text", "menu.room.@(leaving|removal).question", "Alexandria"},
    {"rooms/Question/Panel/Title/Text", "menu.room.@(leaving|removal).title", Number, Loud},
    {"rooms/Question/Panel/Buttons/Yes/Text", "menu.room.@(leaving|removal).confirm", Number, Loud},
    {"rooms/Room/Room/Next", "match.end.waiting", "Wukong Junior"},
    {"rooms/Room/Room/Next", "menu.room.no_opponent"},
    {"rooms/Room/Room/Arena/Text", "menu.room.arenas.*", Number, Loud},
    {"rooms/Room/Room/Rules/Mode/Text", "menu.room.gamemodes.*.icon", "3"},
    {"rooms/Room/Room/Rules/Teams/Text", "menu.room.gametypes.*"},
    {"rooms/Room/Room/Rules/Difficulty/Text", "menu.room.difficulties.*"},
    {"rooms/Room/Room/Rules/FriendlyFire/Text", "menu.room.friendly_fire.*"},
    {"rooms/Room/Room/Rules/Items/Text", "menu.room.items.on"},
    {"rooms/Room/Room/Rules/Levels/Text", "menu.room.levels.*"},
    {"rooms/Room/Room/Beside/Online/Text", "menu.room.online.*"},
    {"rooms/RoomEntry/Rules", "menu.room.gametypes.*"},
    {"rooms/Invited/State", "menu.room.invited.*"},
    {"rooms/Seat/Player/Look", "catalogue.@(palette|skin)_!(*_text)"},
    {"ui/Toast/Card/Texts/Text", "toasts.*.*.text"},
    {"ui/VersusSlot/Card/Fighter", "catalogue.@(palette|skin)_!(*_text)"},
};

// Lays out every screen, popup and sign in each language that ships, and looks for texts that don't fit.
class FittingTexts : public testing::Test {
protected:
    // The list of languages comes from the app's own template, so a language that is added or
    // enabled there is measured without a change here.
    FittingTexts() {
        engine.assets.Open(VORLAN_CONTENT);
        const auto* app = engine.assets.Load<Template>("app/Vorlan");
        languages.languages = app->object->GetComponentInChildren<LocalizationManager>(true)->languages;
    }

    // Makes a language the current one and gathers its texts by key. The manager gives the value
    // of a key that is known, but CheckLabel has to search keys by pattern, and for this it needs
    // the whole map.
    void Speak(const std::string& language) {
        languages.LoadLocalizedText(language, false);
        // Without this the emplace calls below would keep the texts of the language before.
        texts.clear();
        for (const std::string& name : engine.assets.NamesIn("texts"))
            if (name.ends_with("." + ToLower(language)))
                AddTexts(ParseJson(name, engine.assets.Load<TextAsset>(name)->text).Root, "");
        // Goods have a name in the catalogue itself, which is added after the translated texts.
        const std::string sold = engine.assets.Load<TextAsset>("services/catalogue.service")->text;
        const JsonDocument catalogue = ParseJson("catalogue", sold);
        for (const boost::json::value& item : catalogue.Root.at("Items").as_array()) {
            std::string key(item.at("ItemId").as_string());
            // Dots part the levels of a key, so those within an id give way: an item "chest.wood"
            // gets the key "catalogue.chest_wood", which the row for "hud/ChestIslet/Sign/Name"
            // finds.
            std::ranges::replace(key, '.', '_');
            // A key that is there already keeps its text, so a translation goes before the
            // catalogue's DisplayName.
            texts.emplace("catalogue." + key, item.at("DisplayName").as_string());
        }
    }

    // Flattens nested objects into keys joined by dots, calling itself for each part. From
    // {"match": {"pause": {"title": "Pause"}}} comes "match.pause.title" with the text "Pause".
    // The root's key is empty and adds no dot in front. Values that are neither texts nor objects,
    // such as arrays and numbers, are left out.
    void AddTexts(const boost::json::value& value, const std::string& key) {
        if (const auto* text = value.if_string()) texts.emplace(key, *text);
        if (!value.is_object()) return;
        for (const auto& [name, part] : value.get_object())
            AddTexts(part, key + (key.empty() ? "" : ".") + std::string(name));
    }

    // Builds a template on a fresh screen and measures all labels in it. The screen is local, so
    // nothing that is changed on it reaches the next template.
    void Check(const std::string& name) {
        const auto* shipped = engine.assets.Load<Template>(name);
        // Templates without a rectangle have no place in a layout. One that doesn't load is passed
        // over here, and the test's look at the log is what reports it.
        if (!shipped || !shipped->object->GetRectangle()) return;
        SceneObject screen("Screen");
        screen.AddComponent<Rectangle>();
        // The canvas takes its size from the engine's screen, so the test sets width and height
        // before it calls Check.
        screen.AddComponent<Canvas>().FitScreen();
        // A copy, because texts, names and visibility are changed below, while the library's
        // template is used again for the next width and language.
        SceneObject& object = screen.Attach(CopyObjectTree(*shipped->object));
        for (const auto* text : object.GetComponentsInChildren<LocalizedText>(true))
            if (auto* label = text->Object().GetComponent<Label>()) label->text = text->Text(label->text);
        // CheckLabels shows hidden children but not the object it starts from, so a template that
        // ships hidden has to be shown here.
        object.SetActive(true);
        // Makes the paths agree with the table: a label in "menu/Store" is found under
        // "Screen/menu/Store/" and not under the name that the template's root had.
        object.name = name;
        // Labels are measured against the sizes of their rectangles, which have to be worked out
        // with the new texts first.
        RebuildLayout(screen);
        CheckLabels(object, screen);
    }

    // What is hidden at first is shown alone, since it may take the place of what is seen.
    void CheckLabels(SceneObject& object, SceneObject& screen) {
        if (auto* label = object.GetComponent<Label>()) CheckLabel(*label, screen);
        for (SceneObject* child : object.Children()) {
            // Kept from before the change, since it decides below whether the child has to be
            // hidden again.
            const bool isShown = child->IsActive();
            if (!isShown) {
                child->SetActive(true);
                RebuildLayout(screen);
            }
            // Goes down while the child is shown, so that hidden parts within hidden parts get
            // their turn as well.
            CheckLabels(*child, screen);
            // Hidden again before the next sibling is looked at. Of two siblings that ship hidden,
            // the second is thus measured without the first.
            if (!isShown) {
                child->SetActive(false);
                RebuildLayout(screen);
            }
        }
    }

    // Measures the label as it stands and then with each text that a row of the table allows for
    // it. A label that no row names is measured once.
    void CheckLabel(Label& label, SceneObject& screen) {
        const std::string path = label.Object().Path();
        CheckFits(label, path);
        // Put back at the end, so that labels looked at later share their layout with the usual
        // text and not with the last one tried.
        const std::string before = label.text;
        for (const Written& written : WrittenTexts) {
            if (!EqualsIgnoreCase(path, "Screen/" + std::string(written.label))) continue;
            for (const auto& [key, otherwise] : texts) {
                // Zero means a match. "characters.*.style" takes "characters.thor.style" but not
                // "characters.thor.information".
                if (fnmatch(written.key, key.c_str(), FNM_EXTMATCH) != 0) continue;
                // Noted before measuring, so a text that doesn't fit still counts its row as used.
                // The table lives as long as the program, so addresses of its rows can be kept.
                used.insert(&written);
                const std::string text = Format(LocalizationManager::GetLocalizedValue(key, otherwise),
                    {written.argument, written.argument, written.argument});
                // Capitals come after the argument has been put in, so that a name within the text
                // is raised too.
                label.text = written.isLoud ? ToUpper(text) : text;
                // The new text may change the sizes around it, and the label would otherwise be
                // measured in the space of the text before.
                RebuildLayout(screen);
                CheckFits(label, path);
            }
        }
        label.text = before;
    }

    // Fits() alone decides, and the size is only read for the message. An expectation lets the run
    // go on, so one run lists all texts that are too long, each with its path, its space and the
    // width of the screen.
    static void CheckFits(const Label& label, const std::string& path) {
        const glm::vec2 space = label.Object().GetRectangle()->Size();
        EXPECT_TRUE(label.Fits()) << path << " has " << space.x << " x " << space.y << " for \"" << label.text
                                  << "\" on " << Engine::Current().screen.width << " pixels";
    }

    // Members are made in the order in which they stand here, so the engine is there when
    // NewObject is called for the languages, and it goes last.
    Engine engine;
    LocalizationManager& languages = NewObject("Texts").AddComponent<LocalizationManager>();
    std::map<std::string, std::string> texts;  // of this language, by their keys
    // Rows that found both their label and a key. Not cleared between languages or widths, so one
    // match in the whole run is enough.
    std::set<const Written*> used;
};

TEST_F(FittingTexts, InEveryLanguage) {
    // Made before the loops, so that it takes in the errors of all that they load.
    const LogCapture log;
    for (const auto& [language, configuration] : languages.languages) {
        if (!configuration.enabled) continue;
        // Done once for both widths, since the texts don't depend on the screen.
        Speak(language);
        for (int width : {1280, 960}) {  // letters grow by whole pixels, and their widths with them
            engine.screen.width = width;
            // The screens are 1280 x 960 and 960 x 720, both four to three.
            engine.screen.height = width * 3 / 4;
            for (const char* folder : {"app", "hud", "input", "menu", "rooms", "ui"})
                for (const std::string& name : engine.assets.NamesIn(folder)) Check(name);
        }
    }
    // Check returns quietly for a template that is missing, so without this a broken one would
    // pass as if all its texts fitted.
    EXPECT_EQ(log.errors, "") << "what can't be loaded isn't looked at";
    // Keeps the table true: a label that was renamed or a key that is gone would otherwise just
    // stop being measured.
    for (const Written& written : WrittenTexts)
        EXPECT_TRUE(used.contains(&written)) << "there is no " << written.label << ", or no " << written.key;
}

}  // namespace
}  // namespace vorlan
