/*
 * Asks for a name, then shows a popup about the controls where the platform calls for one, and at
 * last uncovers the home screen. No method waits for an answer: whatever closes one step calls the
 * function that opens the next. The name panel also serves a later change of name, and
 * isInitialStartup tells the two apart.
 */
#include "menu/home/InitialStartupManager.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"
#include "ui/MenuManager.h"

namespace vorlan {

VORLAN_COMPONENT(InitialStartupManager, Component,
    (debug, loginPopup, playerNamePanel, playerNameText, playerNameShade, playerNameClose, playerNameLogIn, home,
        controlSizePopup, showPcControls, controlsPcPopup),
    (AskForName, OnPlayerNameSubmit, OnAfterPlayerName, OnAfterControlSize))

// After the lessons, whether they were taken now or in an earlier run of the game.
bool InitialStartupManager::IsDue() const {
    return TutorialProgress::IsFirstStartup.Get() && !TutorialProgress::ShouldStartTutorial();
}

// The service may have told before that it knows no name. Without one he would stand among the world's best.
void InitialStartupManager::OnStart() {
    if (VorlanManager::Instance()->NameByChance() && PlayFabAccount::Instance().PlayerProfile)
        PlayFabManager::Instance()->UpdatePlayfabPlayerName(VorlanManager::PlayerName());
    nameChanged = VorlanManager::Instance()->OnPlayerNameChanged.Add([this] {  // he has logged in meanwhile
        if (playerNamePanel->IsActive()) playerNameText->SetText(VorlanManager::PlayerName(), false);
    });
    if (TutorialProgress::WasSkipped) VorlanManager::Instance()->FirstSession = true;
}

void InitialStartupManager::Show() {
    VorlanManager::Instance()->FirstSession = true;
    // Set before AskForName, which reads it to leave out the shade and the close button.
    isInitialStartup = true;
    ShowHome(false);
    AskForName();
}

void InitialStartupManager::ShowHome(bool isShown) {
    for (const Ref<CanvasGroup>& part : home) part->alpha = isShown ? 1 : 0;
}

void InitialStartupManager::AskForName() {
    playerNameText->SetText(VorlanManager::PlayerName(), false);
    SetShown(playerNameShade, !isInitialStartup);
    SetShown(playerNameClose, !isInitialStartup);
    SetShown(playerNameLogIn, !PlayFabAccount::Instance().UsernameLinked());
    playerNamePanel->SetActive(true);
}

void InitialStartupManager::OnAfterLogin(bool hasName) {
    loginPopup->SetActive(false);
    if (hasName) OnAfterPlayerName();
    else AskForName();
}

void InitialStartupManager::OnPlayerNameSubmit() {
    const std::string name = OneLine(playerNameText->text);
    // An empty line keeps the old name and still leads on.
    if (!name.empty()) VorlanManager::Instance()->SetPlayerName(name);
    OnAfterPlayerName();
}

void InitialStartupManager::OnAfterPlayerName() {
    playerNamePanel->SetActive(false);
    // A change of name at a later time ends here, with the panel closed.
    if (!isInitialStartup) return;
    const app::Platform platform = VorlanManager::Platform();
    // A phone without the size popup, or a desktop that needn't show its keys, goes straight to
    // the end.
    if (platform == app::Platform::Mobile && controlSizePopup) controlSizePopup->SetActive(true);
    else if (platform == app::Platform::Desktop && showPcControls) controlsPcPopup->SetActive(true);
    else OnAfterControlSize();
}

void InitialStartupManager::OnAfterControlSize() {
    // Outside the first startup home was never hidden, so a call changes nothing.
    if (!isInitialStartup) return;
    MenuManager::Instance()->mainMenu->Object().SetActive(true);
    ShowHome(true);
    isInitialStartup = false;
    // Cleared last, so that IsDue doesn't turn false while the questions are still open.
    TutorialProgress::IsFirstStartup.Set(false);
}

}  // namespace vorlan
