/*
 * Follows the player into rooms, through the search for rivals and the match itself, and out
 * again. The room service reports through the On methods, which move the phase on, start or stop
 * the routines that do the waiting, and tell the player what happened. Its answers may come late,
 * so many handlers first ask the phase, the awaited room, the rejoin and the rematch whether the
 * news still matters. OnFrame does what has to be watched all the time: it catches up with a lost
 * match and keeps texts and overlays right.
 */
#include "match/flow/MatchManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Random.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"
#include "match/flow/GameManager.h"
#include "match/flow/LoadingScreenManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/kernel/KernelJson.h"

#include <algorithm>
#include <limits>

namespace vorlan {

VORLAN_COMPONENT(MatchManager, SimCallbacks,
    (preGameHud, playersInRoomText, countdownTimerText, cancelOverlay, loadingOverlay, roomSnapshotOverlay,
        roomSnapshotErrorPanel, roomSnapshotErrorText, unableToConnectToRoom, matchBeginsWaitTime, totalSnapshotTimeout,
        maxCollectRatingWaitTime, minWaitTimeForSearching, maxWaitTimeForSearching, maxRejoinWaitTime, roomMaxPlayers,
        characterAttributesMargin, persistentPlayerKeys, attributesDisabledConfiguration, preGameConfigDefaults),
    (OnCancelSearching))

using namespace PhotonExtensionMethods;

static constexpr const char* CrownsKey = "AmountOfCrownsToTrailInMenu";

void MatchManager::OnCreate() {
    // A second one goes before it signs up for the news of the room, so nothing is handled twice.
    if (instance) return Destroy(&Object());  // the first one stays
    instance = this;
    KeepAcrossScenes(Object());
    roomNews = Realtime().Add(*this);
}

void MatchManager::OnStart() {
    // Stands before the return below, because the way back to a room is looked for without a
    // backend too.
    StartRoutine(rejoin.CRCheckRoomRejoinable());
    auto* backend = PlayFabManager::Instance();
    if (!backend) return;
    accountNews = backend->OnAccountInfoRetrieved.Add(
        [] { SetValueToDate(Realtime().LocalPlayer(), PlayFabManager::Instance()->Account.TotalValueToDateInUSD()); });
}

void MatchManager::OnDestroy() {
    // The duplicates that OnCreate destroys come through here as well, and must not clear the flag
    // for the one that stays.
    if (instance == this) SkipSimLocalDebugger = false;
}

void MatchManager::OnFrame() {
    const sim::SimGame* game = GameManager::Game();
    // The loss is seen in each frame until it is mended. Without this check every frame would
    // start another routine.
    const bool isBusy = startRoutine.IsRunning() || IsLeaving();
    // Either the simulation itself asks for a snapshot, or a moment has been loaded while the
    // match was running.
    const bool isLost = game && (game->NeedsSnapshot() || (isMomentLoaded && GameRunning()));
    if (isLost && !isBusy) startRoutine = StartRoutine(CRCatchUp());
    if (IsMatchMaking() && playersInRoomText) UpdatePlayerText();
    if (!preGameHud) return;
    SceneObject& overlay = preGameHud->Object();
    // In a ranked room the countdown stays hidden even while its timer runs.
    if (IsMatchMaking() && preGameHud->countdown)
        preGameHud->countdown->SetActive(countdownTimerStarted && IsQuickMatchRoom());
    // The flag remembers that the pause hid the overlay. One that was hidden before the pause
    // doesn't set it and so isn't brought up afterwards, and the exchange clears it, so that the
    // overlay is shown once.
    if (VorlanManager::IsPaused && overlay.IsActive()) {
        overlay.SetActive(false);
        preGameHudHiddenForPaused = true;
    } else if (!VorlanManager::IsPaused && std::exchange(preGameHudHiddenForPaused, false)) {
        overlay.SetActive(true);
    }
}

bool MatchManager::IsQuickMatchRoom() { return GetRoomType(Realtime().CurrentRoom()) == RoomTypes::QuickMatch; }
bool MatchManager::IsRankedRoom() { return GetRoomType(Realtime().CurrentRoom()) == RoomTypes::RankedMatch; }
bool MatchManager::LocalGame() { return Realtime().OfflineMode() || !VorlanManager::onlineMode; }

// A match that others look for as well.
static bool IsSearched(RoomTypes type) { return type == RoomTypes::QuickMatch || type == RoomTypes::RankedMatch; }

// Searching and Gathering count whatever the type of the room. On entering a match the type
// decides, so friends who enter theirs aren't matchmaking.
bool MatchManager::IsMatchMaking() const {
    if (phase == MatchPhase::Entering) return IsSearched(roomType);
    return phase == MatchPhase::Searching || phase == MatchPhase::Gathering;
}

// This overlaps with IsMatchMaking: while a quick match is being entered, both are true.
bool MatchManager::MainGameStarted() const {
    return IsSearched(roomType) && (phase == MatchPhase::Entering || phase == MatchPhase::Running);
}

// A simulation that runs while rivals are still looked for. Because of the overlap in the phase
// Entering, MainGameStarted has to be ruled out too.
bool MatchManager::IsWarmingUp() const { return IsMatchMaking() && !MainGameStarted() && GameManager::SimRunning(); }

bool MatchManager::IsBetweenRooms() const { return rematch.IsMoving() && !Realtime().InRoom(); }

// Becomes true when the frame itself says that the game has started, not when the phase turns to
// running. After the end the phase is enough, as there may be no frame left to ask.
bool MatchManager::RankedEloGrant() const {
    if (!IsRankedMatch()) return false;
    const bool hasBegun =
        GameRunning() && GameManager::SimRunning() && GameManager::CurrentFrame()->Global().GameStarted;
    return hasBegun || phase == MatchPhase::Ended;
}

// The warm-up in a searched room doesn't count, and neither does a tutorial. Without a
// configuration the answer is yes.
bool MatchManager::IsAnActualMatch() const {
    if (IsMatchManagerControlledRoom() && !MainGameStarted()) return false;
    return !currentRuntimeConfig || !currentRuntimeConfig->GameConfig.TutorialEnabled();
}

int MatchManager::AmountOfCrownsToTrailInMenu() { return Preferences::Current().GetInt(CrownsKey); }
void MatchManager::SetAmountOfCrownsToTrailInMenu(int amount) { Preferences::Current().SetInt(CrownsKey, amount); }

void MatchManager::UpdatePlayerText() const {
    const Room* room = Realtime().CurrentRoom();
    const std::vector<const RoomMember*> players = GetPlayablePlayers(room);
    std::string text;
    // Runs over the places and not the players, so free places show as well: with one of two taken
    // the text is "1. Thor" and below it "2. -".
    for (int i = 0; i < GetMaxPlayablePlayers(room); ++i) {
        const std::string name = size_t(i) < players.size() ? GetPlayerName(*players[size_t(i)]) : "-";
        text += Format(i > 0 ? "\n{0}. {1}" : "{0}. {1}", {i + 1, name});
    }
    playersInRoomText->text = text;
}

void MatchManager::ShowToast(const std::string& key) {
    if (const auto* root = VorlanManager::Instance()) root->ShowToast(key, true, {}, ToastLocation::Top);
}

// What was said before has nothing to do with them.
bool MatchManager::AreRivalsShown() {
    const LoadingScreenManager* screen = LoadingScreenManager::Instance();
    return screen && screen->LoadingScreenVisible();
}

void MatchManager::ShowToast(const RoomMember& player, const std::string& key) {
    const auto* root = VorlanManager::Instance();
    const Room* room = Realtime().CurrentRoom();
    if (!root || !room) return;
    // Remembers the room, whether the match ran and whether the rivals were shown when the message
    // was made. If one of them has changed when it is asked, the message is out of date. The name
    // is copied, since the room may be gone by then, and InRoom is asked before the room is read.
    const auto isStillNews = [name = room->Name, wasRunning = Instance()->GameRunning(), wereShown = AreRivalsShown()] {
        return Realtime().InRoom() && Realtime().CurrentRoom()->Name == name &&
               Instance()->GameRunning() == wasRunning && AreRivalsShown() == wereShown;
    };
    root->ShowToast(
        {.text = GetPlayerName(player) + " " + LocalizationManager::GetLocalizedValue(key), .isTrue = isStillNews},
        ToastLocation::Top);
}

void MatchManager::OnCreatedRoom() {
    // The whole range of an int is used, so a seed may be negative.
    if (!IsMatchManagerControlledRoom())
        SetSeed(RandomInt(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

// He may have changed his mind since he asked for it. On his way to a friend he may wait in a room of his own.
bool MatchManager::IsWanted(const Room& entered) const {
    // While he leaves or searches, a room is welcome if one is still awaited. Otherwise the
    // awaited room counts as long as he rejoins or follows a friend, and any other is refused
    // during a rejoin, or on the way to a friend when its match has started.
    if (IsLeaving() || IsMatchMaking()) return AwaitsRoom();
    if (entered.Name == awaitedRoom) return SnapshotLoading() || wayToFriend.IsRunning();
    return !(SnapshotLoading() || (wayToFriend.IsRunning() && IsStarted(&entered)));
}

void MatchManager::OnJoinedRoom() {
    const Room& room = *Realtime().CurrentRoom();
    const bool isWanted = IsWanted(room);
    // Cleared after IsWanted, which compares with it.
    if (room.Name == awaitedRoom) awaitedRoom.clear();
    if (!isWanted) return void(Realtime().LeaveRoom(LeadsWayBackTo(room.Name)));
    SkipSimLocalDebugger = true;
    if (Platform::Current().isDevelopmentBuild) Realtime().SetLocalProperties({{PlayerKeys::Develops, true}});
    roomType = GetRoomType(&room);
    roomName = room.Name;
    roomRegion = Realtime().CurrentRegion();
    spectators.clear();
    for (const RoomMember& player : room.Players)
        if (IsSpectator(player)) spectators.push_back(player.NickName);
    if (!rematch.IsMoving() && JoinRoomSnapshot()) return;
    // JoinRoomSnapshot would have returned above if it had taken over, so a rejoin still under way
    // has failed.
    if (SnapshotLoading()) return OnRejoinFailed();
    if (!IsMatchManagerControlledRoom()) return;
    // A room for searched matches is of no use to somebody who doesn't search.
    if (!IsMatchMaking()) return void(Realtime().LeaveRoom());
    phase = MatchPhase::Gathering;
    // The index serves as the team too, so everybody fights for himself: the player with index 1
    // is team 1.
    playerConfig.PlayerConfig.IndexInRoom = playerConfig.PlayerConfig.TeamId = GetRoomIndex(Realtime().LocalPlayer());
    OnPhotonCustomRoomPropertiesChanged(room.Properties);  // the countdown may be running
    search.LookAround();
    ShutdownSim();  // he may have warmed up since his last line broke
    startRoutine = StartRoutine(CRFillRoom());
}

void MatchManager::OnLeftRoom() {
    if (!SnapshotLoading()) SetShown(roomSnapshotOverlay, false);
    matchPlace.reset();
    isMomentLoaded = false;  // in a match that he may never have seen
    // To leave one room on the way to the next is no end of the search, the rejoin or the rematch,
    // so nothing is cancelled then.
    const bool isOnHisWay = phase == MatchPhase::Searching || SnapshotLoading() || rematch.IsMoving();
    if (phase == MatchPhase::None) roomType = RoomTypes::None;
    if (isOnHisWay || LocalGame() || phase == MatchPhase::None || IsLeaving()) return;
    // He was warming up when the line went, so the search goes on instead of ending.
    if (IsWarmingUp() && Realtime().IsIdle()) return SearchOn();
    // Who left by himself has returned above. If the line still works, the others must have done
    // it.
    const bool isPutOut = IsMatchMaking() && !Realtime().IsIdle();  // by the others, for whom he was too slow
    if (isPutOut) ShowToast("toasts.room.put_out");
    OnCancelSearching();
}

// Of a match the arena's own manager tells.
void MatchManager::OnConnectionFail() {
    const auto* root = VorlanManager::Instance();
    if (root && root->InMenuScene() && Realtime().InRoom()) TellWhyLineEnded();
}

void MatchManager::TellWhyLineEnded() {
    ShowToast(Realtime().IsReplaced() ? "toasts.room.elsewhere" : "toasts.room.lost_connection");
}

void MatchManager::OnDisconnectedFromPhoton() {
    if (AwaitsRoom()) SearchOn();  // nobody will answer any more
}

// The ranked room that he wanted to move to may be full by now.
void MatchManager::OnPhotonJoinRoomFailed(const std::string& reason) {
    // In a ranked search a failed move is no error for the player: he opens a room and lets others
    // find him.
    if (IsMatchMaking() && IsRankedMatch()) search.CreateRoom();
    else OnRoomFailed(reason);
}

void MatchManager::OnPhotonRandomJoinFailed(const std::string&) {
    // No room was free, so he opens one. If he has stopped waiting meanwhile, none is made.
    if (AwaitsRoom()) search.CreateRoom();
}

void MatchManager::OnRoomFailed(const std::string& reason) {
    LogWarning("There is no way into the room: {0}", reason);
    PlayFabManager* backend = PlayFabManager::Instance();
    if (backend && backend->LoggedIn()) backend->ClientGetTitleData();  // the others may have newer content
    // Outside a search the log and the newer content are all. In a search the player sees the
    // error, and the search ends.
    if (!IsMatchMaking()) return;
    ShowRoomError();
    OnCancelSearching();
}

// Who has his place already hears that nobody else came to fight. With friends he was in a room, and returns there.
void MatchManager::OnMatchRefused(const std::string& reason) {
    LogWarning("The match can't be entered: {0}", reason);
    // Set even for somebody without a place, before the return.
    isMatchRefused = true;
    if (!matchPlace) return;
    ForgetWayBack();
    if (IsMatchManagerControlledRoom()) GoOnWaiting();
    else MeetAgain(*Realtime().CurrentRoom());
}

void MatchManager::OnPhotonPlayerConnected(const RoomMember& player) {
    // The order of the cases matters. A player who comes into a running match can only be
    // returning, and a ranked opponent is announced without his name. A spectator of a running
    // match gets no message unless a rematch is moving, but he is counted below.
    if (GameRunning() && !IsSpectator(player)) ShowToast(player, "toasts.room.coming_back");
    else if (!GameRunning() && IsRankedMatch()) ShowToast("toasts.room.opponent_found");
    else if (!GameRunning() && !rematch.IsMoving()) ShowToast(player, "toasts.room.joined_room");
    else if (rematch.IsMoving()) {
        // The screen that shows the rivals comes at once, and ends what was said before it.
        StartRoutine([this, player]() -> Routine {
            // If the screen doesn't come, the message is shown after maxRejoinWaitTime all the
            // same.
            co_await UntilOrAfter(maxRejoinWaitTime, AreRivalsShown);
            ShowToast(player, "toasts.room.joined_room");
        });
    }
    if (IsSpectator(player)) CountSpectator(player, true);
}

// Whoever is out already needs none.
static bool IsReplacedByBot(const RoomMember& player) {
    if (!GameManager::SimRunning()) return false;
    for (const sim::Character& character : GameManager::CurrentFrame()->GetAllCharacters()) {
        const sim::CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
        // A fighter with his index who isn't out yet goes on without him.
        if (info.RoomIndex == GetRoomIndex(player) && !info.IsGameOver) return true;
    }
    return false;
}

// With friends, though the player may be looking at something else just now.
bool MatchManager::IsGettingReady() const {
    const auto* root = VorlanManager::Instance();
    return root && root->InMenuScene() && !IsMatchManagerControlledRoom() && !rematch.IsMoving();
}

void MatchManager::OnPhotonPlayerDisconnected(const RoomMember& player) {
    // The list is asked too, so that somebody noted as a spectator still counts as one when his
    // properties no longer say so.
    const bool hasWatched = IsSpectator(player) || std::ranges::find(spectators, player.NickName) != spectators.end();
    if ((GameRunning() || IsGettingReady()) && !hasWatched)
        ShowToast(player, IsReplacedByBot(player) ? "toasts.room.left_to_bot" : "toasts.room.left_game");
    if (hasWatched) CountSpectator(player, false);
    else if (HasEnded()) goneAhead.push_back(player);
    rematch.OnPlayerLeft(player);
    search.LookAround();
    // From here on the room itself is changed, which is up to the host of a room of friends.
    if (!Realtime().IsMasterClient() || IsMatchManagerControlledRoom()) return;
    // While a match is brought up nobody could enter it yet.
    const bool isOpen = Realtime().CurrentRoom()->Open;
    // The place that has become free can be taken again. After the end the room stays as it is.
    if (!isOpen && !HasEnded() && phase != MatchPhase::Entering) Realtime().SetOpen(true);
    // A spectator who goes leaves no gap in the match, so the room stays as it was.
    if (GameRunning() && !hasWatched) SetIsPrivate(true);
}

// He is now the one whom others look for.
void MatchManager::OnMasterClientSwitched(const RoomMember&) { search.LookAround(); }

void MatchManager::CountSpectator(const RoomMember& player, bool isWatching) {
    auto listed = std::ranges::find(spectators, player.NickName);
    // Names aren't checked for doubles: two calls for one arrival would list him twice, and a
    // departure removes one entry.
    if (isWatching) spectators.push_back(player.NickName);
    else if (listed != spectators.end()) spectators.erase(listed);
    // A routine that already runs compares the amount again in its next round, so a second one
    // isn't needed.
    if (!spectatorsRoutine.IsRunning()) spectatorsRoutine = StartRoutine(CRTellSpectatorsAmount());
}

// Strangers may come and go all the time, and the service would hang up on a host who told each of them.
Routine MatchManager::CRTellSpectatorsAmount() {
    // Asked in each round, because the role of the host may pass to another during the wait.
    while (Realtime().IsMasterClient()) {
        const Room* room = Realtime().CurrentRoom();
        // Everybody in the room less those who play: five inside with two players make three
        // spectators.
        const int amount = int(room->Players.size()) - GetPlayablePlayerCount();
        // Ends when the room already shows the right amount. Until then it is told once in a
        // quarter of a second at most, so ten who come within that time cost one message.
        if (amount == GetSpectatorsAmount(room)) co_return;
        SetSpectatorsAmount(amount);
        co_await RealSeconds(0.25f);
    }
}

void MatchManager::OnPhotonCustomRoomPropertiesChanged(const PropertyTable& changed) {
    if (!IsMatchManagerControlledRoom() || MainGameStarted()) return;
    if (!changed.contains(RoomKeys::StartTimer)) return;
    // A new start time replaces the old countdown. If the key comes without a number, the
    // countdown stops and none follows.
    StopCountdownRoutine();
    if (const auto began = TryGetProperty<double>(changed, RoomKeys::StartTimer))
        startCountdownTimerRoutine = StartRoutine(CRStartCountdownTimer(*began));
}

void MatchManager::OnPhotonPlayerPropertiesChanged(const RoomMember& player, const PropertyTable& changed) {
    const bool isLocal = player.ActorNumber == Realtime().LocalPlayer().ActorNumber;
    if (isLocal) HandlePhotonPlayerMessage(changed);
    // The host alone counts here, and a change has to bring both keys.
    if (Realtime().IsMasterClient() && changed.contains(PlayerKeys::Spectator) && changed.contains(PlayerKeys::Initial))
        CountSpectator(player, IsSpectator(changed));
}

void MatchManager::HandlePhotonPlayerMessage(const PropertyTable& changed) {
    const auto message = TryGetRecord<RoomMessage>(changed, PlayerKeys::Message);
    // Most other changes of his properties carry no message and end here.
    if (!message) return;
    const auto* root = VorlanManager::Instance();
    auto translate = [](const std::string& words) {  // masters write English
        return LocalizationManager::GetLocalizedValueWithPrefix("menu.room.told", words, words);
    };
    if (!message->Silent && root)
        root->ShowToast({translate(message->Message), translate(message->Header)}, ToastLocation::Top);
    // Stands apart from the toast, so a silent message can send him out as well.
    if (message->LeaveRoom) OnCancelSearching();
}

// Somebody else takes care of the room while this device sleeps. Alone, nobody is kept waiting. He may be on his way out of it.
void MatchManager::OnPause(bool paused) {
    const bool isInside = Realtime().InRoom() && Realtime().ConnectedAndReady();
    if (!paused || !isInside || !VorlanManager::onlineMode) return;
    // Without the lead nobody depends on this device, and a running match isn't given up for a
    // pause.
    if (!Realtime().IsMasterClient() || GameRunning()) return;
    const std::vector<const RoomMember*> others = Realtime().OtherPlayers();
    // The first of the others takes over. If there is nobody or the service declines, the room is
    // left below.
    if (!others.empty() && Realtime().SetMasterClient(others.front()->ActorNumber)) return;
    // In a search a running simulation may be the warm-up, so it doesn't count as begun; with
    // friends it does.
    const bool hasBegun = IsMatchMaking() ? MainGameStarted() : GameManager::SimRunning();
    if (!hasBegun) OnCancelSearching();
}

}  // namespace vorlan
