// Matches that somebody has set up, and the way into a friend's room.

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "match/flow/LoadingScreenManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/ReachRooms.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"

#include <boost/algorithm/string/split.hpp>

namespace vorlan {

using namespace PhotonExtensionMethods;

// The local player is told apart by his actor number and left out, as callers such as the loading
// screen get him separately.
std::vector<sim::PlayerConfig> MatchManager::TryGetOtherPlayers() {
    std::vector<sim::PlayerConfig> others;
    for (const RoomMember* player : GetPlayablePlayers(Realtime().CurrentRoom()))
        if (player->ActorNumber != Realtime().LocalPlayer().ActorNumber) others.push_back(AsSeatedPlayer(*player));
    return others;
}

void MatchManager::StartCustomMatch(std::string guid, std::optional<sim::RuntimePlayer> localPlayer,
    SimStartParameters parameters, bool spawnPlayers, std::string arena, bool isLateJoin,
    std::function<void()> callbackAfterAssetsLoaded) {
    // Has to be set before the arena is loaded, or the arena would start a session of its own.
    SkipSimLocalDebugger = true;
    goneAhead.clear();
    // Without a local player the default replaces whatever an earlier match left here.
    playerConfig = localPlayer.value_or(sim::RuntimePlayer());
    roomType = GetRoomType(Realtime().CurrentRoom());
    // A late joiner counts as returning, so SnapshotLoading holds for him from now on, before the
    // routine has taken its first step.
    phase = isLateJoin ? MatchPhase::Returning : MatchPhase::Entering;
    // An earlier start is stopped first, so that no two routines lead into a match at once.
    StopRoutine(startRoutine);
    startRoutine = StartRoutine(CRStartCustomMatch(std::move(guid), std::move(parameters), spawnPlayers,
        std::move(arena), isLateJoin, std::move(callbackAfterAssetsLoaded)));
}

Routine MatchManager::CRStartCustomMatch(std::string guid, SimStartParameters parameters, bool spawnPlayers,
    std::string arena, bool isLateJoin, std::function<void()> callbackAfterAssetsLoaded) {
    if (callbackAfterAssetsLoaded) callbackAfterAssetsLoaded();
    LoadingScreenManager* screen = LoadingScreenManager::Instance();
    if (screen) {
        screen->StartLoadingScreen(playerConfig.PlayerConfig, parameters.RuntimeConfig, TryGetOtherPlayers(),
            IsSpectator(Realtime().LocalPlayer()));
    }
    // Whoever meets nobody sees that he is on his way, before the arena is loaded.
    SetShown(loadingOverlay, !screen || !screen->LoadingScreenVisible());
    // One frame passes so that the overlay can be drawn before the loading begins.
    co_await NextFrame();
    co_await CRLoadArena(arena);
    // Told only once the arena is there, by late joiners too, since the others' wait below depends
    // on who has loaded.
    Realtime().SetLocalProperties({{PlayerKeys::SceneLoaded, true}});
    if (!isLateJoin) {
        // Whoever takes longer comes into the running match.
        StartRoutine(CRTellWhoIsAwaited());
        // Goes on as soon as everyone is loaded, or after matchBeginsWaitTime, 10 seconds by
        // default. The wait for the loading screen after it has no such limit.
        co_await UntilOrAfter(matchBeginsWaitTime, EveryoneIsLoaded);
        if (screen) co_await Until([screen] { return screen->IsLoadingScreenDone(); });
    }
    if (Realtime().IsMasterClient()) SetStarted(true);
    co_await CRStartGame(std::move(guid), std::move(parameters), spawnPlayers);
    co_await CRShowArena();
}

// Region, type and room name, parted by bars. JoinRoom accepts exactly three parts, so a name
// mustn't contain a bar itself. The type is the caller's word and isn't read from the room.
std::string MatchManager::GetJoinRoomMessage(RoomTypes roomType) {
    const Room* room = Realtime().CurrentRoom();
    if (!VorlanManager::onlineMode || !room) return "";
    return Format("{0}|{1}|{2}", {EnumName(Realtime().CurrentRegion()), EnumName(roomType), room->Name});
}

void MatchManager::JoinRoom(const std::string& message, const std::string& friendId, std::function<void()> success,
    std::function<void()> failure, bool watches) {
    std::vector<std::string> parts;
    boost::split(parts, message, [](char letter) { return letter == '|'; });
    // Region and type stay empty unless there are three parts, so parts[2] is read further down
    // only when it exists.
    const auto region = parts.size() == 3 ? ToEnum<CloudRegionCode>(parts[0]) : std::nullopt;
    const auto type = parts.size() == 3 ? ToEnum<RoomTypes>(parts[1]) : std::nullopt;
    if (!region || !type) LogError("JoinRoomMessage is malformed! Message: {0}", message);
    // Asked before any callback, which is why a banned player gets neither, even for a malformed
    // text.
    if (PlayFabManager::Instance()->CheckAccountBanned()) return;
    // An empty type is unequal to CustomRoom as well, so a malformed text ends in failure here,
    // and whatever the player was doing goes on undisturbed.
    if (!region || type != RoomTypes::CustomRoom) {  // others are only found by searching
        if (failure) failure();
        return;
    }
    // The older way has to be stopped before the handle is given the new one. The match is then
    // called off if there is one, and CRJoinRoom itself waits until the leaving is over.
    ChangeMind();
    if (phase != MatchPhase::None || !VorlanManager::Instance()->InMenuScene()) OnCancelSearching();
    wayToFriend =
        StartRoutine(CRJoinRoom(*region, parts[2], friendId, std::move(success), std::move(failure), watches));
}

// He may be at the door of a friend already, or have wanted to watch one.
void MatchManager::ChangeMind() {
    const RoomClient& room = Realtime();
    // Connected but not ready means that an answer is still due. The awaited name is kept for that
    // time, as the room may yet be entered.
    const bool isAtDoor = room.Connected() && !room.ConnectedAndReady();
    if (!isAtDoor) awaitedRoom.clear();
    // Inside a room he keeps his mark as a spectator, since he may be watching there right now.
    if (!room.InRoom()) ClearSpectator(room.LocalPlayer(), true);
    // The stopped routine calls neither success nor failure. Listeners hear of the change only
    // afterwards.
    StopRoutine(wayToFriend);
    MindChanged.Call();
}

// Texts and callbacks are taken by value because the routine outlives the call that started it.
Routine MatchManager::CRJoinRoom(CloudRegionCode region, std::string name, std::string friendId,
    std::function<void()> success, std::function<void()> failure, bool watches) {
    lastRoom.reset();
    awaitedRoom = name;
    co_await Until([this] { return !IsLeaving(); });
    RoomClient& room = Realtime();
    // A request is settled when the line is ready again or has gone idle; whether it succeeded is
    // judged after the loop.
    const auto hasAnswered = [&] { return room.ConnectedAndReady() || room.IsIdle(); };
    bool wasConnected = false;
    do {  // whoever presses right after a pause of his line may find out only now that it is dead
        if (room.Connected()) co_await UntilOrAfter(maxRejoinWaitTime, hasAnswered);  // he may be on another way
        // Decides about another round: a line that was ready before the attempt and isn't after it
        // was dead, so the loop runs again and goes through the lobby. If it wasn't ready to begin
        // with, one attempt has to do.
        wasConnected = room.ConnectedAndReady();
        // With a ready line to the right region he can move from room to room directly. Spectators
        // take the lobby, because their mark has to be set after the old room is left.
        const bool isNextDoor = room.InRoom() && wasConnected && HasLineTo(region) && !SnapshotLoading() && !watches;
        if (!isNextDoor) co_await CRJoinLobby(region);
        if (watches) SetSpectator(room.LocalPlayer(), true, true);  // whoever leaves a room is none any more
        if (isNextDoor ? room.MoveToRoom(name) : room.JoinRoom(name))
            co_await UntilOrAfter(maxRejoinWaitTime, hasAnswered);
    } while (wasConnected && !room.ConnectedAndReady());
    // Whom he wanted to follow may have come to him at the same moment.
    const Room* current = room.CurrentRoom();
    // Either the room or the friend is enough: if the friend has entered the player's room
    // meanwhile, its name differs, yet they are together.
    const bool isTogether = current && (current->Name == name || FindPlayer(*current, friendId));
    const std::function<void()>& outcome = isTogether ? success : failure;
    // A callback that was given has the last word, and the messages below appear only for a
    // failure without one. A success without a callback stays silent.
    if (outcome) outcome();
    else if (!isTogether && (room.HasOtherContent() || room.IsPutOut() || HasOnlyWeb())) ShowRoomError();
    else if (!isTogether) ShowToast(unableToConnectToRoom);
}

}  // namespace vorlan
