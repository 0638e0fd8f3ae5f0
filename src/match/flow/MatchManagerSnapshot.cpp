// The way back into a match that was left, and into one that runs already.

#include "app/OptionalParts.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/FrameSetup.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"
#include "sim/frame/Frame.h"

namespace vorlan {

using namespace PhotonExtensionMethods;

void MatchManager::RememberMatch(const std::string& guid) {
    FrameSetup* memory = FrameSetup::Instance();
    if (!memory) return;
    FrameSetupData& last = memory->FrameData();
    const std::string& player = PlayFabAccount::Instance().PlayFabId;
    const bool comesBack = last.LastRoom == roomName && last.PlayerId == player;  // and his loss is given back
    if (!comesBack) last = {.PlayerId = player, .LastRoom = roomName};
    last.LastClientId = guid;
    last.Region = Realtime().CurrentRegion();
    last.RoomType = roomType;
    last.IsSpectator = IsSpectator(Realtime().LocalPlayer());
    memory->SaveFrameData();
}

bool MatchManager::MayReturnBy(const std::string& joinRoomMessage) const {
    FrameSetup* memory = FrameSetup::Instance();
    return memory && memory->FrameData().IsValid() && joinRoomMessage.ends_with("|" + memory->FrameData().LastRoom);
}

// Another match may still wait for him while he fights bots.
bool MatchManager::LeadsWayBackTo(const std::string& room) const {
    FrameSetup* memory = FrameSetup::Instance();
    return memory && memory->FrameData().LastRoom == room;
}

void MatchManager::ForgetWayBack() {
    if (LeadsWayBackHere()) rejoin.Forget();
}

void MatchManager::RejoinLastMatch() {
    FrameSetup* memory = FrameSetup::Instance();
    const bool isBusy = phase != MatchPhase::None || startRoutine.IsRunning();
    if (isBusy || !memory || !memory->FrameData().IsValid() || PlayFabManager::Instance()->CheckAccountBanned()) return;
    ChangeMind();
    SetShown(roomSnapshotOverlay, true);
    phase = MatchPhase::Returning;
    const FrameSetupData& last = memory->FrameData();
    startRoutine = StartRoutine(CRJoinRoom(last.Region, last.LastRoom, {}, {}, [this] { OnRejoinFailed(); }));
}

// It is over, unless nobody has answered and he may try again.
void MatchManager::OnRejoinFailed() {
    if (!Realtime().ConnectedAndReady()) {
        TellWhyLineEnded();
        return OnCancelSearching();
    }
    const std::string end = Rejoin::HowItEnded(Realtime().CurrentRoom());
    rejoin.Forget();
    GiveUp(end);
}

bool MatchManager::JoinRoomSnapshot() {
    const Room* room = Realtime().CurrentRoom();
    const auto arena = GetArena(room);
    const bool isOver = !GetRematchRoomName(room).empty();
    if (!IsStarted(room) || isOver || !arena || arena->Arena.empty()) return false;
    SetShown(roomSnapshotOverlay, true);
    // Whoever left before the first tick has no fighter in there yet.
    const sim::RuntimePlayer player{AsSeatedPlayer(Realtime().LocalPlayer())};
    StartCustomMatch(accounts::AccountsClient::NewRequestId(), player, {.Mode = sim::SimGameMode::Multiplayer}, true,
        arena->Arena, true);
    return true;
}

// The others play on meanwhile, so their frame may be as much newer than the player's entry as it took to come, however
// few frames this device has drawn since.
Routine MatchManager::CRGetSnapshot(SimStartParameters& parameters, UtcTime askedToEnter) {
    constexpr std::chrono::seconds Grace{1};  // for clocks that don't run alike
    FrameSetup* memory = FrameSetup::Instance();
    if (!memory) co_return;
    const int closedTick = matchPlace->ClosedTick;
    // Whoever is there when a loaded moment goes on has its frame already.
    parameters.Snapshot = ReadSnapshot(Realtime().OfferedMatch()->Start);
    parameters.ClosedTick = closedTick;
    if (parameters.Snapshot && parameters.Snapshot->Tick == closedTick) co_return;
    memory->GetCurrentSnapshot();
    co_await UntilOrAfter(totalSnapshotTimeout, [=] { return !memory->IsOnItsWay(); });
    parameters.Snapshot = memory->Snapshot();
    if (!parameters.Snapshot) co_return void(parameters.Connection = nullptr);
    const std::chrono::duration<double> passed = Time().Utc() - askedToEnter + Grace;
    parameters.ClosedTick = closedTick + int(passed.count() * parameters.SessionConfig.TicksPerSecond);
}

// Away for so long that the room has forgotten what was played, he enters the match anew. So do all when the host has loaded
// a moment of it. Then it is another one, which nothing may reach that was said in the first.
Routine MatchManager::CRCatchUp() {
    SetShown(roomSnapshotOverlay, true);
    SimStartParameters parameters = SimRunner::Default()->Parameters();
    if (isMomentLoaded) {
        ShutdownSim();
        co_await RealSeconds(0.5f);
    }
    parameters.Connection = nullptr;
    parameters.Snapshot.reset();
    co_await CREnterMatch(parameters);
    SetShown(roomSnapshotOverlay, false);
    if (parameters.Connection && StartSession(std::move(parameters))) co_return;
    SetShown(roomSnapshotErrorPanel, true);
    OnCancelSearching();
}

void MatchManager::OnGameStartFromSnapshot(sim::SimGame& game, int) {
    const sim::Frame& frame = static_cast<sim::Frame&>(game.Current());
    if (!HasEnded()) phase = MatchPhase::Running;
    SetShown(roomSnapshotOverlay, false);
    currentRuntimeConfig = frame.RuntimeConfig();
    if (game.LocalPlayers().empty()) return;  // bots among themselves
    const sim::RuntimePlayer* player = frame.GetPlayerData(sim::SimPlayerRef::FromSeat(game.LocalPlayers().front()));
    if (!player) return SpawnPlayer(game);  // the others have begun without him
    playerConfig = *player;
    GiveBackLoss();
}

// Whoever comes back hasn't lost after all.
void MatchManager::GiveBackLoss() {
    FrameSetup* memory = FrameSetup::Instance();
    if (!memory || memory->FrameData().LastRoom != roomName || !memory->FrameData().CountedLoss) return;
    PlayFabAccount::Instance().TitleData.ResetRejoinStatistics(*memory->FrameData().CountedLoss, true);
    LeaderboardData::UpdateEloRating(-memory->FrameData().EloDeltaGranted, GetCharacterId(playerConfig.PlayerConfig));
    memory->FrameData().CountedLoss.reset();
    memory->SaveFrameData();
}

}  // namespace vorlan
