/*
 * Leads a new player through the questions after his lessons: first his name, then a popup for the
 * controls where the platform has one, then the main menu. OnStart gives him a random name if he
 * has none, and asks at once or when the tutorial is completed. The flag IsFirstStartup steers it
 * all and is cleared only in the last step, OnAfterControlSize.
 */
#include "ui/menu/InitialStartupManager.h"

#include "app/UsernameManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "ui/MenuManager.h"
#include "ui/menu/tutorial/TutorialManager.h"

namespace vorlan {

VORLAN_COMPONENT(InitialStartupManager, Component,
    (debug, loginPopup, playerNamePanel, playerNameText, controlSizePopup, showPcControls, controlsPcPopup),
    (Show, OnPlayerNameSubmit, OnAfterPlayerName, OnAfterControlSize))

static bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t") == std::string_view::npos; }

// A first start alone isn't enough: as long as the tutorial is still to begin, the questions wait.
bool InitialStartupManager::ShouldShow() {
    const bool isLearning = TutorialManager::Instance() && TutorialManager::ShouldStartTutorial();
    return TutorialManager::IsFirstStartup.Get() && !isLearning;
}

// Until he is asked a player has a name by chance. The questions come when the lessons are over, whether that was in the
// last run of the game or now.
void InitialStartupManager::OnStart() {
    const UsernameManager* names = UsernameManager::Instance();
    if (IsBlank(VorlanManager::PlayerName()) && names && names->generateRandomName)
        VorlanManager::Instance()->SetPlayerName(names->GenerateRandomName(true, false));
    auto ask = [this] {
        if (ShouldShow()) Show();
    };
    ask();
    if (TutorialManager* tutorial = TutorialManager::Instance()) due.push_back(tutorial->OnTutorialCompleted.Add(ask));
}

void InitialStartupManager::Show() {
    VorlanManager::Instance()->FirstSession = true;
    isInitialStartup = true;
    playerNameText->SetText(VorlanManager::PlayerName(), false);
    playerNamePanel->SetActive(true);
}

void InitialStartupManager::OnAfterLogin() {
    loginPopup->SetActive(false);
    playerNameText->SetText(VorlanManager::PlayerName(), false);
}

void InitialStartupManager::OnPlayerNameSubmit() {
    // A field left blank keeps the name he already has, and the questions go on all the same.
    if (!IsBlank(playerNameText->text)) VorlanManager::Instance()->SetPlayerName(playerNameText->text);
    OnAfterPlayerName();
}

void InitialStartupManager::OnAfterPlayerName() {
    if (VorlanManager::PlayerName().empty() || !TutorialManager::IsFirstStartup.Get()) return;
    playerNamePanel->SetActive(false);
    const app::Platform platform = VorlanManager::Platform();
    // An opened popup halts the sequence until OnAfterControlSize is called; without one it is
    // called right here. If showPcControls is set, controlsPcPopup must be too.
    if (platform == app::Platform::Mobile && controlSizePopup) controlSizePopup->SetActive(true);
    else if (platform == app::Platform::Desktop && showPcControls) controlsPcPopup->SetActive(true);
    else OnAfterControlSize();
}

void InitialStartupManager::OnAfterControlSize() {
    // Once the flag is cleared, a further call does nothing.
    if (!TutorialManager::IsFirstStartup.Get()) return;
    MenuManager::Instance()->mainMenu->Object().SetActive(true);
    isInitialStartup = false;
    TutorialManager::IsFirstStartup.Set(false);
}

}  // namespace vorlan
