/*
 * Plays the first startup on a desktop that is told to show its keys, in a menu built from just
 * the objects that the questions touch. The name is submitted by a direct call, while the keys are
 * closed by a real click, so the wiring of the button is tested along with the code behind it.
 */
#include "menu/home/InitialStartupManager.h"

#include "app/TutorialProgress.h"
#include "engine/objects/SceneFile.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"
#include "ui/MenuManager.h"

namespace vorlan {
namespace {

using InitialStartupManagerTest = accounts::AccountsFixture;

// Unlike the shipped game, whose lessons teach them.
TEST_F(InitialStartupManagerTest, WhoeverHadNoLessonsSeesTheKeysOfHisDesktopBeforeHome) {
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    // Home begins inactive, so that finding it active at the end shows that the last step ran. The
    // close button calls OnAfterControlSize, as nothing else here would lead on from the popup.
    game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager", "mainMenu": "Home"}
        ], "children": [
            {"name": "Home", "active": false, "components": [{"type": "Rectangle"}, {"type": "MenuScreen"}]},
            {"template": "menu/Controls", "name": "Controls", "children": [{"name": "Panel", "children": [
                {"name": "Close", "components": [
                    {"type": "VorlanButton", "onClick": [{"object": "FirstStart", "call": "OnAfterControlSize"}]}]}]}]},
            {"template": "menu/FirstStart", "name": "FirstStart", "components": [
                {"type": "InitialStartupManager", "showPcControls": true, "controlsPcPopup": "Controls"}]}]})")),
        nullptr);
    game.Step();
    auto& start = *game.engine.Running<InitialStartupManager>().front();
    start.Show();
    start.OnPlayerNameSubmit();
    game.Step(60);
    EXPECT_TRUE(start.controlsPcPopup->IsActive());
    // Seeing the keys isn't enough: the startup counts as done once they are closed.
    EXPECT_TRUE(TutorialProgress::IsFirstStartup.Get());
    start.controlsPcPopup->Find("Panel/Close")->GetComponent<VorlanButton>()->Click();
    game.Step(60);
    EXPECT_FALSE(start.controlsPcPopup->IsActive());
    EXPECT_TRUE(MenuManager::Instance()->mainMenu->Object().IsActive());
    EXPECT_FALSE(TutorialProgress::IsFirstStartup.Get());
}

}  // namespace
}  // namespace vorlan
