#pragma once

#include "engine/canvas/Label.h"
#include "engine/objects/FrameTime.h"
#include "match/flow/GameEndData.h"
#include "match/flow/OpponentSearch.h"
#include "match/flow/PreGameHudController.h"
#include "match/flow/RankedResult.h"
#include "match/flow/Rejoin.h"
#include "match/flow/Rematch.h"
#include "match/flow/SimCallbacks.h"
#include "match/flow/SimRunner.h"
#include "player/rooms/RoomProperties.h"
#include "services/accounts/ServerFunctions.h"
#include "services/rooms/RoomCallbacks.h"
#include "sim/frame/RuntimeConfig.h"

#include <functional>
#include <optional>

namespace vorlan {

// How far the player is on his way into a match and out of it again.
enum class MatchPhase {
    None,       // he looks around in the menu, or sets up a match with friends
    Searching,  // he wants to fight whoever else does, and is on his way into a room
    Gathering,  // is in it, and fights bots until all others are there
    Returning,  // is on his way into a match that runs already
    Entering,   // the match is brought up
    Running,
    Ended,
    Rated,    // and his rating has changed
    Leaving,  // to the menu, from any of them
};

// What matches in a row have brought, which is shown after the last of them. Whoever leaves that one finds it in the menu.
struct MatchRewards {
    int Silver = 0;
    std::vector<accounts::ItemInstance> Chests;
    int Experience = 0;                  // of his fighter; by itself it isn't worth a screen
    accounts::MatchRewardLimit Limit{};  // that the last of them has reached
    bool IsEmpty() const { return Silver == 0 && Chests.empty() && Limit == accounts::MatchRewardLimit::None; }
};

// The path of a match from the button in the menu to the running simulation and back, and what kind of match it is. The
// first instance lives across all scenes. Each of its jobs has a source file of its own.
class MatchManager : public SimCallbacks, RoomCallbacks {
public:
    static MatchManager* Instance() { return instance.Get(); }
    static inline bool SkipSimLocalDebugger = false;  // a match is being brought up, so arenas start none by themselves

    // --- Authored ---
    Ref<PreGameHudController> preGameHud;  // shown while a quick or ranked room fills
    Ref<Label> playersInRoomText;
    Ref<Label> countdownTimerText;
    Ref<SceneObject> cancelOverlay;        // while a search is being called off
    Ref<SceneObject> loadingOverlay;       // from the load of the arena until the match runs
    Ref<SceneObject> roomSnapshotOverlay;  // while a player finds back into his match
    Ref<SceneObject> roomSnapshotErrorPanel;
    Ref<Label> roomSnapshotErrorText;
    std::string unableToConnectToRoom;  // the text's key
    float matchBeginsWaitTime = 10;     // in seconds, as all that follow
    float totalSnapshotTimeout = 15;
    float maxCollectRatingWaitTime = 10;
    float minWaitTimeForSearching = 1;  // between two looks for other ranked rooms
    float maxWaitTimeForSearching = 5;
    float maxRejoinWaitTime = 5;        // of each step towards a lobby or a rematch
    int roomMaxPlayers = 8;             // with those who only watch
    int characterAttributesMargin = 5;  // how much stronger or weaker the fighters of ranked opponents may be
    std::vector<std::string> persistentPlayerKeys;  // what a player keeps when he is cleared for another room
    sim::PlayerAttributesConfigurationLink attributesDisabledConfiguration;  // in rooms where progress doesn't count
    sim::RuntimeConfig preGameConfigDefaults;

    // --- The match that is played or prepared ---
    bool IsMatchMaking() const;    // a quick or ranked match is looked for or brought up
    bool MainGameStarted() const;  // and its players don't wait for others any more
    bool IsWarmingUp() const;      // fights bots while he waits for them
    bool GameRunning() const { return phase == MatchPhase::Running; }  // the match itself
    bool HasEnded() const { return phase == MatchPhase::Ended || phase == MatchPhase::Rated; }
    bool IsLeaving() const { return phase == MatchPhase::Leaving; }
    bool IsBusy() const { return phase != MatchPhase::None || wayToFriend.IsRunning(); }  // also on the way to any room
    bool SnapshotLoading() const { return phase == MatchPhase::Returning; }
    bool IsMovingToRematch() const { return rematch.IsMoving(); }
    bool IsBetweenRooms() const;  // on that way
    bool IsRankedMatch() const { return roomType == RoomTypes::RankedMatch; }
    bool RankedEloGrant() const;  // the result of this match will change the player's rating
    int RatingAfter(bool hasWon) const;
    bool ScoresCalculated() const { return phase == MatchPhase::Rated; }
    sim::RuntimePlayer playerConfig;                         // the local player as every session gets him
    std::optional<sim::RuntimeConfig> currentRuntimeConfig;  // of the last match that was started

    // --- The room ---
    std::string roomName;
    CloudRegionCode roomRegion = CloudRegionCode::none;
    std::vector<std::string> spectators;  // by name
    double countdownTimer = 0;            // seconds left
    bool countdownTimerStarted = false;

    // --- Searching, in MatchManagerSearch.cpp ---
    void JoinOrCreateQuickMatch();
    void JoinOrCreateRankedMatch();
    void OnCancelSearching();  // from any step of a match, or of the way into one, back to the menu
    static int PlayerElo();
    bool RoomIsFull() const;
    Routine CRJoinLobby(CloudRegionCode region, LineUse use = LineUse::Play);
    void SetOut(Routine way);                      // of the search's, into a room
    void OnRoomFailed(const std::string& reason);  // there is no way into it
    void GiveWay();                                // to what the player does at another device

    // --- Matches set up by hand, in MatchManagerCustom.cpp: of a custom room, a lesson, a rematch ---
    // `arena` is the name of its scene, `spawnPlayers` sends the local player into it. The session's place among others
    // is found when it starts: the master of the room offers `parameters`, and everybody plays what he has offered.
    void StartCustomMatch(std::string guid, std::optional<sim::RuntimePlayer> localPlayer,
        SimStartParameters parameters, bool spawnPlayers, std::string arena, bool isLateJoin = false,
        std::function<void()> callbackAfterAssetsLoaded = {});
    static std::vector<sim::PlayerConfig> TryGetOtherPlayers();  // who fight here too
    // Follows the text by which a friend's room is advertised, in place of whatever he was on his way to. Calls one of the two,
    // or neither for a banned player and for who changes his mind meanwhile.
    void JoinRoom(const std::string& message, const std::string& friendId, std::function<void()> success,
        std::function<void()> failure, bool watches = false);
    static std::string GetJoinRoomMessage(RoomTypes roomType);  // empty when there is no room that others could enter

    // Only one thing opens for a player at a time, the one that he has asked for last. Whoever opens one says so first.
    void ChangeMind();
    Listeners<> MindChanged;

    // --- The next match with the same players ---
    void AskForRematch() { rematch.Ask(); }
    bool StartRematch();  // once everybody has asked; whether it begins

    // --- Back into the last match, in MatchManagerSnapshot.cpp ---
    bool RejoinRoomFound() const { return rejoin.RoomFound(); }
    bool MayRejoin() const { return rejoin.MayBeDue(); }
    bool LeadsWayBackTo(const std::string& room) const;          // into a match there that he has left
    bool MayReturnBy(const std::string& joinRoomMessage) const;  // a friend plays on in the match that he has left
    void RejoinLastMatch();
    void ForgetWayBack();  // he gives this match up for good

    // --- The end of a match ---
    MatchRewards newRewards;
    void ShutdownSim();  // whatever is played
    void EndMatch();     // its books are kept by others
    static void TellWhyLineEnded();
    void MeetAgain(const Room& room);   // back to the menu; friends find together there
    std::optional<Room> lastRoom;       // theirs, until the menu has opened the next one
    std::vector<RoomMember> goneAhead;  // who had left the match's room before him, once it was over

    // --- Ratings, in MatchManagerRanked.cpp ---
    static const RankedConfig& Ranked();      // the rules in force
    int UpdateEloRating(MatchResult result);  // and tells the player's new one
    void OnDisconnectedUpdateEloRating();     // who leaves a ranked match has lost it

    // --- What others ask ---
    static bool IsQuickMatchRoom();
    static bool IsRankedRoom();
    // One of the two, in which players fight for fun until it is full.
    static bool IsMatchManagerControlledRoom() { return IsQuickMatchRoom() || IsRankedRoom(); }
    static bool LocalGame();       // nobody else takes part
    bool IsAnActualMatch() const;  // neither a lesson nor the time before a match

    static void UseArena(sim::RuntimeConfig& config, const std::string& arena);  // by its name

    static int AmountOfCrownsToTrailInMenu();  // won in the last ranked match
    static void SetAmountOfCrownsToTrailInMenu(int amount);

    static void ShowToast(const std::string& key);
    static void ShowToast(const RoomMember& player, const std::string& key);  // "Ada has left"
    static bool AreRivalsShown();                                             // before the match

protected:
    // Nobody else changes these: whatever is asked above follows from them.
    MatchPhase phase = MatchPhase::None;
    RoomTypes roomType = RoomTypes::None;  // of the match; none in the menu

private:
    // The room's news, in MatchManager.cpp
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnQuit() override { OnDisconnectedUpdateEloRating(); }
    void OnDestroy() override;
    void OnCreatedRoom() override;
    void OnJoinedRoom() override;
    void OnLeftRoom() override;
    void OnConnectionFail() override;
    void OnDisconnectedFromPhoton() override;
    void OnPhotonCreateRoomFailed(const std::string& reason) override { OnRoomFailed(reason); }
    void OnPhotonJoinRoomFailed(const std::string& reason) override;
    void OnPhotonRandomJoinFailed(const std::string&) override;
    void OnPhotonPlayerConnected(const RoomMember& player) override;
    void OnPhotonPlayerDisconnected(const RoomMember& player) override;
    void OnMasterClientSwitched(const RoomMember&) override;
    void OnPhotonCustomRoomPropertiesChanged(const PropertyTable& changed) override;
    void OnPhotonPlayerPropertiesChanged(const RoomMember& player, const PropertyTable& changed) override;
    void OnMatchEntered(const MatchPlace& place) override { matchPlace = place; }
    void OnMatchRefused(const std::string& reason) override;
    void OnMatchOffered(const MatchOffer& offer) override { isMomentLoaded = !offer.Start.empty(); }
    bool IsGettingReady() const;
    bool IsWanted(const Room& entered) const;
    void CountSpectator(const RoomMember& player, bool isWatching);
    Routine CRTellSpectatorsAmount();
    void HandlePhotonPlayerMessage(const PropertyTable& changed);
    void UpdatePlayerText() const;

    // Searching
    void Search(RoomTypes type);
    void SearchOn();
    bool AwaitsRoom() const {
        return phase == MatchPhase::Searching && !startRoutine.IsRunning();
    }  // has asked for one
    void GiveUp(const std::string& howItEnded = "");  // says that there is no way into the match
    Routine CRCancelSearching(bool keepsPlace);
    void StopStarting();
    Routine CRLoadMenu();

    // From the first player in a room to the match, in MatchManagerStart.cpp
    Routine CRFillRoom();
    void GoOnWaiting();  // somebody who should have come into the match is gone
    Routine CRStartMainGame();
    Routine CRCheckForTimeOut();
    Routine CRStartCountdownTimer(double startTimer);
    void StopCountdownRoutine();
    static bool EveryoneIsLoaded();
    static Routine CRTellWhoIsAwaited();
    Routine CRShowArena();

    // The session itself, in MatchManagerSession.cpp
    Routine CRLoadArena(std::string arena);
    Routine CRStartGame(std::string guid, SimStartParameters parameters, bool spawnPlayers);
    Routine CREnterMatch(SimStartParameters& parameters);
    static bool StartSession(SimStartParameters parameters);
    void OnGameStart(sim::SimGame& game) override;
    void OnGameStartFromSnapshot(sim::SimGame& game, int tick) override;
    void SpawnPlayer(sim::SimGame& game);

    // Custom matches and rematches
    Routine CRStartCustomMatch(std::string guid, SimStartParameters parameters, bool spawnPlayers, std::string arena,
        bool isLateJoin, std::function<void()> callbackAfterAssetsLoaded);
    Routine CRJoinRoom(CloudRegionCode region, std::string name, std::string friendId, std::function<void()> success,
        std::function<void()> failure, bool watches = false);
    Routine CRStartRematch(SimStartParameters parameters);

    // Back into a match that runs
    void RememberMatch(const std::string& guid);
    bool LeadsWayBackHere() const { return LeadsWayBackTo(roomName); }  // and not into another one
    void OnRejoinFailed();
    bool JoinRoomSnapshot();  // whether the room that was entered plays already
    Routine CRGetSnapshot(SimStartParameters& parameters, UtcTime askedToEnter);
    Routine CRCatchUp();
    void GiveBackLoss();

    static inline Ref<MatchManager> instance;

    Subscription roomNews, accountNews;
    std::optional<MatchPlace> matchPlace;  // in the match that is being entered
    bool isMatchRefused = false;
    bool isMomentLoaded = false;                 // by the host, and the match has to be entered anew
    bool spawnPlayersUsingMatchManager = false;  // the local player has to be sent once the session runs
    bool preGameHudHiddenForPaused = false;
    OpponentSearch search{*this};
    Rematch rematch{*this};
    Rejoin rejoin{*this};
    RoutineHandle startRoutine;  // towards the match, whatever kind it is
    RoutineHandle wayToFriend;
    std::string awaitedRoom;  // by its name, at the end of that way or of the one back into his match
    RoutineHandle startCountdownTimerRoutine;
    RoutineHandle timeOutRoutine;
    RoutineHandle spectatorsRoutine;
};

}  // namespace vorlan
