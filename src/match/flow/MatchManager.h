#pragma once

#include "engine/canvas/Label.h"
#include "match/flow/PreGameHudController.h"
#include "match/flow/RankedResult.h"
#include "match/flow/SimCallbacks.h"
#include "match/flow/SimRunner.h"
#include "player/inventory/InventoryActiveCharacterGear.h"
#include "player/rooms/RoomProperties.h"
#include "services/rooms/RoomCallbacks.h"
#include "sim/frame/RuntimeConfig.h"

#include <functional>
#include <optional>

namespace vorlan {

class CharacterConfig;

// The places of a quick or ranked room that nobody holds, in the order in which they are given away.
struct RankedRoomProperties {
    std::vector<int32_t> openSpots;
};
VORLAN_DESCRIBE(RankedRoomProperties, (), (openSpots))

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
    std::string unableToConnectToRoom;  // the text's key
    float matchBeginsWaitTime = 10;     // in seconds, as all that follow
    float totalSnapshotTimeout = 15;
    float secondsBetweenClosingAndReplacing = 3;  // a room is hidden, then closed and filled with bots
    float maxCollectRatingWaitTime = 10;
    float minWaitTimeForSearching = 1;  // between two looks for other ranked rooms
    float maxWaitTimeForSearching = 5;
    float maxRejoinWaitTime = 5;  // of each step towards a lobby or a rematch
    int totalCountdownInSeconds = 20;
    int roomMaxPlayers = 8;  // with those who only watch
    int characterAttributesMargin = 5;
    std::vector<std::string> persistentPlayerKeys;  // what a player keeps when he is cleared for another room
    sim::PlayerAttributesConfigurationLink attributesDisabledConfiguration;  // in rooms where progress doesn't count
    sim::RuntimeConfig preGameConfigDefaults;
    sim::RuntimeConfig quickMatchConfig;
    sim::RuntimeConfig rankedMatchConfig;

    // --- The match that is played or prepared ---
    bool gameRunning = false;      // the match itself, not what players do while they wait for others
    bool isMatchMaking = false;    // a quick or ranked room is being filled
    bool mainGameStarted = false;  // the match for which it was filled
    bool isRankedMatch = false;
    bool rankedEloGrant = false;      // the result of this match changes the player's rating
    bool scoresCalculated = false;    // and has done so
    bool loadedFromSnapshot = false;  // the player came while the match ran
    sim::RuntimePlayer playerConfig;  // the local player as every session gets him
    InventoryActiveCharacterGear characterActiveGear;
    std::optional<int> LocalPlayerTeamId;
    std::optional<sim::RuntimeConfig> currentRuntimeConfig;  // of the last match that was started

    // --- The room ---
    RoomTypes roomType = RoomTypes::None;
    std::string roomName;
    RankedRoomProperties roomProperties;
    std::vector<std::string> spectators;  // by name
    double countdownTimer = 0;            // seconds left
    bool countdownTimerStarted = false;
    bool betweenClosingAndReplacing = false;
    int currentMargin = 0;         // how far apart two ratings may be by now
    bool snapshotLoading = false;  // the player is on his way into a match that runs
    bool rejoinRoomFound = false;  // there is a match to come back to
    std::string rematchRoomName;   // where the rematch is played, while players move there

    // --- Searching, in MatchManagerSearch.cpp ---
    void JoinOrCreateQuickMatch();
    void JoinOrCreateRankedMatch();
    void OnCancelSearching();  // from any step of a match, or of the way into one, back to the menu
    bool IsLeaving() const { return cancelRoutine.IsRunning(); }
    static int PlayerElo();
    bool RoomIsFull() const;

    // --- Matches set up by hand, in MatchManagerCustom.cpp: of a custom room, a lesson, a rematch ---
    // `arena` is the name of its scene, `spawnPlayers` sends the local player into it. The session's place among others
    // is found when it starts: the master of the room offers `parameters`, and everybody plays what he has offered.
    void StartCustomMatch(std::string guid, std::optional<sim::RuntimePlayer> localPlayer,
        SimStartParameters parameters, bool spawnPlayers, std::string arena, bool isLateJoin = false,
        std::function<void()> callbackAfterAssetsLoaded = {});
    static std::vector<sim::PlayerConfig> TryGetOtherPlayers();  // who fight here too
    // Follows the text by which a friend's room is advertised. Calls one of the two in any case.
    void JoinRoom(const std::string& message, std::function<void()> success, std::function<void()> failure);
    static std::string GetJoinRoomMessage(RoomTypes roomType);  // empty when there is no room that others could enter
    static void ConfigurePlayerGear(const InventoryActiveCharacterGear& activeGear, sim::PlayerConfigGear& gearConfig);

    // --- The next match with the same players, in MatchManagerRematch.cpp ---
    void AskForRematch();
    bool StartRematch();  // once everybody has asked; whether it begins

    // --- Back into a match that runs, in MatchManagerRejoin.cpp ---
    bool MayRejoin() const;  // there is one to come back to, or nobody has looked yet
    void Rejoin();           // the last one; `rejoinRoomFound` tells whether it is there

    // --- Ratings, in MatchManagerRanked.cpp ---
    static const RankedConfig& Ranked();  // the rules in force
    // The player's new rating. Both won or both lost is a draw.
    int UpdateEloRating(bool teamOneHasWon, bool teamTwoHasWon);
    void OnDisconnectedUpdateEloRating();  // who leaves a ranked match has lost it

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
    void OnRoomFailed(const std::string& reason);
    void CountSpectator(const RoomMember& player, bool isWatching);
    void HandlePhotonPlayerMessage(const PropertyTable& changed);
    void OnAssignPlayerSpot(const RoomMember& player);
    void UpdatePlayerText() const;
    static void ShowToast(const std::string& key);
    static void ShowToast(const RoomMember& player, const std::string& key);  // "Ada has left"

    // Searching
    void Search(bool ranked);
    Routine CRSearch();
    Routine CRJoinLobby(CloudRegionCode region = CloudRegionCode::none);
    void PreparePlayer();
    void CreateQuickMatchRoom();
    RoomOptions MatchRoomOptions(RoomTypes type, int places);  // opens all places
    void LookForOthers();                                      // while the room has a free place
    void StopLookingForOthers();
    Routine CRReplacePlayersWithBots();
    bool AwaitsRoom() const { return isMatchMaking && !startRoutine.IsRunning(); }  // he has asked for one
    void CreateMatchRoom();
    void GiveUp();  // says that there is no way into the match
    Routine CRCancelSearching();
    void ForgetMatchMaking();
    Routine CRLoadMenu();

    // Searching for players of like rating, in MatchManagerRankedSearch.cpp
    int RankedEloToUseForMatchMaking() const;
    int LowerBoundery() const;
    int UpperBoundery() const;
    int CharacterTotalAttributes() const;
    static bool ForcedBotReplacement();  // these players never meet others
    std::string RankedRoomFilter() const;
    bool JoinRandomRankedRoom();
    PropertyTable RankedRoomEntry() const;  // by which others find the room
    void CreateRankedMatchRoom();
    void ShowRatingWindow();
    Routine CRIncreaseBounderies();
    Routine CRSearchForRankedRoom();
    bool FilterRoom(const RoomInfo& room) const;
    const RoomInfo* FindRankedMatch(const std::vector<RoomInfo>& rooms) const;
    Routine CRMoveToRankedRoom(std::string name);

    // From the first player in a room to the match, in MatchManagerStart.cpp
    Routine CRFillRoom();
    Routine CRCheckIfEveryoneIsReady();
    Routine CROfferMatch();
    Routine CRStartMainGame();
    Routine CRCheckForTimeOut();
    Routine CRStartCountdownTimer(double startTimer);
    void StopCountdownRoutine();
    static bool IsLoaded(const RoomMember& player, bool withCharacter);
    static bool EveryoneIsLoaded(bool withCharacter);

    // The session itself, in MatchManagerSession.cpp
    Routine CRLoadArena(std::string arena);
    Routine CRStartGame(std::string guid, SimStartParameters parameters, bool spawnPlayers);
    Routine CRLoadCharacters(const sim::RuntimeConfig& config);
    Routine CREnterMatch(SimStartParameters& parameters);
    static void OfferMatch(const SimStartParameters& parameters);
    static bool StartSession(SimStartParameters parameters);
    void ShutdownSim();
    void OnGameStart(sim::SimGame& game) override;
    void OnGameStartFromSnapshot(sim::SimGame& game, int tick) override;
    void SpawnPlayer(sim::SimGame& game);

    // Bots, in MatchManagerBots.cpp
    Routine CRGetRandomBots(sim::RuntimeConfig& config);
    Routine CRFillMatchWithBots(sim::RuntimeConfig& config);
    Routine CRSetBot(const CharacterConfig& character, sim::PlayerConfig& bot, int place);

    // Custom matches and rematches
    Routine CRStartCustomMatch(std::string guid, SimStartParameters parameters, bool spawnPlayers, std::string arena,
        bool isLateJoin, std::function<void()> callbackAfterAssetsLoaded);
    Routine CRJoinRoom(
        CloudRegionCode region, std::string name, std::function<void()> success, std::function<void()> failure);
    Routine CRStartRematch(SimStartParameters parameters);
    Routine CRMoveToRematchRoom(Room old, bool wasMaster);

    // Back into a match that runs
    void RememberMatch(const std::string& guid);
    bool hasLookedForLastMatch = false;
    Routine CRCheckRoomRejoinable();
    void OnRejoinFailed();
    bool JoinRoomSnapshot();  // whether the room that was entered plays already
    Routine CRGetSnapshot(SimStartParameters& parameters);
    Routine CRCatchUp();
    void GiveBackLoss();

    // Ratings
    int BookRankedMatch(std::optional<bool> hasWon);  // none for a draw
    Routine CRSetRankedRoomProperties();

    static inline Ref<MatchManager> instance;

    Subscription roomNews, accountNews;
    std::optional<MatchPlace> matchPlace;  // in the match that is being entered
    bool isMatchRefused = false;
    bool spawnPlayersUsingMatchManager = false;  // the local player has to be sent once the session runs
    bool preGameHudHiddenForPaused = false;
    RoutineHandle startRoutine;  // towards the match, whatever kind it is
    RoutineHandle replaceRoutine;
    RoutineHandle widenRoutine, rankedSearchRoutine;
    RoutineHandle startCountdownTimerRoutine;
    RoutineHandle timeOutRoutine;
    RoutineHandle cancelRoutine;
};

}  // namespace vorlan
