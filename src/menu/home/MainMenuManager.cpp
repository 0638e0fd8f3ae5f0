/*
 * Keeps the main screen in step with the tutorial, the chosen fighter, the crowns just won and a
 * match that can be rejoined, and sends the player on to the kind of match he presses. OnStart
 * subscribes to the changes and then draws everything once, since news from before that moment
 * would be missed. The way back into a match is asked for in each frame instead. The button of the
 * last match is kept in a static, so it outlives the screen and is preselected when the menu is
 * built again.
 */
#include "menu/home/MainMenuManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/account/PlayerProfileManager.h"
#include "menu/chat/FriendsController.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/lobby/LobbyManager.h"
#include "menu/room/RoomManager.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/FueFunnelManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"
#include "player/levels/PlayerLevelingManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "ui/EventSelector.h"
#include "ui/MenuManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(MainMenuManager, Component,
    (debug, startingOverlay, tutorialWrapper, tutorialChest, tutorialMatch, tutorialProgressionSlider,
        tutorialProgressionSliderMultiplier, crownsWaitTime, crownsTrail, rankedXpRewardWrapper, rankedXpReward,
        reconnectButton, inItsPlace, selectedCharacter),
    (OnVersusClick, OnRankedClick, OnQuickClick, OnReconnectClick))

void MainMenuManager::OnStart() {
    // Without a tutorial manager there is nothing to listen to, and UpdateUIElements copes with
    // that too.
    if (TutorialManager* tutorial = TutorialManager::Instance()) {
        news.push_back(tutorial->OnExecuteNewTutorial.Add([this](const Tutorial&) { UpdateUIElements(); }));
        news.push_back(tutorial->OnTutorialCompleted.Add([this] {
            auto* selector = Object().GetComponent<EventSelector>();
            selector->BeginWith(*selector->untilThen);  // and no longer with what the tutorial led to
            selector->firstSelected = reconnectButton->GetComponent<VorlanButton>();
            UpdateUIElements();
        }));
    }
    news.push_back(InventoryManager::Instance()->OnSelectedCharacterChanged.Add([this] { ShowSelectedCharacter(); }));
    news.push_back(FriendsController::Instance()->OnOpenProfile.Add(
        [](const std::string& id) { PlayerProfileManager::Instance()->Show(id); }));
    news.push_back(PlayFabManager::Instance()->OnCharacterDataRetrievedFromServer.Add(
        [this](CharacterResultWrapper&) { ShowSelectedCharacter(); }));
    if (TutorialProgress::TutorialActive) FueFunnelManager::TutorialMenuOpened();
    // On the first visit this is the ranked button, later whichever was pressed last.
    BeginLike(lastWay);
    UpdateUIElements();
    UpdateRewardsText();
    StartRoutine(CRShowCrownsAnimation());
}

void MainMenuManager::ShowSelectedCharacter() {
    const auto* inventory = InventoryManager::Instance();
    CharacterConfig* chosen = inventory ? VorlanManager::GetCharacterConfig(inventory->SelectedCharacter()) : nullptr;
    // Enabling the screen leads here as well as the news does. If the inventory or the fighter's
    // config isn't there, the element keeps what it showed.
    if (!selectedCharacter || !chosen) return;
    selectedCharacter->Initialise(*chosen);
    const int tokens = CharacterConfig::TokensLeftOfAll();  // from his page a button leads on to the others
    selectedCharacter->button->unread.ShowUnreadIcon(tokens > 0);
    SetText(selectedCharacter->talentPoints, std::to_string(tokens));
}

void MainMenuManager::OnFrame() {
    // Exactly one of the two is asked to show, so they can share one place on the screen.
    const bool canReconnect = MatchManager::Instance()->RejoinRoomFound();
    SetShown(reconnectButton, canReconnect);
    SetShown(inItsPlace, !canReconnect);
}

void MainMenuManager::UpdateUIElements() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    // Stays null without a manager or when the current tutorial is no TutorialUI; then both the
    // chest and the match are hidden.
    const TutorialUI* step = tutorial ? tutorial->CurrentTutorialAsTutorialUI() : nullptr;
    tutorialWrapper->SetActive(TutorialProgress::TutorialActive);
    tutorialChest->SetActive(step && step->result == TutorialUIStepResult::OpenChest);
    tutorialMatch->SetActive(step && step->result == TutorialUIStepResult::PlayMatch);
    // The index counts from 0, so one is added: with a multiplier of 10, index 0 fills the slider
    // to 10 and index 2 to 30. Without a manager it stands at 0.
    const float done = tutorial ? float(tutorial->TutorialProgressionIndex() + 1) : 0;
    tutorialProgressionSlider->SetValue(tutorialProgressionSliderMultiplier * done);
}

void MainMenuManager::UpdateRewardsText() {
    const PlayerLevelingManager* levels = PlayerLevelingManager::Instance();
    if (!rankedXpReward || !levels) return;
    const int more = levels->characterLevels.RankedBonus();
    rankedXpReward->text = "+" + std::to_string(more) + "% XP";
    // A bonus of 25 reads "+25% XP"; at 0 or below the whole wrapper goes.
    SetShown(rankedXpRewardWrapper, more > 0);
}

Routine MainMenuManager::CRShowCrownsAnimation() {
    co_await Seconds(crownsWaitTime);
    const int crowns = MatchManager::AmountOfCrownsToTrailInMenu();
    if (crowns <= 0 || !crownsTrail) co_return;
    crownsTrail->Show(crowns);
    // Set back once the trail has been started, or the same crowns would fly in again at the next
    // visit. Without a trail the routine has already ended and the amount is kept.
    MatchManager::SetAmountOfCrownsToTrailInMenu(0);
}

// Whoever comes out of a match mostly wants another one of its kind, unless his last one still goes on.
void MainMenuManager::BeginLike(const char* button) {
    // The bare pointer is kept beyond this object's life, so pass string literals. The text must
    // also be the name of an object below this one that has a VorlanButton, as the result of Find
    // is used unchecked.
    lastWay = button;
    Object().GetComponent<EventSelector>()->untilThen = Object().Find(button)->GetComponent<VorlanButton>();
}

// Also by a popup that lies over any screen.
void MainMenuManager::OnVersusClick() {
    if (TutorialManager::GuidesNow()) return;
    MenuManager::LeaveFor([this] {
        const RoomClient& room = PhotonExtensionMethods::Realtime();
        // He can still count as in a room while the connection is no longer ready. That is taken
        // as leaving, and he gets a room of his own instead of a look at the old one.
        const bool isLeaving = !room.ConnectedAndReady();
        if (room.InRoom() && !isLeaving) return FriendsController::Instance()->ShowRoom();
        BeginLike("Versus");
        LobbyManager::Instance()->OpenOwnRoom();
    });
}

void MainMenuManager::OnRankedClick() {
    // Remembered before the overlay checks whether he may play, so a refused try is preselected
    // next time too.
    BeginLike("Ranked");
    startingOverlay->JoinRankedMatch();
}

void MainMenuManager::OnQuickClick() {
    BeginLike("Quick");
    startingOverlay->JoinQuickMatch();
}

bool MainMenuManager::IsDue() const { return MatchManager::Instance()->MayRejoin(); }

void MainMenuManager::OnReconnectClick() { LobbyManager::Instance()->RejoinLastMatch(); }

}  // namespace vorlan
