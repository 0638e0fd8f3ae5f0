#pragma once

#include "app/DebuggableComponent.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/room/CustomRoomPlayerPopup.h"
#include "menu/room/RoomDifficultiesManager.h"
#include "menu/room/RoomGameTypeSelectManager.h"
#include "menu/room/RoomItemManager.h"
#include "menu/room/RoomPlayerSpotPortrait.h"
#include "menu/room/RoomSettings.h"
#include "menu/room/RoomTeamManager.h"
#include "ui/MenuScreen.h"

namespace vorlan {

struct ArenaConfig;

struct RoomQuestion {
    Ref<SceneObject> popup;
    Ref<Label> title, text, answer;
};
VORLAN_DESCRIBE(RoomQuestion, (), (popup, title, text, answer))

// The screen of a custom room, from the moment the player enters it until the match begins.
class RoomManager : public DebuggableComponent, RoomCallbacks {
public:
    static RoomManager* Instance();  // none outside the menu

    int maxAllowedPlayers = 4;
    int onCreateDefaultPlayers = 2;  // places that are open in a new room
    double totalCountdown = 3;       // in seconds
    std::vector<Ref<RoomPlayerSpotPortrait>> playerSpots;
    Ref<VorlanButton> readyButton;
    Ref<VorlanButton> unreadyButton;
    Ref<SceneObject> watchingSign;  // in place of the two for whoever only watches
    Ref<Label> nextText;            // whom one fights or waits for, if it isn't plain
    Ref<MenuScreen> content;
    Ref<SceneObject> spectatorsWrapper;
    Ref<Label> spectatorsAmountText;
    Ref<SceneObject> countdownWrapper;
    Ref<Label> countdownText;
    Ref<SceneObject> loadingGameOverlay;
    RoomSettings roomSettings;
    Ref<RoomItemManager> itemManager;
    Ref<RoomDifficultiesManager> difficultyManager;
    Ref<RoomTeamManager> teamManager;
    Ref<CustomRoomPlayerPopup> playerPopupPanel;
    RoomQuestion question;

    const CustomRoom& CurrentRoom() const { return *room; }
    void ChangeTeamId(int place, int teamId) { room->ChangeTeamId(place, teamId); }

    // What the screen's buttons do; for others than the master most do nothing.
    void OnToggleReady();
    void OnAddBot(int place);
    void OnRemovePlayer(int place);
    void OnAddSpot(int place);
    void OnCloseSpot(int place) { room->ClosePlace(place); }
    void OnChangeTeamId(int place);
    void OnInventoryClicked(int place);
    void ResetCharacter(int place) { room->SelectCharacter(place, {}, {}); }  // nobody is ready without one
    void OnShowPlayerPopup(int place);
    void OnShowDifficultyPopup() { difficultyManager->ShowPopup(room->Settings()); }
    void OnDifficultyChanged(const BotDifficultyMenuConfig& difficulty);
    void OnGameModeChanged(const sim::AbstractGameTypeLink& gameType);
    void OnGameTypeChanged();
    void OnFriendlyFireChanged();
    void OnRpgEnabled();
    void OnRename();
    void OnRoomNameChanged(const std::string& name);
    void OnSwitchOnlineMode();
    void OnHomeClicked();
    void OnBackClicked();
    void OnQuestionConfirmed();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnJoinedRoom() override;
    void OnLeftRoom() override;

    void OnArenaSelected(const ArenaConfig& arena);
    void OnCharacterChosen(const CharacterChoice& choice);
    void SelectCharacter(int place, const CharacterChoice& choice);
    void TakeSelectedCharacter();
    void TakeLead();
    void ClosePopups();
    void Show();
    void Announce();
    void Ask(const std::string& what, const std::vector<const RoomMember*>& about, std::function<void()> ifConfirmed);
    void Remove(int player);
    float PlaceOf(int seat) const;  // on the screen, from its middle
    bool AsksBeforeLeaving(std::function<void()> leave);
    void ShowReadyButtons();
    std::string WhoIsNext() const;
    VorlanButton* ShowWhereToInvite();
    void ChooseWhereKeysBegin();
    void ShowCountdown();
    void SwitchOnlineMode(LineUse use);
    void GoOnlineWithLine();
    void ChangeRules(const std::function<void(RoomProperties&, GamePreferences&)>& change);

    // The start, in RoomManagerStart.cpp
    Routine CRStartMatch();
    sim::RuntimeConfig MatchConfiguration() const;
    sim::PlayerConfig ConfigurePlayer(const RoomPlayer& player) const;

    std::unique_ptr<CustomRoom> room;
    Subscription news, changes, invitations, home;
    std::vector<Subscription> choices;              // on the screens of fighters and arenas
    std::optional<int> playerInventoryEditIndex;    // of the bot that they choose for, be he there yet or not
    std::function<void()> askedAbout;               // happens if the player says so
    std::vector<int> membersInQuestion;             // by their numbers in the room
    std::map<int, RoomCharacterRequest> announced;  // by place
    PropertyTable defaultRoomNames;                 // as the room was called when the player came
    PropertyTable ownSeat;                          // in the room that he takes online or offline
    bool started = false;
    bool hasChanged = false;
    bool isLeading = false;
    bool hasNamed = false;   // since he leads
    bool wasCutOff = false;  // from his friends, since he came
};

}  // namespace vorlan
