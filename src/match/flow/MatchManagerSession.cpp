// The session of the simulation: what it needs is loaded, its place among others found, and the local player sent.

#include "app/AssetBundleManager.h"
#include "app/EngineDB.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"
#include "match/flow/MatchManager.h"
#include "match/flow/MatchViews.h"
#include "match/flow/UntilOrAfter.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"
#include "sim/rules/TutorialStepData.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

// Whoever leads a room has named it, and other scenes have no way out of a match.
Routine MatchManager::CRLoadArena(std::string arena) {
    EngineDB::Init();
    const ArenaConfig* known = VorlanManager::Instance()->GetArenaConfig(arena);
    std::shared_ptr<SceneLoad> load;
    if (known && !known->IsRandom())
        co_await AssetBundleManager::Instance()->CRLoadSceneAsync(
            known->scene.sceneName, [&load](const auto& scene) { load = scene; });
    if (load) co_await load;
    if (load && !load->HasFailed()) co_return;
    GiveUp();
    co_await NextFrame();  // which ends whoever asked for the arena
}

static void OfferMatch(const SimStartParameters& parameters) {
    MatchOffer offer;
    offer.RuntimeConfig = parameters.RuntimeConfig.ToByteArray();
    offer.Session = VorlanManager::Instance()->DeterministicConfig;
    // Friends may come to watch later.
    const Room& room = *Realtime().CurrentRoom();
    const size_t seats = GetRoomType(&room) == RoomTypes::CustomRoom ? room.MaxPlayers : 0;
    offer.Session.PlayerCount = int32_t(std::max(seats, room.Players.size()));
    offer.BotCount = int32_t(parameters.RuntimeConfig.GameConfig.Bots.size());
    Realtime().OfferMatch(offer);
}

// What this device notes down of a match is nobody else's to say.
static void TakeOffer(sim::RuntimeConfig& config, sim::RuntimeConfig offered) {
    offered.RecordingFlags = config.RecordingFlags;
    offered.SystemLogger = config.SystemLogger;
    for (sim::PlayerConfig& bot : offered.GameConfig.Bots) bot.Debug = false;
    config = std::move(offered);
}

static std::optional<sim::RuntimeConfig> OfferedConfig() {
    const MatchOffer* offer = Realtime().OfferedMatch();
    return offer ? sim::RuntimeConfig::FromByteArray(offer->RuntimeConfig) : std::nullopt;
}

// Everybody plays what the master has offered. Without a place there is no connection either.
Routine MatchManager::CREnterMatch(SimStartParameters& parameters) {
    RoomClient& room = Realtime();
    const double end = Time().unscaledElapsed + matchBeginsWaitTime;
    while (room.InRoom() && !OfferedConfig() && Time().unscaledElapsed < end) {
        // He may have become it just now, and find a match that nobody can play.
        if (room.IsMasterClient() && !SnapshotLoading()) OfferMatch(parameters);
        co_await UntilOrAfter(1, [&] { return !room.InRoom() || OfferedConfig(); });
    }
    auto config = OfferedConfig();
    // Over a lesson lies what its player has to do first, and whoever watches can neither do that nor leave.
    const bool isForDevelopers = config && !room.OfferedMatch()->Start.empty();
    if (!config || config->GameConfig.TutorialEnabled() || (isForDevelopers && !Platform::Current().isDevelopmentBuild))
        co_return LogWarning("The room has no match that can be played.");
    const MatchOffer offer = *room.OfferedMatch();
    isMomentLoaded = false;
    matchPlace.reset();
    isMatchRefused = false;
    const UtcTime asked = Time().Utc();
    room.EnterMatch(GetCharacterId(playerConfig.PlayerConfig));
    co_await UntilOrAfter(matchBeginsWaitTime, [&] { return !room.InRoom() || isMatchRefused || matchPlace; });
    if (!matchPlace) co_return;
    TakeOffer(parameters.RuntimeConfig, std::move(*config));
    parameters.SessionConfig = offer.Session;
    parameters.LocalSeats = {matchPlace->Seat};
    parameters.Connection = &room.MatchConnection();
    if (matchPlace->ClosedTick > 0) co_await CRGetSnapshot(parameters, asked);
}

Routine MatchManager::CRStartGame(std::string guid, SimStartParameters parameters, bool spawnPlayers) {
    const bool isShared = parameters.IsShared();
    if (isShared) co_await CREnterMatch(parameters);
    const bool isEntered = !isShared || parameters.Connection;
    if (isShared && isEntered) RememberMatch(guid);
    if (isEntered) {
        const Room* room = Realtime().CurrentRoom();
        co_await CRLoadMatchViews(parameters.RuntimeConfig,
            room ? AsPlayerConfigs(GetPlayablePlayers(room)) : std::vector{playerConfig.PlayerConfig});
    }
    spawnPlayersUsingMatchManager = spawnPlayers;
    if (!isEntered || !StartSession(std::move(parameters))) co_return GiveUp();
    SkipSimLocalDebugger = false;
}

// False when what others have sent of the running match can't be played.
bool MatchManager::StartSession(SimStartParameters parameters) {
    try {
        SimRunner::StartGame(std::move(parameters));
        return true;
    } catch (const std::exception& error) {
        LogWarning("The match can't be entered: {0}", error.what());
        return false;
    }
}

bool MatchManager::StartRematch() {
    const SimRunner* runner = SimRunner::Default();
    if (!runner || !currentRuntimeConfig || startRoutine.IsRunning() || IsLeaving()) return false;
    Realtime().SetLocalProperties(
        {{PlayerKeys::Rematch, {}}, {PlayerKeys::HasSeenEnd, {}}, {PlayerKeys::SceneLoaded, false}});
    phase = MatchPhase::Entering;
    roomType = RoomTypes::CustomRoom;
    // The bots may have changed since the last match. Its place among others and its snapshot are of no use any more.
    startRoutine = StartRoutine(CRStartRematch({.RuntimeConfig = *currentRuntimeConfig,
        .SessionConfig = runner->Parameters().SessionConfig,
        .Mode = runner->Parameters().Mode}));
    return true;
}

Routine MatchManager::CRStartRematch(SimStartParameters parameters) {
    const bool isShared = parameters.IsShared();
    ShutdownSim();
    if (isShared) co_await rematch.CRMoveToRoom();
    else co_await NextFrame();  // then this is known to run, and the match takes its place
    const std::string& map = parameters.RuntimeConfig.MapConfig.Guid;
    const std::string arena = map.substr(0, map.rfind("MapConfig"));
    parameters.RuntimeConfig.Seed = isShared ? GetSeed(Realtime().CurrentRoom()) : parameters.RuntimeConfig.Seed + 1;
    StartCustomMatch(accounts::AccountsClient::NewRequestId(), playerConfig, std::move(parameters), true, arena);
}

void MatchManager::ShutdownSim() {
    spawnPlayersUsingMatchManager = false;
    SimRunner::ShutdownAll(true);
    SetShown(preGameHud, false);
    preGameHudHiddenForPaused = false;
}

void MatchManager::EndMatch() { phase = MatchPhase::Ended; }

void MatchManager::MeetAgain(const Room& room) {
    const bool isElsewhere = Realtime().IsReplaced();  // at his other device
    if (!GetNextRoomName(&room).empty() && !isElsewhere) lastRoom = room;
    OnCancelSearching();
}

// What players do while they wait for others is no match.
void MatchManager::OnGameStart(sim::SimGame& game) {
    if (phase != MatchPhase::Gathering) phase = MatchPhase::Running;
    currentRuntimeConfig = static_cast<sim::Frame&>(game.Current()).RuntimeConfig();
    SpawnPlayer(game);
}

void MatchManager::SpawnPlayer(sim::SimGame& game) {
    if (!std::exchange(spawnPlayersUsingMatchManager, false)) return;
    if (currentRuntimeConfig->GameConfig.ManuallySpawnPlayer) return;  // he comes when he has chosen his fighter
    const RoomMember& local = Realtime().LocalPlayer();
    if (IsSpectator(local)) return;
    game.SendPlayerData(0, sim::MatchSetup{.Players = {playerConfig}}.PlayerPayload(0));
    Realtime().SetLocalProperties({{PlayerKeys::TeamId, playerConfig.PlayerConfig.TeamId}});
}

}  // namespace vorlan
