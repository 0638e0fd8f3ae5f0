/*
 * Checks that a profile which was left while loading is complete after the return, both when the
 * answers arrive and when they are lost. It builds a small menu with the page and a store, and
 * runs the game against a test server whose line can drop messages.
 */
#include "menu/account/PlayerProfileManager.h"

#include "engine/objects/SceneFile.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using ProfileTest = accounts::AccountsFixture;

// A press on the balances above it leads into the store, and back from there to this page.
TEST_F(ProfileTest, WhoeverWasElsewhereWhenItCameSeesItOnceHeIsBack) {
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    game.WaitUntilQuiet();
    SceneObject& menu = game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager", "managers": ["Profile"]}
        ], "children": [{"template": "menu/Profile"},
            {"name": "Store", "active": false, "components": [{"type": "Rectangle"}, {"type": "MenuScreen"}]}]})")),
        nullptr);
    PlayerProfileManager& profile = *PlayerProfileManager::Instance();
    for (const int lossPercent : {0, 100}) {
        profile.ShowOwn();
        // The loss is set only after ShowOwn, so the first request is made while the line still
        // works.
        line.lossPercent = lossPercent;
        menu.Find("Store")->SetActive(true);
        game.Step(60 * 60);
        line.lossPercent = 0;
        // Coming back must be enough: nothing here calls Show again.
        profile.Object().SetActive(true);
        game.WaitUntilQuiet();
        EXPECT_FALSE(profile.loadingOverlay->IsActive()) << lossPercent;
        EXPECT_FALSE(profile.errorPopup->IsActive()) << lossPercent;
        // The wrapper is shown only once the fighters have arrived, the last step of the filling.
        EXPECT_TRUE(profile.inventoryManager->wrapper->IsActive()) << lossPercent;
    }
}

}  // namespace
}  // namespace vorlan
