// The way back into a match that was left, and into one that runs already.

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/FrameSetup.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/MatchmakingPhotonConnecter.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

void MatchManager::RememberMatch(const std::string& guid) {
    FrameSetup* memory = FrameSetup::Instance();
    if (!memory) return;
    FrameSetupData& last = memory->FrameData();
    if (last.LastRoom != roomName) last = {.LastRoom = roomName};  // else he comes back, and his loss is given back
    last.LastClientId = guid;
    last.Region = Realtime().CurrentRegion();
    last.RoomType = roomType;
    last.IsSpectator = IsSpectator(Realtime().LocalPlayer());
    memory->SaveFrameData();
}

// In the menu, asks the region where the player last fought whether his place is still kept.
Routine MatchManager::CRCheckRoomRejoinable() {
    constexpr int MostMisses = 15;  // by then the service has forgotten the line of a game that died
    int misses = 0;
    auto* lists = Object().GetComponent<MatchmakingPhotonConnecter>();
    if (!lists) co_return;
    bool hasCome = false;
    const Subscription news = lists->RoomListUpdated.Add([&] { hasCome = true; });
    for (;; co_await RealSeconds(2)) {
        FrameSetup* memory = FrameSetup::Instance();
        const PlayFabManager* backend = PlayFabManager::Instance();
        const bool isElsewhere = isMatchMaking || Realtime().InRoom() || !backend || !backend->FullyLoggedIn();
        if (isElsewhere || !memory || !memory->FrameData().IsValid()) {
            rejoinRoomFound = false;
            misses = 0;
            continue;
        }
        lists->Connect(memory->FrameData().Region);
        // The service may still hold the line of a game that has died. A new one takes its place and frees his seat.
        if (Realtime().IsIdle())
            Realtime().Connect(memory->FrameData().Region, VorlanManager::Instance()->PhotonGameVersion());
        co_await UntilOrAfter(maxRejoinWaitTime, [=] { return lists->Connected(); });
        hasCome = false;
        // No room is of that kind, so the list has only the one that keeps his place.
        if (!lists->GetCustomRoomList(DefaultLobby, "C0 = 0")) continue;
        co_await UntilOrAfter(maxRejoinWaitTime, [&] { return hasCome; });
        hasLookedForLastMatch = true;
        const std::vector<RoomInfo>& rooms = lists->GetRoomList();
        const bool isThere = std::ranges::find(rooms, memory->FrameData().LastRoom, &RoomInfo::Name) != rooms.end();
        if (hasCome) misses = isThere ? 0 : misses + 1;
        if (misses >= (rejoinRoomFound ? 1 : MostMisses)) memory->ResetFrameData();  // it is over
        rejoinRoomFound = hasCome && isThere;
    }
}

bool MatchManager::MayRejoin() const {
    FrameSetup* memory = FrameSetup::Instance();
    return rejoinRoomFound || (!hasLookedForLastMatch && memory && memory->FrameData().IsValid());
}

void MatchManager::Rejoin() {
    FrameSetup* memory = FrameSetup::Instance();
    const bool isBusy = isMatchMaking || startRoutine.IsRunning() || IsLeaving();
    if (isBusy || !memory || !memory->FrameData().IsValid()) return;
    SetShown(roomSnapshotOverlay, true);
    snapshotLoading = true;
    VorlanManager::onlineMode = true;
    const FrameSetupData& last = memory->FrameData();
    auto matchIsOver = [this] {  // yet his friends are still in the room
        SetShown(roomSnapshotOverlay, false);
    };
    startRoutine = StartRoutine(CRJoinRoom(last.Region, last.LastRoom, matchIsOver, [this] { OnRejoinFailed(); }));
}

void MatchManager::OnRejoinFailed() {
    if (auto* memory = FrameSetup::Instance()) memory->ResetFrameData();
    rejoinRoomFound = false;
    GiveUp();
}

bool MatchManager::JoinRoomSnapshot() {
    const Room* room = Realtime().CurrentRoom();
    const auto arena = GetArena(room);
    if (!IsStarted(room) || !arena || arena->Arena.empty()) return false;
    SetShown(roomSnapshotOverlay, true);
    StartCustomMatch(accounts::AccountsClient::NewRequestId(), std::nullopt, {.Mode = sim::SimGameMode::Multiplayer},
        false, arena->Arena, true);
    return true;
}

// The others play on meanwhile, so their frame may be as much newer than the player's entry as it took to come.
Routine MatchManager::CRGetSnapshot(SimStartParameters& parameters) {
    constexpr double Grace = 1;  // in seconds, for the way of the news that he has entered
    FrameSetup* memory = FrameSetup::Instance();
    if (!memory) co_return;
    const double asked = Time().unscaledElapsed;
    const int closedTick = matchPlace->ClosedTick;
    memory->GetCurrentSnapshot();
    co_await UntilOrAfter(totalSnapshotTimeout, [=] { return !memory->IsOnItsWay(); });
    parameters.Snapshot = memory->Snapshot();
    if (!parameters.Snapshot) co_return void(parameters.Connection = nullptr);
    const double seconds = Time().unscaledElapsed - asked + Grace;
    parameters.ClosedTick = closedTick + int(seconds * parameters.SessionConfig.TicksPerSecond);
}

// Away for so long that the room has forgotten what was played, he enters the match anew.
Routine MatchManager::CRCatchUp() {
    snapshotLoading = true;
    SetShown(roomSnapshotOverlay, true);
    SimStartParameters parameters = SimRunner::Default()->Parameters();
    parameters.Connection = nullptr;
    parameters.Snapshot.reset();
    co_await CREnterMatch(parameters);
    SetShown(roomSnapshotOverlay, false);
    if (!parameters.Connection || !StartSession(std::move(parameters))) GiveUp();
}

void MatchManager::OnGameStartFromSnapshot(sim::SimGame& game, int) {
    const sim::Frame& frame = static_cast<sim::Frame&>(game.Current());
    loadedFromSnapshot = true;
    snapshotLoading = false;
    SetShown(roomSnapshotOverlay, false);
    mainGameStarted = IsMatchManagerControlledRoom();
    isRankedMatch = rankedEloGrant = IsRankedRoom();
    currentRuntimeConfig = frame.RuntimeConfig();
    if (game.LocalPlayers().empty()) return;  // bots among themselves
    const sim::RuntimePlayer* player = frame.GetPlayerData(sim::SimPlayerRef::FromSeat(game.LocalPlayers().front()));
    if (!player) return SpawnPlayer(game);  // the others have begun without him
    playerConfig = *player;
    LocalPlayerTeamId = player->PlayerConfig.TeamId;
    GiveBackLoss();
}

// Whoever comes back hasn't lost after all.
void MatchManager::GiveBackLoss() {
    FrameSetup* memory = FrameSetup::Instance();
    if (!memory || memory->FrameData().LastRoom != roomName || !memory->FrameData().IsLossCounted) return;
    PlayFabAccount::Instance().TitleData.ResetRejoinStatistics(true);
    LeaderboardData::UpdateEloRating(
        -memory->FrameData().EloDeltaGranted, GetCharacterId(playerConfig.PlayerConfig), {});
    memory->FrameData().IsLossCounted = false;
    memory->SaveFrameData();
}

}  // namespace vorlan
