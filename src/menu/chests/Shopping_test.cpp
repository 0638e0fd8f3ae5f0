/*
 * Plays the game's menu, store and chests against an accounts service, over a line that can delay
 * or lose answers, and checks that purse, goods and screens agree in the end. Game is the device's
 * side, with a menu read from JSON; ShoppingTest owns the service's content, the line and the
 * device's folder, and can end and renew either side. Tests mostly press buttons by their path,
 * step frames until something shows or a limit is reached, and compare the result with Truth,
 * which asks the service past the line. A new Game on the same folder finds what the last one
 * saved there.
 */
#include "app/AssetBundleManager.h"
#include "base/Files.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/VirtualController.h"
#include "engine/objects/SceneFile.h"
#include "menu/chests/ChestOpeningManager.h"
#include "menu/chests/ChestsToOpen.h"
#include "menu/chests/MainMenuChestSlotManager.h"
#include "menu/store/FundsPopups.h"
#include "menu/store/RewardTiles.h"
#include "menu/store/StoreMenuManager.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/account/GameFixture.h"
#include "player/ads/AdvertisementManager.h"
#include "player/ads/HouseAdvertisement.h"
#include "player/catalogue/StoreSales.h"
#include "player/inventory/InventoryManager.h"
#include "services/accounts/AccountsFixture.h"
#include "ui/Shortcut.h"

namespace vorlan {
namespace {

using Line = accounts::LossyLine;

// A game whose menu has the store, and chests on Home. Its player presses every button twice.
struct Game : GameFixture {
    // The root of the paths that Press and IsShown take. Some tests destroy it and call OpenMenu
    // for another, as a match would.
    Ref<SceneObject> menu;

    // ChestsToOpen and the bundles are put beside the StoreManager, not into the menu, so they
    // live on when the menu is destroyed. They come before OpenMenu because the slots ask
    // ChestsToOpen as soon as they hold a chest.
    Game(Line& line, const std::filesystem::path& data) : GameFixture(line, data) {
        StoreManager& stores = *StoreManager::Instance();
        stores.Object().AddComponent<ChestsToOpen>();
        stores.Object().AddComponent<AssetBundleManager>();
        stores.storesToLoad = {
            "store.sales", "store.daily", "store.characters", "store.looks", "store.gear", "store.chests"};
        stores.resultTableIdsToLoad = {"sculptures.mixed"};
        stores.currencyConfig = {{.code = "SC"}, {.code = "QC", .premium = true}};
        OpenMenu();
    }

    // Doesn't remove a menu that is there already: whoever calls it again destroys the old one
    // first. Components name the objects they need by path, such as "Home/Fight", so renaming an
    // object here means changing those paths and the ones in the tests.
    void OpenMenu() {
        menu = engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager", "sharedScreenManager": "Frame", "mainMenu": "Home",
                "managers": ["Stars"]},
            {"type": "HomePopups", "homeControl": "Home/Fight", "popups": ["ChestOpening", "Stars"]}
        ], "children": [
            {"name": "Home", "components": [{"type": "Rectangle", "anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
                {"type": "CanvasGroup"}, {"type": "MenuScreen", "screenConfig": {"canvasGroup": "Home",
                    "history": {"addToHistory": true, "archiveFullHistory": true}}}], "children": [
                {"template": "menu/ChestSlots", "components": [{"type": "MainMenuChestSlotManager", "information": "ChestInfo"}]},
                {"name": "Fight", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "VorlanButton"}]}]},
            {"template": "menu/Store"}, {"template": "menu/ChestOpening"}, {"template": "ui/Frame"}, {"template": "menu/Stage"},
            {"template": "menu/Stars", "components": [{"type": "CharacterSculpturesManager", "characterPreview": "Stage/Place"}]},
            {"template": "menu/ChestInfo"}, {"template": "menu/StoreError"}, {"template": "menu/Funds"}, {"template": "menu/FundsConvert"}]})")),
            nullptr);
    }

    // Asks the condition before each step and once more for the result. One that presses something
    // therefore does so again right after it has succeeded, and that second answer is what is
    // returned. With 600 frames, at most 600 steps are taken.
    template <class Condition>
    bool StepUntil(Condition condition, int frames) {
        for (int i = 0; i < frames && !condition(); ++i) Step();
        return condition();
    }

    // Presses, if a player could, some of the buttons below an object.
    bool Press(const std::string& path) {
        SceneObject* object = menu->Find(path);
        // Goes through the buttons in order and stops at the first that can be reached. An unknown
        // path gives an empty list and thus false, the same as a button that is hidden or covered.
        for (Button* button : object ? object->GetComponentsInChildren<Button>() : std::vector<Button*>()) {
            if (!EventSystem::CanReach(*button)) continue;
            // The first click may destroy the button, so the second one asks the Ref whether it is
            // still there. Clicking twice shows whether anything is bought or opened twice by an
            // impatient player.
            const Ref<Button> pressed = button;
            pressed->Click();
            if (pressed) pressed->Click();
            return true;
        }
        return false;
    }
    // Answers whatever opens, until nothing does any more.
    void Answer(int frames) {
        // Tries on every 15th frame, beginning with the first, so Answer(300) makes 20 attempts.
        // Each attempt presses one thing at most, and the order decides which: an error goes
        // before a chest, and a chest before the stars.
        for (int i = 0; i < frames; ++i) {
            Step();
            if (i % 15 != 0) continue;
            for (const char* path : {"StoreError/Panel/Close", "FundsConvert/Panel/Buttons", "Funds/Panel/Pack/Buttons",
                     "Funds/Panel/Close", "ChestOpening/Summary", "ChestOpening/Next", "Store/Bought/Panel/Close",
                     "Stars/NewStar/Continue"})
                if (Press(path)) break;
        }
    }
    // Each round first answers popups for 30 frames and then closes one thing, a panel before the
    // page behind it. It gives up after 200 rounds without failing, so a test that depends on
    // being at Home has to check that itself.
    void GoHome() {
        for (int i = 0; i < 200 && !MenuManager::Instance()->InMainMenu(); ++i) {
            Answer(30);
            for (const char* path : {"Store/Item/Panel/Close", "Store/ChestInfo/Panel/Close", "Frame/Header/Back"})
                if (Press(path)) break;
        }
    }
};

struct ShoppingTest : accounts::AccountsFixture {
    LogCapture log;
    // Seeded from the test run, so that a run with the same seed draws the same delays and losses.
    Line line{.service = accounts, .random = std::mt19937(unsigned(testing::UnitTest::GetInstance()->random_seed()))};
    const std::filesystem::path data = folder / "game";
    // Declared last and so destroyed first: the game uses the line and the folder until its end.
    std::unique_ptr<Game> game;

    // Somebody with a full purse.
    ShoppingTest() {
        std::filesystem::create_directories(data);
        // The tests change the content, so they work on a copy in their own folder. The service
        // reads it at Restart, which therefore comes after the purse is rewritten.
        accounts::CopyServiceContent(VORLAN_CONTENT, folder);
        const auto file = folder / "services/rules.service.json";
        std::string rules = ReadTextFile(file).value();
        const std::string start = R"({"SC": 500, "QC": 10})";
        // The text has to match the rules file to the letter. If it isn't found, replace throws,
        // so a changed file shows up here and not as a player who is too poor.
        rules.replace(rules.find(start), start.size(), R"({"SC": 60000, "QC": 900})");
        WriteFile(file, rules);
        settings.Content = folder / "services";
        settings.IsForOnePlayer = true;
        Restart();
        game = std::make_unique<Game>(line, data);
        game->WaitUntilQuiet();
    }

    // A fresh login as the same player, by the device's identifier, that talks to the service
    // directly. It hears at once what the game may still be waiting for. It needs a game that has
    // been created, since the identifier comes from its client.
    Player Truth() const { return Player::LogIn(*accounts, PlayFabManager::Client().DeviceUniqueIdentifier); }

    // Wherever it stands: the game without saving anything, or the service.
    void Kill() {
        // An even chance for each side. A restarted service leaves the game running and waiting; a
        // killed game leaves the service with whatever it has done already.
        if (line.Happens(50)) Restart();
        else KillGame();
    }
    void KillGame() {
        // The old game must be gone before the new one opens the same folder; assigning the new
        // one right away would build it while the old one still lives. Answers on their way were
        // meant for the old game and are dropped with it.
        game.reset();
        line.answers.clear();
        game = std::make_unique<Game>(line, data);
    }

    // A chest has its prices in another panel than other things. The button is pressed as soon as
    // it can be reached, within 600 frames. Nothing is reported if that never happens, so tests
    // look at what the purchase has changed.
    void Buy(const std::string& item) {
        StoreMenuManager::Instance()->ShowItem(item);
        const char* const prices =
            item.starts_with("chest.") ? "Store/ChestInfo/Panel/Buttons" : "Store/Item/Panel/Buttons";
        game->StepUntil([&] { return game->Press(prices); }, 600);
    }
    // The slots on Home need both: the title data says which chest lies where, and the inventory
    // what it is.
    static void LookForRewards() {
        PlayFabManager::Instance()->GetUserInventory({}, true);
        PlayFabManager::Instance()->UpdatePlayerTitleData();
    }
    // Wins one, and waits until it can be opened.
    void WinChest() {
        clock.Advance(std::chrono::minutes(1));
        // Also looks for rewards when the call fails, because the service may have granted the
        // chest though its answer was lost.
        PlayFabCloudScriptManager::Instance()->GrantItemsAfterMatch(
            {.CatalogVersion = "main", .MatchConfig = {.Won = true}}, [](const auto&) { LookForRewards(); },
            [](const auto&) { LookForRewards(); });
        game->Step(120);
        game->Press("Home/ChestSlots");  // unlocks it
        game->Step(120);
        // This moves the service's clock alone. The game believes in the ten hours once it has
        // asked for the time again, which the next line makes it do; the frames after that let the
        // slot become ready.
        clock.Advance(std::chrono::hours(10));
        PlayFabManager::Instance()->GetServerTime(true);
        game->Step(120);
    }
    // The device. Time goes on meanwhile.
    void Sleep(std::chrono::seconds time) {
        // Both clocks move by the same amount, so the game and the service still agree on the time
        // afterwards. Advancing the service's clock alone, as WinChest does, leaves the game
        // behind until it asks.
        clock.Advance(time);
        game->engine.time.utcAtStart += time;
    }
    bool IsShown(const std::string& path) const { return game->menu->Find(path)->IsActive(); }

    static bool IsChest(const accounts::ItemInstance& item) { return item.ItemId.starts_with("chest."); }
    // More chests owned than slots filled means that one lies in no slot. With three chests and
    // two slots filled, one is loose. The chests are counted by the service and the slots by the
    // game, so the game must have heard its latest data.
    bool HasLooseChest() const {
        const auto owned = Truth().Call(accounts::GetUserInventoryRequest());
        return std::ranges::count_if(owned.Inventory, IsChest) >
               std::ssize(PlayFabAccount::Instance().ReadOnlyTitleData.General->ChestSlots);
    }
    // Meant for a game that has come to rest, or it would be compared before it has heard of its
    // own deeds. A failed ASSERT leaves this function but not the test that called it.
    void ExpectAgreement() {
        const PlayFabAccount& account = PlayFabAccount::Instance();
        ASSERT_TRUE(account.Balance);
        const auto owned = Truth().Call(accounts::GetUserInventoryRequest());
        EXPECT_EQ(*account.Balance, owned.VirtualCurrency);
        EXPECT_EQ(account.Inventory().ItemInstances.size(), owned.Inventory.size());
        // As many chests as filled slots: whatever was bought or came in a pack has been opened by
        // now.
        EXPECT_EQ(
            std::ranges::count_if(owned.Inventory, IsChest), account.ReadOnlyTitleData.General->ChestSlots.size());
        // Each balance must be the sum of its entries in the ledger, for all players and
        // currencies. A balance without entries is compared with 0, thanks to COALESCE, instead of
        // being passed over. For example, entries of 500 and -400 require a balance of 100.
        accounts::Database(settings.Database).Read([&](accounts::Sql& sql) {
            EXPECT_EQ(
                std::get<0>(*sql.One<int64_t>(
                    "SELECT COUNT(*) FROM balance WHERE amount <> (SELECT COALESCE(SUM(ledger.amount), 0) FROM ledger "
                    "WHERE ledger.player = balance.player AND what = code)")),
                0);
        });
        // A waiting screen that is left over would mean that the game still expects an answer, or
        // has forgotten to stop waiting.
        for (const char* path : {"Store/Buying", "Store/Loading", "Funds/Buying"}) EXPECT_FALSE(IsShown(path)) << path;
    }
};

// Takes so long that its rounds are played side by side.
struct ShoppingSpreeTest : ShoppingTest, testing::WithParamInterface<unsigned> {};
// The two values make two tests that a runner can play at the same time. The number is added to
// the seed, so they don't play the same spree.
INSTANTIATE_TEST_SUITE_P(Sprees, ShoppingSpreeTest, testing::Values(0u, 1u));

TEST_P(ShoppingSpreeTest, WhoeverHasPaidHasReceived) {
    line.random.seed(unsigned(testing::UnitTest::GetInstance()->random_seed()) + GetParam());
    // Different kinds of goods on purpose: chests that open at once, a fighter, coins, a pack,
    // sculptures, and a chest that is won and opened from its slot. Each of them takes another way
    // through the store.
    const std::vector<std::function<void()>> deeds{
        [&] { Buy("chest.wood"); },
        [&] { Buy("chest.gold"); },
        [&] { Buy("character.thor"); },
        [&] { Buy("coins.small"); },
        [&] { Buy("bundle.pack.welcome.x4"); },
        [&] { Buy("bundle.sculptures.cupid"); },
        [&] { Buy(game->line.Happens(50) ? "sculpture.character.thor" : "sculpture.character.anubis"); },
        [&] { WinChest(), game->Press("Home/ChestSlots"); },
    };
    // Five rounds of eight deeds make 40 in each spree. A failure ends it after its round, since
    // what follows would fail for the same reason.
    for (int round = 0; round < 5 && !HasFailure(); ++round) {
        // Set anew in each round, because the check at its end needs a line that loses nothing.
        line.longestDelay = 60;
        line.lossPercent = 10;
        for (size_t deed = 0; deed < deeds.size(); ++deed) {
            SCOPED_TRACE(testing::Message() << "round " << round << ", deed " << deed);
            deeds[deed]();
            // Between 0 and 199 frames, so that the end of either side strikes at different
            // moments of a deed: before the request, before the answer, or while something is
            // shown.
            game->Answer(int(line.random() % 200));
            if (line.Happens(40)) Kill();
            game->Answer(300);
            game->GoHome();
        }
        line.longestDelay = line.lossPercent = 0;
        game->WaitUntilQuiet();
        // Two visits at least, and up to six while a chest still lies in no slot: opening one may
        // take a visit of its own.
        for (int visit = 0; visit < 2 || (visit < 6 && HasLooseChest()); ++visit) {  // the store opens what is left
            StoreMenuManager::Instance()->ShowStore("store.chests");
            game->Answer(3000);
            game->GoHome();
            game->WaitUntilQuiet();
        }
        ExpectAgreement();
    }
}

TEST_F(ShoppingTest, WhatWasInAChestWaitsForThePlayer) {
    // Each accident happens right after the chest was pressed. They run one after another in the
    // same test, so each has to end at Home with nothing left open before the next chest is won.
    const std::pair<const char*, std::function<void()>> accidents[] = {
        {"a match begins before the answer",
            [&] {
                // Only the menu goes, as it does for a match; ChestsToOpen stays and can receive
                // the answer. The new menu has to show it.
                Destroy(game->menu.Get());
                game->Step(120);
                game->OpenMenu();
            }},
        {"no answer comes for a while",
            [&] {
                line.losesAnswers = true;
                game->Step(60 * 40);
                line.losesAnswers = false;
            }},
        {"the game dies while the chest opens",
            [&] {
                // The chest is on the screen already, but the player hasn't seen all of it. The
                // new game must show it again, which the loop below waits for.
                EXPECT_TRUE(game->StepUntil([&] { return IsShown("ChestOpening"); }, 60 * 20));
                KillGame();
            }},
        {"another chest is won before the answer",
            [&] {
                // The service hears the request and opens the chest, but the game doesn't learn of
                // it. The next chest is then won through Truth, past the game, and the new game
                // has to tell the two apart.
                line.losesAnswers = true;
                game->Step(60);
                line.losesAnswers = false;
                clock.Advance(std::chrono::minutes(1));
                Truth().Function<accounts::GrantItemsAfterMatchResult>(
                    "GrantItemsAfterMatch", accounts::GrantItemsAfterMatchRequest{{}, "main", {.Won = true}});
                KillGame();
            }},
    };
    for (const auto& [name, happens] : accidents) {
        SCOPED_TRACE(name);
        WinChest();
        ASSERT_TRUE(game->Press("Home/ChestSlots"));
        happens();
        EXPECT_TRUE(game->StepUntil([&] { return IsShown("ChestOpening"); }, 60 * 20));
        game->Answer(1200);
        game->GoHome();
        game->WaitUntilQuiet();
        ExpectAgreement();
    }
}

TEST_F(ShoppingTest, AFighterIsCelebratedThoughHisSculpturesAreHeardOfWhenTheChestIsGone) {
    const std::string chest = "chest.tutorial";
    // Opened through Truth, so the game knows what was in the chest from the argument below, but
    // has not heard of the sculptures in its own inventory.
    const auto opened = Truth().Function<accounts::OpenContainerResult>(
        "OpenTutorialContainer", accounts::OpenTutorialContainerRequest{{}, chest, "main"});
    ChestOpeningManager::Instance()->OpenChest(StoreManager::catalogData.Find(chest), opened, {});
    game->Step();
    // Holds back the answers on their way by 900. The chest is clicked through within 720 frames,
    // so it is gone before they arrive, and the new star has to wait for them.
    for (auto& answer : line.answers) answer.due += 60 * 15;
    // The comma presses Next on each frame and then asks whether the chest is closed; the result
    // of the press itself doesn't matter.
    EXPECT_TRUE(game->StepUntil([&] { return game->Press("ChestOpening/Next"), !IsShown("ChestOpening"); }, 60 * 12));
    EXPECT_FALSE(IsShown("Stars/NewStar"));
    EXPECT_TRUE(game->StepUntil([&] { return IsShown("Stars/NewStar"); }, 60 * 20));
}

TEST_F(ShoppingTest, WhoeverGetsNoAnswerPaysOnce) {
    const std::string item = "bundle.sculptures.cupid";
    // What the sculptures cost in the content, in silver coins. From 60000, one payment leaves
    // 57300, and a second one would leave 54600.
    constexpr int Price = 2700;
    const int before = PlayFabAccount::Instance().SilverCoins();
    line.losesAnswers = true;
    // The service takes the coins, but the answer is lost, so the player is told of an error. The
    // second attempt has to lead to the same purchase and not to a new one.
    Buy(item);
    ASSERT_TRUE(game->StepUntil([&] { return IsShown("StoreError"); }, 60 * 60));
    game->Press("StoreError/Panel/Close");
    line.losesAnswers = false;
    Buy(item);
    game->WaitUntilQuiet();
    EXPECT_EQ(PlayFabAccount::Instance().SilverCoins(), before - Price);
}

TEST_F(ShoppingTest, APaidChestOpensThoughTheServiceFallsSilentBeforeItDoes) {
    const int before = PlayFabAccount::Instance().SilverCoins();
    Buy("chest.wood");
    // Waits until the game itself knows that it has paid. The silence begins between the payment
    // and the opening, which are two requests.
    ASSERT_TRUE(game->StepUntil([&] { return PlayFabAccount::Instance().SilverCoins() < before; }, 600));
    line.losesAnswers = true;
    EXPECT_TRUE(game->StepUntil([&] { return !IsShown("Store/ChestInfo"); }, 60 * 90)) << "it could be bought again";
    line.losesAnswers = false;
    EXPECT_TRUE(game->StepUntil([&] { return game->Press("ChestOpening/Next"); }, 60 * 20));
    game->Answer(1200);
    ExpectAgreement();
}

TEST_F(ShoppingTest, APaidChestOpensOnHomeThoughTheGameDiesBeforeItIsAskedFor) {
    const int before = PlayFabAccount::Instance().SilverCoins();
    Buy("chest.wood");
    game->Step();
    // After a single frame the service has the payment, but the game may not know. That is why
    // Truth is asked: the test would prove nothing if the purchase hadn't arrived before the game
    // is killed.
    ASSERT_LT(Truth().Call(accounts::GetUserInventoryRequest()).VirtualCurrency.at("SC"), before);
    KillGame();
    EXPECT_TRUE(game->StepUntil([&] { return IsShown("ChestOpening"); }, 60 * 20));
    game->Answer(1200);
    game->GoHome();
    game->WaitUntilQuiet();
    ExpectAgreement();
}

TEST_F(ShoppingTest, APaidChestOpensWhereItsPlayerLogsInOnceHisOwnDeviceHasDied) {
    // Another device with an account of its own buys the chest and never opens it. The game then
    // logs in to that account and has to find the chest, though its own folder says nothing about
    // it.
    Player phone = LogIn("elsewhere");
    phone.Call(accounts::AddUsernamePasswordRequest{"Guest", "let me in", "guest@example.org"});
    phone.Call(accounts::PurchaseItemRequest{"main", "store.chests", "chest.wood", "SC", 400});
    PlayFabManager::Instance()->LoginUsingAccount("Guest", "let me in", {}, {});
    EXPECT_TRUE(game->StepUntil([&] { return IsShown("ChestOpening"); }, 60 * 20));
}

TEST_F(ShoppingTest, TheGiftComesOnceThoughTheGameDiesBeforeItHasWrittenThatItWasTaken) {
    const auto coins = [&] { return Truth().Call(accounts::GetUserInventoryRequest()).VirtualCurrency.at("QC"); };
    // Calls the gift directly, whichever page of the store is open; true also finds it while it is
    // hidden.
    const auto take = [&] { game->menu->GetComponentInChildren<StoreItemFreeReward>(true)->OnClick(); };
    const int before = coins();
    Preferences::Current().Save();
    const std::string written = ReadTextFile(data / "preferences.json").value();
    line.losesAnswers = true;
    take();
    game->Step(60);  // the service hears the first of what is asked for
    // The game is ended before the old preferences are written back, as it may save its own on the
    // way out. The next game then starts as if this one had died before it could note the gift.
    game.reset();
    WriteFile(data / "preferences.json", written);
    line.losesAnswers = false;
    KillGame();
    // Two more presses: one may repeat the request that was lost, and the other must not bring a
    // second gift. Together with the first, three presses add the amount once.
    for (int press = 0; press < 2; ++press) {
        game->WaitUntilQuiet();
        take();
    }
    game->WaitUntilQuiet();
    EXPECT_EQ(coins(), before + game->menu->GetComponentInChildren<StoreItemFreeReward>(true)->amountOfGemsAsReward);
}

TEST_F(ShoppingTest, TheNextPlayerHearsNothingOfWhatTheLastOneBought) {
    LogIn("elsewhere").Call(accounts::AddUsernamePasswordRequest{"Guest", "let me in", "guest@example.org"});
    // Whoever buys the pack gets this tag. The purchase stays without an answer, so it is still
    // pending when the other player logs in.
    StoreManager::Instance()->buyerTags = {{"bundle.pack.supporter", {PlayFabPlayerTags::Supporter}}};
    line.losesAnswers = true;
    Buy("bundle.pack.supporter");
    ASSERT_TRUE(game->StepUntil([&] { return IsShown("StoreError"); }, 60 * 60));
    game->Step(2);
    line.losesAnswers = false;
    PlayFabManager::Instance()->LoginUsingAccount("Guest", "let me in", {}, {});
    game->WaitUntilQuiet();
    // Makes sure that the login has taken place. Otherwise the next line would be about the player
    // who did buy the pack.
    EXPECT_EQ(PlayFabAccount::Instance().PlayFabId, LogIn("elsewhere").Id);
    EXPECT_FALSE(PlayFabAccount::Instance().IsSupporter());
}

TEST_F(ShoppingTest, EveryChestOnHomeCanBePressedAndTellsWhenItOpens) {
    for (int won = 0; won < 2; ++won) {
        clock.Advance(std::chrono::minutes(1));
        PlayFabCloudScriptManager::Instance()->GrantItemsAfterMatch(
            {.CatalogVersion = "main", .MatchConfig = {.Won = true}}, [](const auto&) { LookForRewards(); });
        game->Step(120);
    }
    // Names one slot, unlike other tests: Press on all of them would take the first button it can
    // reach, whichever chest that is.
    ASSERT_TRUE(game->Press("Home/ChestSlots/Slots/First"));  // unlocks it
    game->Step(120);
    const SceneObject& popup = *game->menu->Find("ChestInfo");
    for (const char* slot : {"First", "Second"}) {  // one is opening, and the other one waits for it
        SCOPED_TRACE(slot);
        EXPECT_TRUE(game->Press(std::string("Home/ChestSlots/Slots/") + slot));
        game->Step(60);
        ASSERT_TRUE(popup.IsActive());
        EXPECT_NE(popup.Find("Panel/When")->GetComponent<Label>()->text, "");
        EXPECT_GT(popup.Find("Panel/Guaranteed")->ChildCount(), 0);
        EXPECT_TRUE(game->Press("ChestInfo/Panel/Close"));
        game->Step(60);
    }
    // Two chests fill the first two slots, so the third is the first empty one and can be pressed,
    // though there is nothing in it.
    EXPECT_TRUE(game->Press("Home/ChestSlots/Slots/Third"));  // where the next one will stand
    EXPECT_TRUE(IsShown("Home/ChestSlots/HowToWin"));
    // The popup is left open while the time runs out. Its text then becomes empty, and it has to
    // close by itself.
    ASSERT_TRUE(game->Press("Home/ChestSlots/Slots/First"));
    game->Step(60);
    clock.Advance(std::chrono::hours(10));
    PlayFabManager::Instance()->GetServerTime(true);
    game->Step(180);
    EXPECT_FALSE(popup.IsActive()) << "it can be opened now";
}

TEST_F(ShoppingTest, AControllersButtonTakesTheChestThatOpensTheSoonest) {
    PlayFabAccount& account = PlayFabAccount::Instance();
    // Gives the game slots that the service knows nothing of and names the slot whose shortcut is
    // on. UpdateGeneral redraws them at once, so no frame is needed in between.
    auto slotWithButton = [&](const std::vector<ChestSlot>& slots) -> std::string {
        account.ReadOnlyTitleData.UpdateGeneral({.ChestSlots = slots});
        for (const Shortcut* shortcut : game->menu->Find("Home/ChestSlots")->GetComponentsInChildren<Shortcut>())
            if (shortcut->IsEnabled()) return shortcut->Object().name;
        return "none";
    };
    for (const char* chest : {"chest.gold", "chest.wood"})
        account.Inventory().ItemInstances.push_back({.ItemId = chest, .ItemInstanceId = chest});
    // No timer runs, so the shorter wait decides, and wood opens sooner than gold. In the next
    // line the gold chest's time ended long ago: it counts as 0 minutes and wins.
    EXPECT_EQ(slotWithButton({{"chest.gold", 0, ""}, {"chest.wood", 1, ""}}), "Second");
    EXPECT_EQ(slotWithButton({{"chest.gold", 0, "2020-01-01T00:00:00Z"}, {"chest.wood", 1, ""}}), "First");
}

TEST_F(ShoppingTest, AChestThatIsUnlockedUnheardIsSeenToBe) {
    PlayFabCloudScriptManager::Instance()->GrantItemsAfterMatch(
        {.CatalogVersion = "main", .MatchConfig = {.Won = true}}, [](const auto&) { LookForRewards(); });
    game->Step(120);
    // The service starts the timer, but the game isn't told. Once the line is back, the game has
    // to learn of it without another press.
    line.losesAnswers = true;
    ASSERT_TRUE(game->Press("Home/ChestSlots"));
    game->Step(60 * 40);
    line.losesAnswers = false;
    game->WaitUntilQuiet();
    EXPECT_TRUE(AnyChestTimerStarted(
        *PlayFabAccount::Instance().ReadOnlyTitleData.General, PlayFabManager::Instance()->ServerTime()));
}

TEST_F(ShoppingTest, ANewPriceIsToldAndNotTaken) {
    // A first purchase at the old price, so that the game has the store and its prices in memory
    // before they change.
    Buy("chest.wood");
    game->Answer(1200);
    game->GoHome();
    const int before = PlayFabAccount::Instance().SilverCoins();
    const auto file = folder / "services/stores.service.json";
    std::string stores = ReadTextFile(file).value();
    const std::string price = R"("chest.wood", "VirtualCurrencyPrices": {"SC": )";
    // Puts a digit in front of the price: 400 becomes 1400. The service restarts with it, while
    // the game still shows 400 and offers that.
    stores.insert(stores.find(price) + price.size(), "1");  // a thousand more
    WriteFile(file, stores);
    Restart();
    Buy("chest.wood");
    game->Step(60);
    EXPECT_TRUE(IsShown("StoreError"));
    const StoreItemWrapper* chest = StoreManager::StoresData["store.chests"].Find("chest.wood");
    // The refusal must also bring the new price to the game, or the next attempt would fail in the
    // same way.
    EXPECT_GT(chest->StoreItem.VirtualCurrencyPrices.at("SC"), 1000u);
    game->WaitUntilQuiet();
    EXPECT_EQ(PlayFabAccount::Instance().SilverCoins(), before);
}

TEST_F(ShoppingTest, WhatWasBoughtOnAnotherDeviceIsKnownOnceItIsAskedFor) {
    const std::string crown = "gear.head.crown";
    StoreMenuManager::Instance()->ShowItem(crown);
    // The price is read from the game's own copy of the store, which is complete only once the
    // store is open.
    ASSERT_TRUE(game->StepUntil([] { return StoreManager::ActiveStore != nullptr; }, 600));
    const auto& store = StoreManager::StoresData["store.gear"];
    const auto& [currency, price] = *store.Find(crown)->StoreItem.VirtualCurrencyPrices.begin();
    // Bought past the game, as if on another device. The game still offers the crown and learns
    // that it is owned when the service refuses to sell it again.
    Truth().Call(accounts::PurchaseItemRequest{"main", "store.gear", crown, currency, int32_t(price)});
    Buy(crown);
    game->WaitUntilQuiet();
    EXPECT_TRUE(IsShown("StoreError"));
    EXPECT_TRUE(StoreManager::catalogData.Find(crown)->AlreadyBought());
    ExpectAgreement();
}

TEST_F(ShoppingTest, WhatWasBoughtCanBePutOnAtOnce) {
    const std::string use = "Store/Bought/Panel/Steps/Use";
    Buy("gear.head.crown");
    // The step that puts it on belongs to gear; the fighter who is selected wears it at once,
    // without waiting for the service.
    ASSERT_TRUE(game->StepUntil([&] { return IsShown("Store/Bought") && IsShown(use); }, 600));
    EXPECT_TRUE(game->Press(use));
    EXPECT_EQ(InventoryManager::Instance()->SelectedCharacterGear().HeadGearItemId, "gear.head.crown");
}

TEST_F(ShoppingTest, GearIsShownOnTheFighterForWhomItIs) {
    // Empty if nobody can wear it, as with a palette whose fighter the player doesn't own.
    const auto wearer = [](const std::string& item) {
        const CharacterConfig* fighter = FighterFor(*StoreManager::catalogData.Find(item));
        return fighter ? std::optional(fighter->characterName) : std::nullopt;
    };
    using enum sim::Characters;
    // A crown fits everybody and is shown on the selected fighter, at first Spartacus. A palette
    // belongs to one fighter: Thor's has no wearer until he is bought, and that of Spartacus stays
    // his even when Thor is selected.
    EXPECT_EQ(wearer("gear.head.crown"), Spartacus);
    EXPECT_EQ(wearer("palette.thor.1"), std::nullopt);
    Buy("character.thor");
    game->Answer(1200);
    EXPECT_EQ(wearer("palette.thor.1"), Thor);
    InventoryManager::Instance()->SetSelectedCharacter(Thor);
    EXPECT_EQ(wearer("gear.head.crown"), Thor);
    EXPECT_EQ(wearer("palette.spartacus.1"), Spartacus);
    StoreMenuManager::Instance()->ShowStore("store.gear");
    ASSERT_TRUE(game->StepUntil([] { return StoreManager::ActiveStore != nullptr; }, 600));
    // The fighter whose page is open goes before the selected one, who is still Thor here.
    StoreManager::ActiveStore->customer = VorlanManager::GetCharacterConfig(Spartacus);
    EXPECT_EQ(wearer("gear.head.crown"), Spartacus) << "on his page";
}

TEST_F(ShoppingTest, WhoeverLacksCoinsIsLedToWhereHeHasThemSoonest) {
    PlayFabAccount::Instance().UpdateBalance(accounts::SilverCoins, 0);  // too little for any pack of them
    // The popup offers one way at a time. While the gift can be taken it leads there, and once it
    // is taken it leads to a fight.
    const auto lead = [&] {
        StoreMenuManager::Instance()->ShowInsufficientFundsPopup(
            *StoreManager::Instance()->CurrencyConfig(accounts::VorlanCoins), 60, 0);
        return IsShown("Funds/Panel/Coins") ? "gift" : IsShown("Funds/Panel/Earn") ? "fight" : "";
    };
    EXPECT_STREQ(lead(), "gift");
    game->menu->GetComponentInChildren<StoreItemFreeReward>(true)->OnClick();
    EXPECT_STREQ(lead(), "fight");
}

TEST_F(ShoppingTest, WhoeverCameForOneThingIsBackWhereHeWasWhenHeHasDoneWithIt) {
    const auto isAtHome = [] { return MenuManager::Instance()->InMainMenu(); };
    const auto lookAt = [&](const char* item) {
        StoreMenuManager::Instance()->ShowItem(item);
        // Remembered before the extra frames, so that the result tells whether the item came in
        // time.
        const bool isShown = game->StepUntil([&] { return IsShown("Store/Item"); }, 600);
        game->Step(60);  // Home is still on its way out
        return isShown;
    };
    ASSERT_TRUE(lookAt("character.thor"));
    EXPECT_FALSE(isAtHome());
    game->Press("Store/Item/Panel/Close");
    EXPECT_TRUE(game->StepUntil(isAtHome, 120));

    Buy("character.thor");
    ASSERT_TRUE(game->StepUntil([&] { return IsShown("Store/Bought"); }, 1200));
    game->Step(60);
    EXPECT_FALSE(isAtHome());
    game->Press("Store/Bought/Panel/Close");
    EXPECT_TRUE(game->StepUntil(isAtHome, 120));

    ASSERT_TRUE(lookAt("character.cupid"));
    // He came for one thing but has moved on to the coins, so closing the item must leave him in
    // the store. The next check has to wait out its 120 frames to prove that.
    StoreMenuManager::Instance()->ShowCoinsStore();  // as when coins are missing
    game->Press("Store/Item/Panel/Close");
    EXPECT_FALSE(game->StepUntil(isAtHome, 120));
}

TEST_F(ShoppingTest, WhoeverAsksForWhatNoStoreAnswersForIsToldAndCanGoOn) {
    const auto isTold = [&] { return IsShown("StoreError"); };
    const auto isAtHome = [] { return MenuManager::Instance()->InMainMenu(); };
    // Works out today's offers as the game does, from the store it knows and the server's time, to
    // have an item that is certainly sold today.
    StoreData offers = StoreManager::KnownStore("store.daily");
    RotateDaily(offers, PlayFabManager::Instance()->ServerTime());
    const std::string today = offers.StoreItems.front().StoreItem.ItemId;
    line.losesAnswers = true;
    StoreMenuManager::Instance()->ShowItem(today);  // what is sold today is asked for anew
    EXPECT_TRUE(game->StepUntil(isTold, 60 * 20));
    game->Press("StoreError/Panel/Close");
    EXPECT_TRUE(game->StepUntil(isAtHome, 120));
    // The error stays open this time. When the line is back, the item has to appear without
    // another press.
    StoreMenuManager::Instance()->ShowItem(today);
    EXPECT_TRUE(game->StepUntil(isTold, 60 * 20));
    line.losesAnswers = false;
    EXPECT_TRUE(game->StepUntil([&] { return IsShown("Store/Item"); }, 60 * 20)) << "as soon as it has come";

    KillGame();
    ASSERT_TRUE(game->StepUntil([] { return PlayFabManager::Instance()->LoggedIn(); }, 600));
    line.losesAnswers = true;  // before the first store has come
    StoreMenuManager::Instance()->ShowItem("character.thor");
    // No frame has passed: without a store that could still answer, he is told at once instead of
    // being left to wait.
    EXPECT_TRUE(isTold());
    game->Press("StoreError/Panel/Close");
    game->Step(60);
    EXPECT_TRUE(isAtHome() && !isTold());
}

TEST_F(ShoppingTest, AStoreThatComesLateIsOpenToWhoeverReadsThatItCannotBeReached) {
    const auto isTold = [&] { return IsShown("StoreError"); };
    line.losesAnswers = true;
    StoreMenuManager::Instance()->ShowStore("store.daily");
    EXPECT_TRUE(game->StepUntil(isTold, 60 * 20));
    line.losesAnswers = false;
    // Nobody closes the error here. The store that arrives has to take it away itself, and its
    // data must then be there.
    EXPECT_TRUE(game->StepUntil([&] { return !isTold(); }, 60 * 20));
    EXPECT_TRUE(StoreManager::ActiveStore->StoreData.IsInitialized);

    KillGame();
    ASSERT_TRUE(game->StepUntil([] { return PlayFabManager::Instance()->LoggedIn(); }, 600));
    line.losesAnswers = true;  // before the game knows what can be sold at all
    StoreMenuManager::Instance()->ShowStore("store.characters");
    EXPECT_TRUE(game->StepUntil(isTold, 60 * 20));
    // Another 1800 frames of silence after he was told. The game has to go on asking, or the store
    // wouldn't come when the line is back.
    game->Step(60 * 30);
    line.losesAnswers = false;
    EXPECT_TRUE(game->StepUntil([&] { return !isTold(); }, 60 * 60));
    EXPECT_TRUE(StoreManager::ActiveStore->StoreData.IsInitialized);
}

TEST_F(ShoppingTest, WhatIsLookedAtStaysOpenWhenOtherStoresAnswerLate) {
    StoreMenuManager::Instance()->ShowItem("character.thor");
    ASSERT_TRUE(game->StepUntil([&] { return IsShown("Store/Item"); }, 600));
    // Hands each store its own data, hidden ones too, as if their answers arrived just now. None
    // of them may close the item that belongs to another store.
    for (AbstractStoreUIManager* store : game->menu->GetComponentsInChildren<AbstractStoreUIManager>(true))
        store->OnStoreDataRetrieved(StoreManager::StoresData[store->storeConfig.storeId]);
    EXPECT_TRUE(IsShown("Store/Item"));
}

TEST_F(ShoppingTest, AnOfferIsThereInItsLastMomentAndGoneAfterIt) {
    const std::string pack = "bundle.pack.welcome.x5";
    StoreMenuManager::Instance()->ShowStore("store.sales");
    ASSERT_TRUE(game->StepUntil([&] { return IsShown("Store/Pages/Offers"); }, 600));
    StoreManager::ActiveStore->UpdateDescriptionPopup(*StoreManager::Instance()->FindInStores(pack), false);
    const UtcTime end = StoreManager::Instance()->FindInStores(pack)->OfferEnd().value();
    // Sets the device's clock so that the game's time is the very end of the offer: with three
    // hours left, it is moved three hours on. At that moment the pack is still there, and 90
    // frames later it is gone.
    game->engine.time.utcAtStart += end - PlayFabManager::Instance()->ServerTime();
    StoreManager::ActiveStore->Load();
    for (const char* path : {"Store/Item", "Store/Pages/Offers/Content/Great"}) EXPECT_TRUE(IsShown(path)) << path;
    game->Step(90);
    for (const char* path : {"Store/Item", "Store/Pages/Offers/Content/Great"}) EXPECT_FALSE(IsShown(path)) << path;
}

TEST_F(ShoppingTest, TheOffersOfTheDayChangeAlsoWhileTheDeviceSleeps) {
    const auto sold = [] {
        std::set<std::string> ids;
        for (const auto& item : StoreManager::ActiveStore->StoreData.StoreItems) ids.insert(item.StoreItem.ItemId);
        return ids;
    };
    StoreMenuManager::Instance()->ShowStore("store.daily");
    ASSERT_TRUE(game->StepUntil([] { return StoreManager::ActiveStore->StoreData.CustomData.Roulation.Enabled; }, 600));
    const std::set<std::string> before = sold();
    // Without answers, a change in the offers can come only from the game itself, which works them
    // out from the time.
    line.lossPercent = 100;  // it wakes before it has found its network
    // One day may bring the same offers as the day before, so it tries up to nine and stops at the
    // first change.
    for (int day = 0; day < 9 && sold() == before; ++day) {
        Sleep(std::chrono::days(1));
        game->Step(120);
    }
    game->Step(60 * 60);
    EXPECT_FALSE(IsShown("StoreError"));
    line.lossPercent = 0;
    game->WaitUntilQuiet();
    const std::set<std::string> shown = sold();
    // What is shown must be up to date already: loading the store again may not change it.
    StoreManager::ActiveStore->Load();
    game->Step(60);
    EXPECT_EQ(shown, sold());
    EXPECT_NE(shown, before);
}

TEST_F(ShoppingTest, AChestOpensThoughTheServicesClockWasSetBack) {
    WinChest();
    // The game believes that the chest is ready, but for the service its time isn't over. The
    // press is refused, and the slot counts down again.
    clock.Advance(-std::chrono::hours(10));
    ASSERT_TRUE(game->Press("Home/ChestSlots"));
    game->Step(120);
    EXPECT_TRUE(IsShown("Home/ChestSlots/Slots/First/Opening")) << "the time that is left is told anew";
    // Moves both clocks, so the countdown in the game ends when the service would open the chest
    // too.
    Sleep(std::chrono::hours(10));
    game->Step(120);
    ASSERT_TRUE(game->Press("Home/ChestSlots"));
    EXPECT_TRUE(game->StepUntil([&] { return IsShown("ChestOpening"); }, 600));
}

TEST_F(ShoppingTest, ADeviceWithAWrongClockDoesntForgetHowManyVideosWereSeenToday) {
    const auto seen = []() -> int& { return PlayFabAccount::Instance().TitleData.RewardedAds.MatchesPlayed; };
    // Creates the manager of the videos when there is none, which is the case at the start and
    // after KillGame. That first call says false, so it has to be asked again.
    const auto mayWatch = [] {
        AdvertisementManager* videos = AdvertisementManager::Instance();
        if (videos) return videos->CanWatchRewardedAds();
        SceneObject& house = NewObject("Videos");
        AdvertisementManager& created = house.AddComponent<AdvertisementManager>();
        created.rewardedAdsEnabled = AdvertisementManager::IsTest = true;
        created.houseAdvertisement = &house;
        house.AddComponent<HouseAdvertisement>();
        return false;
    };
    ASSERT_TRUE(game->StepUntil(mayWatch, 600));
    // Three use up what may be watched in a day. It is saved with the service, so the next game
    // gets it from there.
    seen() = 3;
    PlayFabAccount::Instance().TitleData.UpdateUserData();
    game->WaitUntilQuiet();
    KillGame();
    for (int frame = 0; frame < 300; ++frame) {
        game->Step();
        EXPECT_FALSE(mayWatch());
        // Drops the answers that tell the server's time. Without it the game can't know whether
        // the three were seen today, and it must neither allow another video nor start counting
        // anew.
        std::erase_if(line.answers,
            [](const Line::Answer& answer) { return answer.message.Body.find("\"Time\":") != std::string::npos; });
    }
    game->WaitUntilQuiet();
    EXPECT_FALSE(mayWatch());
    EXPECT_EQ(seen(), 3);
    // It is static and would otherwise stay on for the tests that follow.
    AdvertisementManager::IsTest = false;
}

TEST_F(ShoppingTest, ABoughtWelcomePackStaysAndSaysSo) {
    const std::string offers = "Store/Pages/Offers/Content/";
    StoreMenuManager::Instance()->ShowStore("store.sales");
    ASSERT_TRUE(game->StepUntil([&] { return IsShown(offers + "Great") && IsShown(offers + "Small"); }, 600));
    StoreManager::ActiveStore->UpdateDescriptionPopup(
        *StoreManager::Instance()->FindInStores("bundle.pack.welcome.x4"), false);
    game->Step(30);
    ASSERT_TRUE(game->Press("Store/Item/Panel/Buttons"));
    game->Answer(1500);
    // Loads the store anew from the service, so that what is shown next rests on its current list
    // and not on the one from before the purchase.
    StoreManager::Instance()->LoadStore("store.sales", {}, {}, true);  // which doesn't sell it any more
    game->Step(60);
    StoreManager::ActiveStore->Load();
    game->Step(60);
    EXPECT_TRUE(IsShown(offers + "Small/Owned"));
    EXPECT_FALSE(IsShown(offers + "Small/Vorlan"));
    EXPECT_FALSE(IsShown(offers + "Great/Owned"));
    game->menu->Find("Store")->SetActive(false);
    game->Step(2);
    // A new menu has no memory of what was bought in the last one, so there the pack is gone. It
    // says that it is owned just as long as the menu in which it was bought.
    Destroy(game->menu.Get());
    game->Step(2);
    game->OpenMenu();
    StoreMenuManager::Instance()->ShowStore("store.sales");
    game->Step(120);
    EXPECT_FALSE(IsShown(offers + "Small"));
}

TEST_F(ShoppingTest, WithoutOffersThereIsNoPageForThemAndTheGiftLiesAmongTheCoins) {
    // Emptied before the store is first shown, as its pages are laid out by what it sells.
    StoreManager::StoresData.at("store.sales").StoreItems.clear();
    game->menu->Find("Store")->SetActive(true);
    game->Step(60);
    EXPECT_FALSE(IsShown("Store/Pages/Tabs/OffersTab"));
    EXPECT_FALSE(IsShown("Store/Pages/Offers"));
    EXPECT_TRUE(IsShown("Store/Pages/Coins/Content/Gift"));
}

// Whoever owns gear finds it in a store with daily offers, like everybody else, and can buy all that he finds there.
TEST_F(ShoppingTest, AStoreWithDailyOffersShowsWhatTheServiceSells) {
    const auto file = folder / "services/stores.service.json";
    std::string stores = ReadTextFile(file).value();
    const std::string head = R"("DisplayName": "Gear"})";
    ASSERT_NE(stores.find(head), stores.npos);
    // Two positions, each open to the same kinds and rarities, so each day sells two things.
    stores.replace(stores.find(head), head.size(), R"("DisplayName": "Gear", "Metadata": {"Roulation": {"Enabled": true,
        "ItemPositions": [{"Types": ["Head", "Weapon", "Back"], "Rarities": ["Common", "Rare", "Epic"]},
            {"Types": ["Head", "Weapon", "Back"], "Rarities": ["Common", "Rare", "Epic"]}]}}})");
    WriteFile(file, stores);
    // The game goes first, so that no copy of the old store is left when the service comes back.
    // The loop starts a new one for each day.
    game.reset();
    Restart();
    const auto today = [&] {
        StoreMenuManager::Instance()->ShowStore("store.gear");
        game->Step(120);
        std::vector<std::string> items;
        for (const StoreItemWrapper& item : StoreManager::ActiveStore->StoreData.StoreItems)
            items.push_back(item.StoreItem.ItemId);
        return items;
    };
    for (int day = 0; day < 5; ++day) {
        game = std::make_unique<Game>(line, data);
        game->WaitUntilQuiet();
        const std::vector<std::string> sold = today();
        ASSERT_EQ(sold.size(), 2u);
        // A copy, because the store's list may be loaded anew during the purchase. The remainder
        // switches between the two positions: the first on days 0, 2 and 4, the second on days 1
        // and 3.
        const StoreItemWrapper item = *StoreManager::ActiveStore->StoreData.Find(sold[size_t(day) % 2]);
        bool isBought = item.AlreadyBought();
        // What was bought on an earlier day may come up again; it counts as bought and isn't paid
        // for twice.
        if (!isBought)
            StoreManager::Instance()->PurchaseItem({.storeItem = item,
                .currency = "SC",
                .onPurchaseComplete = [&](bool hasSucceeded) { isBought = hasSucceeded; }});
        game->Answer(600);
        EXPECT_TRUE(isBought) << item.StoreItem.ItemId;
        // The purchase must not change the day's offers, or the owner would see other things than
        // the service sells.
        EXPECT_EQ(today(), sold) << "also for whoever has it now";
        game.reset();
        clock.Advance(std::chrono::hours(24));
    }
}

TEST_F(ShoppingTest, SculpturesAreSoldUntilTheirFighterHasAllHisStars) {
    const StoreItemWrapper* sculptures = StoreManager::Instance()->FindInStores("bundle.sculptures.spartacus");
    ASSERT_TRUE(sculptures);
    EXPECT_FALSE(sculptures->AlreadyBought());
    const CharacterConfig& spartacus = *VorlanManager::GetCharacterConfig(sim::Characters::Spartacus);
    // Set in memory without asking the service. The wrapper found above is asked again and has to
    // answer by the stars he has now.
    spartacus.CharacterInstance()->TitleData.CharacterLevel.Stars = spartacus.MaxStars();
    EXPECT_TRUE(sculptures->AlreadyBought());
}

}  // namespace
}  // namespace vorlan
