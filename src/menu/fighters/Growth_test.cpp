/*
 * Checks what the player sees, pays and gets when levels, stars, talents and store prices change,
 * often while the service's answers are lost or late. The tests press what a player would press,
 * let the game play, and compare what the service holds with what the game believes. Parties are
 * counted while Play runs, so an expected party needs enough seconds after its cause. Where a test
 * loops over cases, they share one game and one account, so the expected levels, stars and parties
 * build on the round before.
 */
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/CharacterInventoryConfigPanel.h"
#include "menu/fighters/CharacterLevelElement.h"
#include "menu/fighters/CharacterPanels.h"
#include "menu/fighters/CharacterSculpturesManager.h"
#include "menu/fighters/GrowthFixture.h"
#include "menu/fighters/TalentTreeManager.h"
#include "menu/store/FundsPopups.h"
#include "menu/store/StoreCatalogItem.h"
#include "ui/SharedScreenManager.h"
#include "ui/TabContainer.h"

namespace vorlan {
namespace {

// One level is bought in each round, while answers are lost for 12, 35 and 120 seconds. The level
// must rise by one and its price be paid once, however often the game had to ask. After the
// longest silence the level still arrives, but without a party.
TEST_F(GrowthTest, LevelsArePaidOnceAndCelebratedWhenTheirAnswersAreLost) {
    int level = 1, parties = 0;
    for (const auto& [silence, isCelebrated] : {std::pair(12, true), {35, true}, {120, false}}) {
        Train(*fighter);
        Refresh();
        ASSERT_TRUE(Record().TitleData.CharacterLevel.CanLevelUp());
        // Both are read before the purchase, since afterwards the record's price would be that of
        // the following level.
        const int coins = Truth().Balance("SC"), price = int(Record().TitleData.CharacterLevel.LevelUpConfig()->Price);
        CharacterInventory::Instance()->LevelUpCharacter();
        LoseAnswers(silence);
        EXPECT_EQ(TrueData().CharacterLevel.Level, ++level) << silence;
        EXPECT_EQ(Record().TitleData.CharacterLevel.Level, level) << silence;
        EXPECT_EQ(Truth().Balance("SC"), coins - price);
        EXPECT_EQ(PlayFabAccount::Instance().SilverCoins(), coins - price);
        // Adds one or nothing, so the expected totals are 1, 2 and 2.
        EXPECT_EQ(game->parties["LevelUp"], parties += isCelebrated) << silence;
    }
}

// After a log-in.
TEST_F(GrowthTest, WhatTheLastPlayersFighterHadLearnedIsntSaidOfTheNextOnes) {
    // A level element of its own, outside the menu, so that only the two calls below change its
    // mark.
    SceneObject& growth = game->engine.Adopt(ReadObjectTree(ParseJson("growth", R"({"name": "Growth", "components": [
        {"type": "CharacterLevelElement", "upgradableMark": "Growth/NextLevel"}], "children": [{"name": "NextLevel"}]})")),
        nullptr);
    auto& shown = *growth.GetComponent<CharacterLevelElement>();
    Train(*fighter);
    Refresh();
    shown.RetrieveAndUpdateUsingCharacter(*fighter);
    EXPECT_TRUE(growth.Find("NextLevel")->IsActive());
    // Takes away the player's characters while the config stays the same. The second update finds
    // no record behind it and has to hide the mark, not leave it as it was.
    PlayFabAccount::Instance().CharacterInfo().SetCharacters({});
    shown.RetrieveAndUpdateUsingCharacter(*fighter);
    EXPECT_FALSE(growth.Find("NextLevel")->IsActive());
}

// An empty Balance means that the coins aren't known yet, which differs from having none. The
// purchase must go to the service, which knows the true amount, and end at level 2 instead of
// stopping at a popup for missing coins.
TEST_F(GrowthTest, NobodyIsAskedForCoinsBeforeHisOwnHaveCome) {
    Train(*fighter);
    Refresh();
    PlayFabAccount::Instance().Balance.reset();
    CharacterInventory::Instance()->LevelUpCharacter();
    game->Play(3);
    EXPECT_EQ(TrueData().CharacterLevel.Level, 2);
}

// A fighter starts with one star, so the rounds end with 2, 3 and 4 stars and with 1, 2 and 3
// parties. The silence of 0 seconds is the plain case. CheckCharactersForce lets the party come
// although the fighter's page is open.
TEST_F(GrowthTest, StarsAreCelebratedOnceWhenTheirAnswersAreLost) {
    int stars = Record().TitleData.CharacterLevel.Stars;
    for (int silence : {0, 12, 35}) {
        // The price is asked anew in each round, as it grows with the stars. Giving just that many
        // lets the last check of the round show that all of them were spent, and once.
        Find(fighter->SculptureItemId(), fighter->SculptureLevelUpPriceConfig()->SculpturesRequired);
        Refresh();
        CharacterSculpturesManager::Instance()->CheckCharactersForce({fighter}, {});
        LoseAnswers(silence);
        EXPECT_EQ(TrueData().CharacterLevel.Stars, ++stars) << silence;
        EXPECT_EQ(Record().TitleData.CharacterLevel.Stars, stars) << silence;
        EXPECT_EQ(game->parties["Stars/NewStar"], stars - 1) << silence;
        EXPECT_EQ(Truth().Amount(fighter->SculptureItemId()), 0);
    }
}

// The check starts at home, and the player leaves before the game hears of the star. The service
// has given it by then, yet for a whole minute on the fighter's page no party may open. It comes
// once he is home again, where ten seconds are enough to show it and press Continue.
TEST_F(GrowthTest, AStarIsCelebratedOnceThePlayerIsHome) {
    Find(fighter->SculptureItemId(), fighter->SculptureLevelUpPriceConfig()->SculpturesRequired);
    Refresh();
    SceneObject& home = MenuManager::Instance()->mainMenu->Object();
    home.SetActive(true);
    game->Play(1);
    line.losesAnswers = true;
    CharacterSculpturesManager::Instance()->CheckCharacters({fighter}, {});
    game->Play(2);
    InventoryUIManager::Instance()->OnShowSelectedCharacterInventory();  // he doesn't wait for it
    line.losesAnswers = false;
    game->Play(60);
    EXPECT_EQ(TrueData().CharacterLevel.Stars, 2);
    EXPECT_EQ(game->parties["Stars/NewStar"], 0);
    home.SetActive(true);
    game->Play(10);
    EXPECT_EQ(game->parties["Stars/NewStar"], 1);
}

// The star is given while the fighter's page is open, so its party is still due when the game
// ends. The next start must make up for it from what was kept in the game's folder, and the start
// after that must not repeat it. Each new Game counts from zero, hence 1 and then 0.
TEST_F(GrowthTest, AStarWaitsForThePlayerWhenTheGameDies) {
    Find(fighter->SculptureItemId(), fighter->SculptureLevelUpPriceConfig()->SculpturesRequired);
    Refresh();
    CharacterSculpturesManager::Instance()->CheckCharacters({fighter}, {});
    game->Play(2);
    ASSERT_EQ(TrueData().CharacterLevel.Stars, 2);
    for (int parties : {1, 0}) {
        // The old game has to be gone before the new one is built. A plain assignment would build
        // the new one first, and both would exist at once.
        game.reset();
        // Answers meant for the game that has ended must not reach the new one.
        line.answers.clear();
        game = std::make_unique<Game>(line, folder / "game");
        game->Play(20);
        EXPECT_EQ(game->parties["Stars/NewStar"], parties);
    }
}

TEST_F(GrowthTest, AStarLeadsToTheTalentsThatItBrings) {
    Find(fighter->SculptureItemId(), fighter->SculptureLevelUpPriceConfig()->SculpturesRequired);
    Refresh();
    MenuManager::Instance()->mainMenu->Object().SetActive(true);
    CharacterSculpturesManager::Instance()->CheckCharactersForce({fighter}, {});
    Selectable& toTalents = *game->menu->Find("Stars/NewStar/ToTalents")->GetComponent<Selectable>();
    // Steps by hand, since Play would press Continue after 15 frames and close the party before
    // its other button could be used. The loop gives up after 1200 steps, so a button that never
    // comes can't hang the test.
    for (int i = 0; i < 60 * 20 && !toTalents.IsActiveAndEnabled(); ++i) game->Step();
    dynamic_cast<Button&>(toTalents).Click();
    game->Play(1);
    EXPECT_EQ(MenuScreen::Current(), CharacterInventory::Instance()->Object().GetComponent<MenuScreen>());
    EXPECT_TRUE(CharacterInventory::Instance()->talentTreeButton->isOn);
}

// However far somebody who looks for due stars has come when a chest begins to open.
TEST_F(GrowthTest, StarsWaitUntilThePlayerHasSeenWhatIsInAChest) {
    CharacterSculpturesManager& stars = *CharacterSculpturesManager::Instance();
    Preferences& device = Preferences::Current();
    // Each pair begins and ends the wait for a chest: first by the flag in the manager, then by
    // the entry that the device keeps. Either one alone has to hold back the stars.
    const std::pair<std::function<void()>, std::function<void()>> chests[] = {
        {[&] { stars.waitsForChest = true; }, [&] { stars.waitsForChest = false; }},
        {[&] { device.SetString(stars.UnseenChest, "{}"); }, [&] { device.DeleteKey(stars.UnseenChest); }}};
    int reached = 1;
    for (const auto& [begin, end] : chests) {
        for (int framesBefore : {0, 7}) {
            const int needed = fighter->SculptureLevelUpPriceConfig()->SculpturesRequired;
            // Twenty entries for Thor come before the fighter, which makes the check long enough
            // for a chest to begin in the middle of it, 7 frames after its start, as well as at
            // once.
            std::vector<CharacterConfig*> looked(20, VorlanManager::GetCharacterConfig(sim::Characters::Thor));
            looked.push_back(fighter);
            stars.CheckCharactersForce(looked, {});
            game->Step(framesBefore);
            begin();
            Find(fighter->SculptureItemId(), needed);
            Refresh();
            // The sculptures are there and three seconds have passed, but while the chest is
            // unseen there may be neither a new star nor a sculpture spent. Once it has ended, the
            // check that is already running must give the star without being called again.
            EXPECT_EQ(TrueData().CharacterLevel.Stars, reached) << framesBefore;
            EXPECT_EQ(Truth().Amount(fighter->SculptureItemId()), needed);
            end();
            game->Play(20);
            EXPECT_EQ(TrueData().CharacterLevel.Stars, ++reached) << framesBefore;
            EXPECT_EQ(game->parties["Stars/NewStar"], reached - 1);
        }
    }
}

// He has one star, the second costs 10 sculptures and the third 20. Of the 20 found, 10 fill the
// second star and the other 10 are half of the third, which gives 1, 1 and 0.5. No check for due
// stars is started here, so nothing is spent.
TEST_F(GrowthTest, SculpturesBeyondTheNextStarFillTheOneAfterItByItsOwnPrice) {
    ASSERT_EQ(Record().TitleData.CharacterLevel.Stars, 1);
    Find(fighter->SculptureItemId(), 20);  // of 10 and 20
    Refresh();
    std::vector<float> fills;
    for (const CharacterLevelStarElement* star :
        game->menu->Find("Fighter")->GetComponentsInChildren<CharacterLevelStarElement>())
        fills.push_back(star->starImage->fillAmount);
    EXPECT_EQ(fills, (std::vector<float>{1, 1, 0.5f}));
}

// Thor isn't owned yet, and his first sculptures win him. The list of all fighters is open the
// whole time, so its count has to go from 1/4 to 2/4 without being opened again.
TEST_F(GrowthTest, AFighterWonWithSculpturesIsCountedAtOnce) {
    CharacterConfig* thor = VorlanManager::GetCharacterConfig(sim::Characters::Thor);
    InventoryUIManager::Instance()->ShowAllFighters();
    game->Play(1);
    const auto count = [&] { return game->menu->Find("Characters/Count")->GetComponent<Label>()->text; };
    ASSERT_EQ(count(), "1/4");
    Find(thor->SculptureItemId(), 10);
    Refresh();
    CharacterSculpturesManager::Instance()->CheckCharactersForce({thor}, {});
    game->Play(20);
    ASSERT_EQ(game->parties["Stars/NewStar"], 1);
    EXPECT_EQ(count(), "2/4");
}

// Three fighters get enough sculptures for several stars each. More than 3 parties means that at
// least one of them was celebrated repeatedly, so the check doesn't stop at one star per fighter.
TEST_F(GrowthTest, EverythingThatIsDueAtOneStartIsCelebratedInTurn) {
    for (const CharacterConfig* each : {fighter, VorlanManager::GetCharacterConfig(sim::Characters::Thor),
             VorlanManager::GetCharacterConfig(sim::Characters::Cupid)})
        Find(each->SculptureItemId(), 100);
    // Even with sculptures left over, the stars may not pass this limit.
    const int stars = fighter->MaxStars();
    Refresh();
    MenuManager::Instance()->mainMenu->Object().SetActive(true);
    CharacterSculpturesManager::Instance()->CheckCharacters(VorlanManager::EnabledCharacters(), {});
    game->Play(90);
    EXPECT_GT(game->parties["Stars/NewStar"], 3);
    EXPECT_GT(TrueData().CharacterLevel.Stars, 1);
    EXPECT_LE(TrueData().CharacterLevel.Stars, stars);
    // After the last party the player must be back in the main menu, with nothing left open over
    // it.
    EXPECT_TRUE(MenuManager::Instance()->InMainMenu());
}

// The panel shows goods from two stores that arrive one after the other. The late one must add its
// own tiles and leave alone those already there, with the choice made on them.
TEST_F(GrowthTest, WhatIsTriedOnStaysTheChoiceWhenAnotherStoreComesLate) {
    const auto load = [&](const char* store) {
        StoreManager::Instance()->LoadStore(store, {}, {}, true);
        game->Play(1);
    };
    const SceneObject& look = game->menu->GetComponentInChildren<CharacterInventoryConfigPanel>()->Object();
    load("store.gear");
    auto* banner = look.Find("Gear/Back/Row/Tiles/gear.back.banner")->GetComponent<InventoryCatalogItem>();
    banner->OnItemClick();
    // Shows that the skin really comes with the second store. Otherwise finding it later would
    // prove nothing.
    EXPECT_EQ(look.Find("Skins/Row/skin.spartacus.1"), nullptr);
    load("store.looks");
    EXPECT_NE(look.Find("Skins/Row/skin.spartacus.1"), nullptr);
    // It must be the same object and not a new tile of the same name. This is an ASSERT because
    // the next line uses the old pointer, which a rebuilt tile would leave dangling.
    ASSERT_EQ(look.Find("Gear/Back/Row/Tiles/gear.back.banner"), &banner->Object());
    EXPECT_TRUE(banner->buyWrapper->IsActive());
}

// The popup shows a skin from the looks store, whose prices then change, while the news that
// reaches the page is about the gear store. The popup has to stay open and hold the new price of
// 4321 all the same.
TEST_F(GrowthTest, APriceThatHasChangedStandsInThePopupOfTheFightersPage) {
    for (const char* store : {"store.gear", "store.looks"}) {
        StoreManager::Instance()->LoadStore(store, {}, {}, true);
        game->Play(1);
    }
    StoreData& looks = StoreManager::StoresData["store.looks"];
    const CharacterInventory& page = *CharacterInventory::Instance();
    page.storeManager->UpdateDescriptionPopup(*looks.Find("skin.spartacus.1"), false);
    for (StoreItemWrapper& item : looks.StoreItems) item.StoreItem.VirtualCurrencyPrices["SC"] = 4321;
    page.storeManager->OnStoreDataRetrieved(StoreManager::StoresData["store.gear"]);
    const auto& popup = page.storeManager->storeConfig.itemDescriptionPopup;
    ASSERT_TRUE(popup->Object().IsActive());
    EXPECT_EQ(popup->StoreItem->StoreItem.VirtualCurrencyPrices.at("SC"), 4321u);
}

// Compares the strength with the talents picked on the page and the strength that counts in
// matches. Picking raises the first and leaves both the second and the service untouched; applying
// makes them equal, even if the answers are lost for 35 seconds. The ready button is hidden as
// long as a choice isn't applied.
TEST_F(GrowthTest, TalentsCountOnceTheyAreApplied) {
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    const TalentTreeNodeDrawer& fists = *talents.FindNode("attack.fists");
    const auto chosen = [&] { return StrengthOf(*fighter, fists.Group(), talents.PlayerAttributes()); };
    const auto inMatches = [&] { return StrengthOf(*fighter, fists.Group(), fighter->GetPlayerAttributes(false)); };
    const int before = inMatches();
    talents.ClaimNode(fists);
    game->Play(1);
    EXPECT_GT(chosen(), before);
    EXPECT_EQ(inMatches(), before);
    EXPECT_EQ(TrueData().TalentTree.GetClaimedCount(fists.Guid), 0);
    EXPECT_FALSE(talents.readyButton->Object().IsActive());
    talents.OnApply();
    LoseAnswers(35);
    EXPECT_EQ(TrueData().TalentTree.GetClaimedCount(fists.Guid), 1);
    EXPECT_EQ(inMatches(), chosen());
    EXPECT_FALSE(talents.Choice().HasChanges());
    EXPECT_FALSE(talents.errorPanel->IsActive());
    EXPECT_TRUE(talents.readyButton->Object().IsActive());
    EXPECT_TRUE(CharacterInventory::Instance()->IsActiveAndEnabled());
}

// The service makes a change, no word of it comes for minutes, and the player presses once more.
TEST_F(GrowthTest, WhoeverHearsNothingReadsThatNobodyKnowsAndPaysOnce) {
    CharacterInventory& page = *CharacterInventory::Instance();
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    const TalentTreeNodeDrawer& fists = *talents.FindNode("attack.fists");
    Train(*fighter);
    ChangeDatabase("UPDATE balance SET amount = 3000");
    Refresh();
    const int price = int(Record().TitleData.CharacterLevel.LevelUpConfig()->Price);
    // The order matters: the reset needs the talents that the first change has claimed. The 3000
    // coins are there for the 1000 of the reset and the price of the level.
    struct {
        std::string change;
        std::function<void()> press;
        int price;
        std::function<bool()> isMade;
    } const changes[] = {
        {"talents", [&] { talents.ClaimNode(fists), talents.OnApply(); }, 0,
            [&] { return TrueData().TalentTree.GetClaimedCount(fists.Guid) == 1; }},
        {"reset", [&] { talents.OnResetTalentTree(); }, 1000,
            [&] { return !TrueData().TalentTree.HasAnyClaimedNode(); }},
        {"level", [&] { page.LevelUpCharacter(); }, price, [&] { return TrueData().CharacterLevel.Level == 2; }},
    };
    for (const auto& [change, press, cost, isMade] : changes) {
        const int coins = Truth().Balance("SC");
        line.losesAnswers = true;
        // The first press already makes the change at the service. The second must end in the same
        // popup, named after the change as in menu.fighter.unanswered.reset, and not in an error.
        for (int times = 0; times < 2; ++times) {
            press();
            game->Play(120);
            EXPECT_FALSE(talents.errorPanel->IsActive()) << change;
            EXPECT_TRUE(page.unansweredPopup->IsActive()) << change;
            EXPECT_EQ(page.unansweredText->key, "menu.fighter.unanswered." + change);
            page.unansweredPopup->SetActive(false);
        }
        line.losesAnswers = false;
        press();  // before the game has read how things stand
        game->Play(60);
        EXPECT_TRUE(isMade()) << change;
        // Three presses in all, yet the coins fall by one price: by nothing for the talents, 1000
        // for the reset and the level's own price for the last.
        EXPECT_EQ(Truth().Balance("SC"), coins - cost) << change;
        EXPECT_EQ(PlayFabAccount::Instance().SilverCoins(), coins - cost) << change;
        EXPECT_FALSE(talents.errorPanel->IsActive() || page.unansweredPopup->IsActive()) << change;
    }
    EXPECT_EQ(game->parties["LevelUp"], 1);
}

// The first reset was done though nobody heard of it, and at another device he has learned something since.
TEST_F(GrowthTest, WhoeverStartsOverOnceMoreLosesWhatHeHasLearnedMeanwhile) {
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    ChangeDatabase("UPDATE balance SET amount = 3000");
    CharacterTitleData learned = TrueData();
    learned.TalentTree.ClaimedNodes = {{.Guid = "attack.fists", .TotalUnlockedCount = 1}};
    learned.UpdateProfileData({}, {}, true);
    Refresh();
    line.losesAnswers = true;
    talents.OnResetTalentTree();
    game->Play(120);
    // Sends the same learned talents again, after the service has already reset them. This stands
    // for the other device.
    Truth().Call(accounts::UpdateCharacterDataRequest{learned.CharacterId, learned.ToRawData()});
    line.losesAnswers = false;
    game->Play(60);
    ASSERT_TRUE(Record().TitleData.TalentTree.HasAnyClaimedNode());
    // The player now sees talents, so this press is a new wish and not the old one repeated. It is
    // done and paid for again, which leaves 3000 - 2 * 1000 = 1000 coins.
    talents.OnResetTalentTree();
    game->Play(10);
    EXPECT_FALSE(TrueData().TalentTree.HasAnyClaimedNode());
    EXPECT_EQ(Truth().Balance("SC"), 1000);
}

// At another device he has reached it already, and earned enough for the one after it.
TEST_F(GrowthTest, NobodyPaysForALevelThatHeDoesntSee) {
    Train(*fighter);
    ChangeDatabase("UPDATE balance SET amount = 3000");
    Refresh();
    const std::string id = Record().CharacterResult->CharacterId;
    // Raises the level directly at the service, so the game still believes in level 1. The coins
    // are counted only after this has been paid.
    Truth().Function<accounts::CharacterLevelUpResult>(
        "CharacterLevelUp", accounts::CharacterLevelUpRequest{{}, id, {}});
    CharacterTitleData learned = TrueData();
    learned.CharacterLevel.TotalExperience += 1000;
    Truth().Call(accounts::UpdateCharacterDataRequest{id, learned.ToRawData()});
    const int coins = Truth().Balance("SC");
    // The first press asks for level 2, which he already has: it costs nothing and only brings the
    // game up to date. The second asks for level 3 and is paid.
    for (int level : {2, 3}) {
        CharacterInventory::Instance()->LevelUpCharacter();
        game->Play(3);
        EXPECT_EQ(TrueData().CharacterLevel.Level, level);
        EXPECT_EQ(Record().TitleData.CharacterLevel.Level, level) << "he sees it now";
        // Compares two truths, so the coins must be unchanged in the first round and changed in
        // the second.
        EXPECT_EQ(Truth().Balance("SC") == coins, level == 2);
    }
}

// Each change is begun for one fighter without an answer, and then the page turns to Thor. The
// load mask, the popups and the late answer belong to the first fighter and may not touch Thor's
// page, above all not the talent picked there in the meantime.
TEST_F(GrowthTest, AnswersThatComeLateLeaveOtherFightersAlone) {
    CharacterInventory& page = *CharacterInventory::Instance();
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    CharacterConfig& thor = Join(sim::Characters::Thor);
    Train(*fighter);
    ChangeDatabase("UPDATE balance SET amount = 3000");
    Refresh();
    const auto claim = [&] { talents.ClaimNode(*talents.FindNode("attack.fists")); };
    const std::function<void()> changes[] = {
        [&] { page.LevelUpCharacter(); }, [&] { claim(), talents.OnApply(); }, [&] { talents.OnResetTalentTree(); }};
    for (const auto& press : changes) {
        TurnTo(*fighter);
        line.losesAnswers = true;
        press();
        EXPECT_TRUE(page.levelUpLoadMask->IsActive());
        TurnTo(thor);
        EXPECT_FALSE(page.levelUpLoadMask->IsActive());
        claim();
        game->Play(120);
        EXPECT_FALSE(page.unansweredPopup->IsActive() || talents.errorPanel->IsActive());
        line.losesAnswers = false;
        game->Play(60);
        EXPECT_TRUE(talents.Choice().HasChanges()) << "what he has chosen meanwhile";
    }
    // All three changes did reach the fighter they were meant for: he has his level, and the
    // talent applied in the second round was reset in the third.
    EXPECT_EQ(Record().TitleData.CharacterLevel.Level, 2);
    EXPECT_FALSE(Record().TitleData.TalentTree.HasAnyClaimedNode());
}

// With no silver the level needs a conversion first, and its answer is lost while the page turns
// to Thor, who could rise as well. When the conversion is done, the waiting purchase must not go
// through for the fighter who is now on the page.
TEST_F(GrowthTest, CoinsThatWereChangedForOneFighterPayForNoOther) {
    game->menu->AddComponent<Changer>();
    StoreManager::Instance()->currencyConfig = {{.code = "SC"}, {.code = "QC", .premium = true}};
    CharacterConfig& thor = Join(sim::Characters::Thor);
    for (const CharacterConfig* each : {fighter, &thor}) Train(*each);
    // Leaves no silver and 100 of the other currency, so that the coins have to be changed.
    ChangeDatabase("UPDATE balance SET amount = CASE code WHEN 'SC' THEN 0 ELSE 100 END");
    Refresh();
    line.losesAnswers = true;
    CharacterInventory::Instance()->LevelUpCharacter();
    TurnTo(thor);
    line.losesAnswers = false;
    game->Play(30);
    EXPECT_EQ(thor.CharacterInstance()->TitleData.CharacterLevel.Level, 1);
    // The changed silver is still there, so nobody's level was paid with it.
    EXPECT_EQ(Truth().Balance("SC"), 100);
}

// Whichever button leads away.
TEST_F(GrowthTest, WhoeverLeavesWithoutApplyingHasAllHisPointsAgain) {
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    const TalentTreeNodeDrawer& fists = *talents.FindNode("attack.fists");
    const int silver = Truth().Balance("SC"), points = fighter->TalentTreeTokensLeft();
    CharacterInventory& page = *CharacterInventory::Instance();
    // Back and the list of all fighters are the two ways out. Both must first open the question
    // and keep the page, and leave only when it is approved. The second round claims the same
    // talent again, which works because the first choice was dropped.
    const std::function<void()> ways[] = {[] { SharedScreenManager::Instance()->OnBackClicked(); },
        [] { InventoryUIManager::Instance()->ShowAllFighters(); }};
    for (const auto& leave : ways) {
        talents.ClaimNode(fists);
        page.ShowTalents();
        leave();
        game->Play(1);
        EXPECT_TRUE(page.IsActiveAndEnabled());
        ASSERT_TRUE(talents.backButtonPopup->IsActive());
        talents.OnBackApproved();
        game->Play(1);
        EXPECT_FALSE(page.IsActiveAndEnabled());
        InventoryUIManager::Instance()->ShowOwn(*fighter);
        game->Play(1);
        EXPECT_EQ(talents.Choice().TokensLeft(), points);
        EXPECT_FALSE(talents.Choice().HasChanges());
    }
    EXPECT_EQ(Truth().Balance("SC"), silver);
}

// No frame is played between applying and turning back, so the answer is still on its way when the
// question opens. Once it arrives there is nothing left to ask: the question closes by itself and
// the page is left with the talents kept.
TEST_F(GrowthTest, WhoeverTurnsBackWhileHisTalentsAreAppliedLeavesWithThem) {
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    talents.ClaimNode(*talents.FindNode("attack.fists"));
    talents.OnApply();
    SharedScreenManager::Instance()->OnBackClicked();
    EXPECT_TRUE(talents.backButtonPopup->IsActive());
    game->Play(2);
    EXPECT_FALSE(talents.backButtonPopup->IsActive());
    EXPECT_FALSE(CharacterInventory::Instance()->IsActiveAndEnabled());
    EXPECT_EQ(TrueData().TalentTree.GetClaimedCount("attack.fists"), 1);
}

// Then the service's answer comes while the question still fades. It may have been asked before that.
struct LeavingTest : GrowthTest, testing::WithParamInterface<bool> {};

TEST_P(LeavingTest, WhoeverAppliesHisTalentsWhenHeIsAskedLeavesWithThem) {
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    talents.ClaimNode(*talents.FindNode("attack.fists"));
    const bool areBeingApplied = GetParam();
    if (areBeingApplied) talents.OnApply();
    SharedScreenManager::Instance()->OnBackClicked();
    // Only the case that isn't applying yet may wait for the question to appear. In the other, a
    // second of play would let the answer come before the click below.
    if (!areBeingApplied) game->Play(1);
    talents.backButtonPopup->Find("Panel/Buttons/Apply")->GetComponent<Button>()->Click();
    game->Play(2);
    EXPECT_FALSE(CharacterInventory::Instance()->IsActiveAndEnabled());
    // Exactly 1 also where the talents were already being applied, so the second Apply doesn't
    // claim them twice.
    EXPECT_EQ(TrueData().TalentTree.GetClaimedCount("attack.fists"), 1);
}

// Bool runs the test with false and with true, so both moments of applying are covered.
INSTANTIATE_TEST_SUITE_P(, LeavingTest, testing::Bool());

// A new fighter has one point to spend, so the tab has its sign and the number 1, and coming from
// home opens the talents. Once the point is spent, the sign goes and the same way leads to his
// look.
TEST_F(GrowthTest, HomeLeadsToTheTalentsWhileOneCanBeLearned) {
    CharacterInventory& page = *CharacterInventory::Instance();
    const SceneObject& sign = *page.talentTreeButton->unread.unreadIcon;
    EXPECT_TRUE(sign.IsActive());
    EXPECT_EQ(TalentTreeManager::Instance()->pointsOnTab->text, "1");
    const auto comeFromHome = [this] {
        MenuManager::Instance()->SlideTo(MenuManager::Instance()->mainMenu->Object());
        game->Play(1);
        InventoryUIManager::Instance()->OnShowSelectedCharacterInventory();
    };
    comeFromHome();
    EXPECT_TRUE(page.talentTreeButton->isOn);
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    talents.ClaimNode(*talents.FindNode("attack.fists"));
    talents.OnApply();
    game->Play(1);
    comeFromHome();
    EXPECT_FALSE(sign.IsActive());
    EXPECT_TRUE(page.lookButton->isOn);
}

// Hides and shows the page while the talents are chosen. It has to open with the look again, and
// the talents' container must be off too, or two tabs would be shown at once.
TEST_F(GrowthTest, ThePageBeginsWithOneTabWhateverWasLookedAtLast) {
    CharacterInventory& page = *CharacterInventory::Instance();
    page.talentTreeButton->SetIsOn(true);
    for (bool isShown : {false, true}) page.Object().SetActive(isShown);
    EXPECT_TRUE(page.lookButton->isOn);
    EXPECT_FALSE(page.talentTreeButton->isOn);
    EXPECT_FALSE(page.talentTreeButton->linkedContainer->Object().IsActive());
}

}  // namespace
}  // namespace vorlan
