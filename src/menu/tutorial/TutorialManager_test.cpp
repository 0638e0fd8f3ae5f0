/*
 * Plays the tutorial's steps against the fixture's accounts, over a line that can be slowed or
 * cut, and checks what is paid, unlocked and remembered. Start builds a game in the same folder
 * each time, so a second call is a restart that finds the progress of the first. Deeds reach the
 * manager through Do or through the store's purchase event. Coins are compared only after
 * WaitUntilQuiet, since the payment has to travel to the accounts and back.
 */
#include "menu/tutorial/TutorialManager.h"

#include "menu/tutorial/PlayFabDataManager.h"
#include "player/account/GameFixture.h"
#include "player/store/StoreManager.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

// A first hour of two steps, the second behind a helper screen.
struct TutorialTest : accounts::AccountsFixture {
    static constexpr int ForChest = 30, ForLevel = 20;
    accounts::LossyLine line{.service = accounts};
    std::unique_ptr<GameFixture> game;
    Ref<SceneObject> help;

    TutorialTest() {
        std::filesystem::create_directories(folder / "game");
        Start();
        game->WaitUntilQuiet();
    }

    void Start() {
        // The old game has to go first. A plain assignment would build the new one while the old
        // one still used the same folder.
        game.reset();
        game = std::make_unique<GameFixture>(line, folder / "game");
        help = &NewObject("Help");
        // Hidden from the start, so that a visible help screen means that the manager has shown
        // it.
        help->SetActive(false);
        SceneObject& object = NewObject("Tutorial");
        object.AddComponent<PlayFabDataManager>();
        object.AddComponent<TutorialManager>().tutorials = {
            {nullptr, &AddStep(1, TutorialUIStepResult::OpenChest, ForChest)},
            {help, &AddStep(2, TutorialUIStepResult::LevelUpCharacter, ForLevel)}};
        game->Step(10);
    }
    TutorialUI& AddStep(float sequence, TutorialUIStepResult result, int coins) const {
        auto step = std::make_unique<TutorialUI>();
        step->stepSequence = sequence;
        step->result = result;
        step->silverCoinsOnComplete = coins;
        return game->engine.assets.Add("step " + std::to_string(int(sequence)), std::move(step));
    }
    static void Do(TutorialUIStepResult deed) { TutorialManager::Instance()->CheckTutorialStepExecuted(deed); }
};

TEST_F(TutorialTest, EachStepCountsOnceAndTheNextWaitsUntilItsHelpIsRead) {
    const int before = PlayFabAccount::Instance().SilverCoins();
    // The second press must not pay again: 30 coins are expected below, not 60.
    for (int press = 0; press < 2; ++press) Do(TutorialUIStepResult::OpenChest);
    Do(TutorialUIStepResult::LevelUpCharacter);  // nobody has asked for it yet
    game->Step(10);
    EXPECT_TRUE(help->IsActive());
    EXPECT_EQ(TutorialProgress::TutorialStepIndex(), 1);
    game->WaitUntilQuiet();
    EXPECT_EQ(PlayFabAccount::Instance().SilverCoins(), before + ForChest);

    Start();  // after a crash it goes on there
    game->WaitUntilQuiet();
    ASSERT_TRUE(help->IsActive());
    // Hiding the screen counts as having read it. Until then a level-up would be ignored, like the
    // one above.
    help->SetActive(false);
    game->Step(10);
    EXPECT_TRUE(TutorialProgress::TutorialActive);
    // The first press ends the last step and the tutorial with it, so the second must add nothing
    // to the 30 + 20 coins and the reward for all.
    for (int press = 0; press < 2; ++press) Do(TutorialUIStepResult::LevelUpCharacter);
    EXPECT_FALSE(TutorialProgress::TutorialActive);
    EXPECT_TRUE(TutorialProgress::TutorialCompleted.Get());
    game->WaitUntilQuiet();
    const int forAll = TutorialManager::Instance()->silverCoinsOnCompleted;
    EXPECT_EQ(PlayFabAccount::Instance().SilverCoins(), before + ForChest + ForLevel + forAll);
}

TEST_F(TutorialTest, APurchaseEndsItsStepWhenItIsTheOneThatWasAskedFor) {
    TutorialUI& step = AddStep(3, TutorialUIStepResult::BuyItem, ForLevel);
    step.itemId = "gear.crown";
    step.currencyToBuyWith = VorlanCurrencies::SC;
    // Takes the second step's place before the first is done. Without a help screen it listens for
    // purchases right after the chest.
    TutorialManager::Instance()->tutorials[1] = {nullptr, &step};
    Do(TutorialUIStepResult::OpenChest);
    // The wrong item, then the right one for the wrong currency, then both right. The loop expects
    // the tutorial to be active before each, so neither of the first two may end it.
    const std::pair<const char*, const char*> purchases[] = {
        {"gear.hat", "SC"}, {"gear.crown", "QC"}, {"gear.crown", "SC"}};
    for (const auto& [item, currency] : purchases) {
        EXPECT_TRUE(TutorialProgress::TutorialActive);
        StorePurchaseItem purchase{.currency = currency};
        purchase.storeItem.StoreItem.ItemId = item;
        StoreManager::OnPurchased.Call(purchase, {});
    }
    EXPECT_FALSE(TutorialProgress::TutorialActive);
}

TEST_F(TutorialTest, TheFighterOfTheLessonsComesAsSoonAsTheLineIsBack) {
    TutorialProgress::SetTutorialCharacterToBeGranted("Thor");
    Preferences::Current().Save();
    // Slow answers leave time to cut the line after the login but before the fighter is granted.
    line.longestDelay = 30;
    Start();
    // The loop below ends on the same two conditions that CRGrantTutorialCharacter waits for, so
    // the line fails just when the grant is due.
    const PlayFabManager& session = *PlayFabManager::Instance();
    while (!session.FullyLoggedIn() || !session.CharactersSynced()) game->Step();
    line.lossPercent = 100;
    game->Step(60 * 60);
    line.lossPercent = 0;
    game->WaitUntilQuiet();
    EXPECT_TRUE(VorlanManager::GetCharacterConfig(sim::Characters::Thor)->Unlocked());
    // The key is cleared only after the fighter is listed as owned, so the routine has come
    // through the outage to its end.
    EXPECT_FALSE(TutorialProgress::HasTutorialCharacterToBeGranted());
}

}  // namespace
}  // namespace vorlan
