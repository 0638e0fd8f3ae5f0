/*
 * Plays the lessons through as a player would, by pressing what can be reached, until a match runs
 * with the right fighter in the right arena. The fixture gives the account enough money, and Start
 * builds a new game on the same accounts, so that a second run meets what the first one bought.
 * FollowLessons is the walk itself, straight or with detours. The last test replaces one lesson to
 * check fighters who can grow, along with the step counter and the circle.
 */
#include "menu/home/spare/TutorialVariants.h"

#include "app/AssetBundleManager.h"
#include "app/EngineDB.h"
#include "base/Files.h"
#include "engine/controls/EventSystem.h"
#include "engine/controls/Toggle.h"
#include "engine/objects/SceneFile.h"
#include "match/flow/MatchManager.h"
#include "menu/tutorial/PlayFabDataManager.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"
#include "ui/MenuManager.h"

#include <set>

namespace vorlan {
namespace {

// Somebody with enough silver, in a game with the lessons of the folder beside this file.
struct TutorialVariantsTest : accounts::AccountsFixture {
    // Declared before the game, which uses it and so has to be destroyed first.
    accounts::LossyLine line{.service = accounts};
    std::unique_ptr<GameFixture> game;
    Ref<SceneObject> menu;

    TutorialVariantsTest() {
        std::filesystem::create_directories(folder / "game");
        accounts::CopyServiceContent(VORLAN_CONTENT, folder);
        const auto file = folder / "services/rules.service.json";
        std::string rules = ReadTextFile(file).value();
        const std::string start = R"({"SC": 500, "QC": 10})";
        // The old text must be in the file exactly like this. If it isn't, find returns npos and
        // replace throws, so the tests can't run on with too little money.
        rules.replace(rules.find(start), start.size(), R"({"SC": 60000, "QC": 900})");
        WriteFile(file, rules);
        settings.Content = folder / "services";
        // Comes after the rules are written and the content folder is set, so that the service
        // starts with both.
        Restart();
        Start();
    }

    void Start() {
        // The old game has to be gone before the new one is made. The assignment alone would build
        // the second while the first still exists, in the same folder.
        game.reset();
        game = std::make_unique<GameFixture>(line, folder / "game");
        game->engine.assets.Open(VORLAN_LESSONS);
        VorlanManager& root = *VorlanManager::Instance();
        const auto* shipped = game->engine.assets.Load<Template>("app/Vorlan")->object->GetComponent<VorlanManager>();
        // The fixture's own root gets the arenas of the shipped one, as the lessons end in a real
        // arena.
        root.arenas = shipped->arenas;
        root.randomArenaConfig = shipped->randomArenaConfig;
        root.defaultArena = shipped->defaultArena;
        StoreManager& stores = *StoreManager::Instance();
        stores.storesToLoad = {
            "store.sales", "store.daily", "store.characters", "store.looks", "store.gear", "store.chests"};
        stores.currencyConfig = {{.code = "SC"}, {.code = "QC", .premium = true}};
        EngineDB::Init();
        stores.Object().AddComponent<AssetBundleManager>();
        stores.Object().AddComponent<MatchManager>();
        // The menu comes last, when the stores and the match manager that its elements work with
        // are there.
        menu = Instantiate(*game->engine.assets.Load<Template>("Lessons")->object, nullptr);
        game->WaitUntilQuiet();
    }

    std::string PathOf(const SceneObject& object) const {  // below the menu
        const SceneObject* parent = object.Parent();
        // A Buy in a Store right below the menu gives "Store/Buy". The menu's own name is left
        // out.
        return parent && parent != menu.Get() ? PathOf(*parent) + "/" + object.name : object.name;
    }
    // A press on the tab that is open already changes nothing.
    static bool IsOpenTab(const Selectable& control) {
        const auto* tab = dynamic_cast<const Toggle*>(&control);
        // Without a group a toggle that is on can be switched off, so it still counts as something
        // to press.
        return tab && tab->isOn && tab->group;
    }
    std::vector<Selectable*> WhatCanBePressed() const {
        std::vector<Selectable*> controls = menu->GetComponentsInChildren<Selectable>();
        std::erase_if(
            controls, [](const Selectable* each) { return !EventSystem::CanReach(*each) || IsOpenTab(*each); });
        return controls;
    }
    static void Press(Selectable& control) {
        if (auto* button = dynamic_cast<Button*>(&control)) button->Click();
        if (auto* toggle = dynamic_cast<Toggle*>(&control)) toggle->SetIsOn(!toggle->isOn);
    }

    static bool HasSign(const Selectable& control) {
        // Looked for right below the control, where the element puts it if no other place is
        // named.
        const SceneObject* sign = control.Object().Find("Sign(Clone)");
        return sign && sign->IsActiveInHierarchy();
    }

    // Goes where the lessons lead, and presses everything twice. Some are led home from each page, and have to come back.
    void FollowLessons(bool isLedAway) {
        std::set<std::string> seen;
        // At most 60 rounds of 90 steps each, so a lesson that leads nowhere ends in the failed
        // expectations below and not in an endless loop.
        for (int i = 0; i < 60 && VorlanManager::Instance()->InMenuScene(); ++i) {
            game->Step(90);
            const std::vector<Selectable*> controls = WhatCanBePressed();
            // Checks the guidance from the other side: whatever can be pressed must also be
            // pointed at, so an open control without a sign fails.
            for (const Selectable* each : controls) EXPECT_TRUE(HasSign(*each)) << PathOf(each->Object());
            if (controls.empty()) continue;  // it is on its way
            // A press may destroy its control, so it is held by a Ref and tested again before the
            // second press. The path is taken beforehand for the same reason.
            const Ref<Selectable> next = controls.back();
            const std::string path = PathOf(next->Object());
            if (!isLedAway) EXPECT_EQ(controls.size(), 1u) << path;
            // Each path leads away once. Without the set the walk would go home from the same page
            // again and again, and never press anything there.
            if (isLedAway && seen.insert(path).second && !MenuManager::Instance()->InMainMenu()) {
                EventSystem::Current().Cancel();  // closes a popup
                MenuManager::Instance()->SlideTo(MenuManager::Instance()->mainMenu->Object());
                continue;
            }
            // The second press stands for an impatient player. It is left out if the first has
            // closed the control, and otherwise mustn't upset the lesson.
            for (int press = 0; press < 2; ++press)
                if (next && EventSystem::CanReach(*next)) Press(*next);
        }
        // Leaves time for the match to begin after the menu has been left.
        game->Step(600);
        EXPECT_TRUE(MatchManager::Instance()->GameRunning());
        EXPECT_EQ(game->engine.ActiveScene().name, "shrine");
        EXPECT_EQ(MatchManager::Instance()->playerConfig.PlayerConfig.Character, "Thor");
    }
};

TEST_F(TutorialVariantsTest, LessonsLeadByTheHandToOneItemOneFighterAndOneArena) {
    FollowLessons(false);
    // Set before the restart, so that the new game begins with the first lesson while the account
    // keeps what it has.
    TutorialProgress::SetTutorialStepIndex(0);
    Start();
    FollowLessons(false);  // he has Thor by now, and plays him
}

TEST_F(TutorialVariantsTest, LessonsGoOnForWhoeverComesBackToTheirPages) { FollowLessons(true); }

TEST_F(TutorialVariantsTest, WhoeverIsToLearnIsLedToAFighterWhoCan) {
    auto step = std::make_unique<TutorialUI>();
    step->result = TutorialUIStepResult::UseTalentPoint;
    step->stepSequence = 1;
    // Takes the place of the second lesson, so the number of lessons stays 4. ExecuteNewStep then
    // moves from the first to this one.
    TutorialManager::Instance()->tutorials[1] = {nullptr, &game->engine.assets.Add("learn", std::move(step))};
    TutorialManager::Instance()->ExecuteNewStep();
    // InScene starts hidden and OverAll visible, the reverse of what is expected on a World
    // canvas, so the circle has to switch both.
    SceneObject& page = game->engine.Adopt(ReadObjectTree(ParseJson("page", R"({"name": "Page", "components": [
        {"type": "Rectangle"}, {"type": "Canvas", "mode": "World"}
    ], "children": [
        {"name": "Spartacus", "components": [{"type": "Rectangle"}, {"type": "Toggle", "isOn": true}, {"type": "InventoryCharacterSelect"},
            {"type": "TutorialSelectableCharacterSelect", "minimumTutorialStepIdSequence": 1}]},
        {"name": "Thor", "components": [{"type": "Rectangle"}, {"type": "VorlanButton"}, {"type": "InventoryCharacterSelect"},
            {"type": "TutorialSelectableCharacterSelect", "minimumTutorialStepIdSequence": 1}]},
        {"name": "Count", "components": [{"type": "Rectangle"}, {"type": "Label"}, {"type": "TutorialTextStepIndex", "currentStepIndex": 1}]},
        {"name": "Circle", "components": [
            {"type": "TutorialCircle", "showWhenScreenSpace": "InScene", "showWhenCameraOverlay": "OverAll"}
        ], "children": [{"name": "InScene", "active": false}, {"name": "OverAll"}]}]})")),
        nullptr);
    // Until a tile is given its fighter, WayIn finds none and keeps it closed.
    for (const char* name : {"Spartacus", "Thor"})
        page.Find(name)->GetComponent<InventoryCharacterSelect>()->Initialise(
            *VorlanManager::GetCharacterConfig(*sim::FindCharacters(name)));
    game->Step(5);
    EXPECT_TRUE(page.Find("Spartacus")->GetComponent<Toggle>()->IsInteractable());
    EXPECT_TRUE(HasSign(*page.Find("Spartacus")->GetComponent<Toggle>())) << "he is marked, and hasn't learned by that";
    // Both tiles have the same minimum, so the difference comes from CanGrow alone, which turns
    // down a locked fighter.
    EXPECT_FALSE(page.Find("Thor")->GetComponent<VorlanButton>()->IsInteractable()) << "he isn't the player's yet";
    EXPECT_EQ(page.Find("Count")->GetComponent<Label>()->text, "1/4");
    EXPECT_TRUE(page.Find("Circle/InScene")->IsActive());
    EXPECT_FALSE(page.Find("Circle/OverAll")->IsActive());
}

}  // namespace
}  // namespace vorlan
