/*
 * Runs the game with its menu against an accounts service, over a line that can lose answers. Game
 * builds the menu and plays it frame by frame, pressing Continue on the parties that it counts.
 * GrowthTest owns the service's settings, the line and the game, and brings a fighter's page to
 * the screen before each test begins. Truth and TrueData ask the service itself, while Record is
 * what the game believes. What a test changes at the service therefore needs Refresh, or time to
 * play, before the two can be compared.
 */
#pragma once

#include "app/AssetBundleManager.h"
#include "engine/objects/SceneFile.h"
#include "menu/fighters/InventoryUIManager.h"
#include "player/account/GameFixture.h"
#include "player/store/StoreMenu.h"
#include "services/accounts/AccountsFixture.h"
#include "services/accounts/Database.h"
#include "services/accounts/Sql.h"

namespace vorlan {

// A player on his fighter's page, who counts what is celebrated.
struct Game : GameFixture {
    Ref<SceneObject> menu;
    std::map<std::string, int> parties;
    std::map<std::string, int> partyFrames;

    Game(Line& line, const std::filesystem::path& data) : GameFixture(line, data) {
        PlayFabManager::Instance()->Object().AddComponent<AssetBundleManager>();
        // The objects refer to each other by path, so a renamed child must be renamed in the
        // references too. Fighter, Stars and LevelUp all name Stage/Place as their preview.
        menu = engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"},
            {"type": "MenuManager", "sharedScreenManager": "Frame", "mainMenu": "Home", "managers": ["Characters", "Stars"]},
            {"type": "HomePopups", "homeControl": "Home/Fight", "popups": ["Stars", "LevelUp"]}
        ], "children": [
            {"name": "Home", "components": [{"type": "Rectangle", "anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
                {"type": "CanvasGroup"}, {"type": "MenuScreen", "screenConfig": {"canvasGroup": "Home",
                    "history": {"addToHistory": true, "archiveFullHistory": true}}}], "children": [
                {"name": "Fight", "components": [{"type": "Rectangle"}, {"type": "Image"}, {"type": "VorlanButton"}]}]},
            {"template": "menu/Characters", "components": [
                {"type": "InventoryUIManager", "characterInventoryWrapper": "Fighter"}]},
            {"template": "menu/Fighter", "components": [
                {"type": "CharacterInventory", "characterPreview": "Stage/Place", "upgradeScreen": "LevelUp"}]},
            {"template": "menu/Stars", "components": [
                {"type": "CharacterSculpturesManager", "characterPreview": "Stage/Place"}]},
            {"template": "menu/LevelUp", "components": [
                {"type": "CharacterUpgradeScreen", "characterPreviewController": "Stage/Place"}]},
            {"template": "ui/Frame"}, {"template": "menu/Stage"}]})")),
            nullptr);
    }

    // Ten steps make a second, so Play(3) is 30 frames. A party is counted and its Continue
    // pressed once it has been shown for 15 frames in a row, which is 1.5 seconds. If it were
    // still open at frame 30, it would be counted again.
    void Play(int seconds) {
        constexpr int StepsASecond = 10, LongEnough = 15;
        for (int i = 0; i < StepsASecond * seconds; ++i) {
            ++line.frame;
            engine.Step(1.0f / StepsASecond);
            for (const std::string party : {"LevelUp", "Stars/NewStar"}) {
                const bool isShown = menu->Find(party)->IsActive();
                // The count of frames outlives the call, so a party that begins at the end of one
                // Play goes on in the next.
                int& frames = partyFrames[party];
                frames = isShown ? frames + 1 : 0;
                if (frames == 0 || frames % LongEnough != 0) continue;
                ++parties[party];
                menu->Find(party + "/Continue")->GetComponent<Button>()->Click();
            }
        }
    }
};

// The menu's store, with a player who changes as many coins as are missing.
struct Changer : Component, StoreMenu {
    void OnStoreRefreshed() override {}
    void OnItemBought(const StorePurchaseItem&) override {}
    void ShowStoreError(const std::string&) override {}
    void TakeBackStoreError(const std::string&) override {}
    void ShowInsufficientFundsPopup(const CurrencyConfiguration&, int, int) override {}
    void ShowInsufficientFundsConvertPopup(const Ref<SceneObject>& overlay, const CurrencyConfiguration&,
        int coinsMissing, std::function<void(bool)> callback) override {
        // Changes exactly the missing coins without asking the player, and hands on the overlay
        // and the callback of whoever needed them.
        StoreManager::Instance()->ConvertCurrencies(
            StoreManager::CalculateConversionPrice(coinsMissing), overlay, std::move(callback));
    }
};

struct GrowthTest : accounts::AccountsFixture {
    LogCapture log;
    // Declared before the game, which works with it by reference, so that the game is destroyed
    // first.
    GameFixture::Line line{.service = accounts};
    std::unique_ptr<Game> game;
    CharacterConfig* fighter = nullptr;

    GrowthTest() {
        std::filesystem::create_directories(folder / "game");
        // Must be set before Restart, so that the service starts with it.
        settings.IsForOnePlayer = true;
        Restart();
        game = std::make_unique<Game>(line, folder / "game");
        game->WaitUntilQuiet();
        fighter = VorlanManager::GetCharacterConfig(sim::Characters::Spartacus);
        InventoryUIManager::Instance()->ShowOwn(*fighter);
        game->Play(1);
    }

    // Logs in as the same device, but directly at the service and not over the line, so it also
    // works while answers are lost.
    Player Truth() const { return Player::LogIn(*accounts, PlayFabManager::Client().DeviceUniqueIdentifier); }
    CharacterTitleData TrueData() const {
        return CharacterTitleData::FromCharacterDataResult(
            Truth().Call(accounts::GetCharacterDataRequest{Record().CharacterResult->CharacterId, Truth().Id}));
    }
    // Needs a fighter whom the player owns, since the instance is dereferenced unchecked.
    CharacterResultWrapper& Record() const { return *fighter->CharacterInstance(); }
    static void Train(const CharacterConfig& who) {  // enough for his next level
        // The experience is added to a copy, which is then sent. The tests call Refresh
        // afterwards, so that the game reads the outcome.
        CharacterTitleData learned = who.CharacterInstance()->TitleData;
        learned.CharacterLevel.TotalExperience += 1000;
        learned.UpdateProfileData({}, {}, true);
    }
    void Refresh() {
        PlayFabManager::Instance()->UpdateBelongings();
        game->Play(3);
    }
    CharacterConfig& Join(sim::Characters other) {
        CharacterConfig& joined = *VorlanManager::GetCharacterConfig(other);
        Truth().Function<accounts::GrantCharacterFromTutorialResult>(
            "GrantCharacterFromTutorial", accounts::GrantCharacterFromTutorialRequest{{}, joined.itemId, "main"});
        Refresh();
        return joined;
    }
    // Goes by way of the home screen, so that the page is really left before it opens for the
    // other fighter.
    void TurnTo(CharacterConfig& other) {
        MenuManager::Instance()->SlideTo(MenuManager::Instance()->mainMenu->Object());
        game->Play(1);
        InventoryUIManager::Instance()->ShowOwn(other);
        game->Play(1);
    }
    void Find(const std::string& itemId, int amount) {
        // Has to be read first, because the log-in needs the service that the next line lets go.
        // The item is then written into the database while the service is down.
        const std::string player = Truth().Id;
        accounts.reset();
        accounts::Database(settings.Database).Write([&](accounts::Sql& sql) {
            sql.Do("INSERT INTO item VALUES (:1, :2, :3, :4)", player, "found " + itemId, itemId, amount);
            return true;
        });
        Restart();
    }
    // The service does what it is asked for, and nobody hears of it for so long.
    void LoseAnswers(int seconds) {
        line.losesAnswers = true;
        game->Play(seconds);
        line.losesAnswers = false;
        // A minute with a working line, in which the game can find out what was done meanwhile.
        game->Play(60);
    }
};

}  // namespace vorlan
