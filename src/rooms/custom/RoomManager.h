#pragma once

#include "app/DebuggableComponent.h"
#include "match/flow/SimRunner.h"
#include "progression/screens/CharacterInventory.h"
#include "rooms/custom/RoomPlayerSpotPortrait.h"
#include "rooms/custom/RoomSettings.h"
#include "ui/MenuScreen.h"

namespace vorlan {

struct ArenaConfig;

// The screen of a custom room, from the moment the player enters it until the match begins.
class RoomManager : public DebuggableComponent, RoomCallbacks {
public:
    static RoomManager* Instance();  // none outside the menu

    int maxAllowedPlayers = 4;
    int onCreateDefaultPlayers = 4;  // places that are open in a new room
    double totalCountdown = 3;       // in seconds
    std::vector<Ref<RoomPlayerSpotPortrait>> playerSpots;
    Ref<VorlanButton> readyButton;
    Ref<VorlanButton> unreadyButton;
    std::vector<Ref<Selectable>> buttonsToDisableWhenReady;
    Ref<MenuScreen> content;
    Ref<SceneObject> spectatorsWrapper;
    Ref<Label> spectatorsAmountText;
    Ref<SceneObject> countdownWrapper;
    Ref<Label> countdownText;
    Ref<SceneObject> loadingGameOverlay;
    RoomSettings roomSettings;

    const CustomRoom& CurrentRoom() const { return *room; }
    void SelectCharacter(int place, const CharacterChoice& choice);

    // What the screen's buttons do; for others than the master most do nothing.
    void OnToggleReady();
    void OnAddBot(int place);
    void OnRemovePlayer(int place);
    void OnAddSpot(int place) { room->OpenPlace(place); }
    void OnCloseSpot(int place) { room->ClosePlace(place); }
    void OnChangeTeamId(int place);
    void OnInventoryClicked(int place);
    void OnDifficultyChanged();
    void OnGameModeChanged();
    void OnGameTypeChanged();
    void OnFriendlyFireChanged();
    void OnRpgEnabled();
    void OnItemsEnabledChanged();
    void OnRoomNameChanged(const std::string& name);
    void OnSwitchOnlineMode();
    void OnShowChat();
    void OnHomeClicked();

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnJoinedRoom() override;
    void OnLeftRoom() override;

    void OnArenaSelected(const ArenaConfig& arena);
    void Show();
    void ShowReadyButtons();
    void ShowCountdown();
    void Remember(const std::function<void(GamePreferences&)>& change);

    // The start, in RoomManagerStart.cpp
    Routine CRStartMatch();
    sim::RuntimeConfig MatchConfiguration() const;
    sim::PlayerConfig ConfigurePlayer(const RoomPlayer& player) const;

    std::unique_ptr<CustomRoom> room;
    Subscription news, changes, home;
    std::vector<Subscription> choices;  // on the screens of fighters and arenas
    int playerInventoryEditIndex = 0;   // the place that they choose for
    bool started = false;
    bool hasChanged = false;
};

}  // namespace vorlan
