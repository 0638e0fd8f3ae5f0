/*
 * Checks store tiles and the popup after a purchase on a page written as JSON, with a StoreManager
 * that gets its data from the accounts fixture. The constructor lets one store load, forgets it
 * again and only then builds the page, so the tiles exist before their data. The tests step the
 * game until the store is back, then look at labels, previews and which objects are active.
 */
#include "menu/store/CoinStoreCatalogItem.h"

#include "app/AssetBundleManager.h"
#include "engine/objects/SceneFile.h"
#include "menu/store/FundsPopups.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

// A page with places of its own for what a store sells, as authors may write one.
struct PlacedTilesTest : accounts::AccountsFixture {
    // Stands before game, which is built on it: members are constructed in this order and
    // destroyed in reverse.
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};
    SceneObject* page = nullptr;

    PlacedTilesTest() {
        StoreManager& stores = *StoreManager::Instance();
        stores.loadCoinsStore = false;
        stores.storesToLoad = {"store.looks"};
        stores.Object().AddComponent<AssetBundleManager>();
        // Must come before the clearing below, or an answer still on its way could fill StoresData
        // too early.
        game.WaitUntilQuiet();
        EXPECT_TRUE(stores.AllStoresLoaded()) << "without that of the coins";
        StoreManager::StoresData.clear();  // so that this one comes after the page
        // Parts refer to each other by path from the page, such as "Later/Owned". Later, Bought,
        // Burst and Helper start inactive, so a test that finds one active knows that the code
        // switched it on.
        page = &game.engine.Adopt(ReadObjectTree(ParseJson("page", R"({"name": "Page", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}
        ], "children": [
            {"template": "menu/Stage"},
            {"name": "Looks", "components": [
                {"type": "AbstractStoreUIManager", "storeConfig": {"storeId": "store.looks"}}]},
            {"name": "Smith", "components": [{"type": "Rectangle"},
                {"type": "SalesStoreCatalogItem", "platformStore": "Looks", "itemId": "skin.thor.1", "displayName": "Smith/Name",
                    "characterPreview": "Stage/Place"}
            ], "children": [{"name": "Name", "components": [{"type": "Rectangle"}, {"type": "Label"}]}]},
            {"name": "Later", "active": false, "components": [{"type": "Rectangle"},
                {"type": "CoinStoreCatalogItem", "platformStore": "Looks", "itemId": "skin.thor.1", "displayName": "Later/Name",
                    "alreadyBought": "Later/Owned", "itemIdToCheck": "character.spartacus"}
            ], "children": [
                {"name": "Name", "components": [{"type": "Rectangle"}, {"type": "Label"}]},
                {"name": "Owned", "active": false, "components": [{"type": "Rectangle"}]}]},
            {"name": "Bought", "active": false, "components": [{"type": "Rectangle"},
                {"type": "StorePurchaseSuccessfulPopup", "successfulBoughtParticle": "Burst"}]},
            {"name": "Burst", "active": false, "components": [{"type": "Rectangle"}]},
            {"name": "Helper", "active": false, "components": [{"type": "Rectangle"}]}]})")),
            nullptr);
    }
    // The tile needs a child called Name with a Label on it, as the results of both lookups are
    // used unchecked.
    const std::string& NameOn(const char* tile) const {
        return page->Find(std::string(tile) + "/Name")->GetComponent<Label>()->text;
    }
};

TEST_F(PlacedTilesTest, TheyShowWhatTheirStoreSellsWheneverItComes) {
    EXPECT_EQ(NameOn("Smith"), "");
    game.Step(60 * 3);
    EXPECT_THAT(NameOn("Smith"), testing::HasSubstr("SMITH OF THUNDER"));
    EXPECT_TRUE(page->Find("Stage/Place")
            ->GetComponent<CharacterPreviewController>()
            ->Shows(*VorlanManager::GetCharacterConfig(sim::Characters::Thor)));
    // This tile was inactive when the store came, so it has to catch up with the data on being
    // switched on.
    page->Find("Later")->SetActive(true);
    EXPECT_EQ(NameOn("Later"), NameOn("Smith"));
    // itemIdToCheck names Spartacus and not the skin, so the mark comes from CanBuy and
    // ShowAsBought.
    EXPECT_TRUE(page->Find("Later/Owned")->IsActive()) << "whoever has Spartacus needs nothing of it any more";
}

TEST_F(PlacedTilesTest, AMenuStepWithAHelperScreenTakesThePlaceOfThePopup) {
    TutorialProgress::TutorialCompleted.Set(true);  // it doesn't begin by itself
    auto& lessons = page->AddComponent<TutorialManager>();
    const Ref<Tutorial> inMenu = game.engine.assets.Add("menu", std::make_unique<TutorialUI>());
    const Ref<Tutorial> inMatch = game.engine.assets.Add("match", std::make_unique<TutorialInGame>());
    // Only step 0 has both a helper object and a TutorialUI. Step 1 lacks the helper, and step 2
    // belongs to a TutorialInGame, so both must show the ordinary popup.
    lessons.tutorials = {{page->Find("Helper"), inMenu}, {nullptr, inMenu}, {page->Find("Helper"), inMatch}};
    game.Step(60 * 3);
    TutorialProgress::TutorialActive = true;
    for (int step = 0; step < 3; ++step) {
        SCOPED_TRACE(step);
        TutorialProgress::SetTutorialStepIndex(step);
        // Clears what the step before has shown, so that each step is judged by its own call.
        for (const char* path : {"Bought", "Burst"}) page->Find(path)->SetActive(false);
        // The popup sits on an object that was just switched off, so the search has to include
        // inactive ones.
        page->GetComponentInChildren<StorePurchaseSuccessfulPopup>(true)->ShowPopup(
            *StoreManager::Instance()->FindInStores("skin.thor.1"));
        EXPECT_EQ(page->Find("Burst")->IsActive(), step == 0);
        EXPECT_EQ(page->Find("Bought")->IsActive(), step != 0);
    }
    // This is static and would otherwise stay on for tests that run later in the same process.
    TutorialProgress::TutorialActive = false;
}

}  // namespace
}  // namespace vorlan
