// From the first player in a quick or ranked room to the match: everybody fights bots in the arena until all are there.

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/GameManager.h"
#include "match/flow/LoadingScreenManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/rooms/GamePreferences.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"
#include "sim/tuning/MapConfig.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

static constexpr float SecondsToLoad = 10;  // that a full room waits for somebody

void MatchManager::UseArena(sim::RuntimeConfig& config, const std::string& arena) {
    config.MapConfig = arena + "MapConfig";
    const sim::MapConfig* map = config.MapConfig.Instance();
    if (map) config.Map = map->Map;
}

Routine MatchManager::CRFillRoom() {
    const std::string arena = GetArena(Realtime().CurrentRoom()).value_or(ArenaRoomConfig()).Arena;
    SetShown(loadingOverlay, true);
    co_await CRLoadArena(arena);
    sim::RuntimeConfig preGameConfig = preGameConfigDefaults;
    UseArena(preGameConfig, arena);
    preGameConfig.Seed = GetSeed(Realtime().CurrentRoom());
    preGameConfig.BotDifficulty = GamePreferences::Load().Difficulty();
    co_await CRGetRandomBots(preGameConfig);
    SetShown(preGameHud, true);
    Realtime().SetLocalProperties({{PlayerKeys::SceneLoaded, true}});
    const bool isReady = RoomIsFull() && EveryoneIsLoaded(true);
    if (!isReady) co_await CRStartGame({}, {.RuntimeConfig = preGameConfig}, true);
    SetShown(loadingOverlay, false);
    co_await CRCheckIfEveryoneIsReady();
    co_await CRStartMainGame();
}

bool MatchManager::IsLoaded(const RoomMember& player, bool withCharacter) {
    const bool isLoaded = TryGetProperty<bool>(player.Properties, PlayerKeys::SceneLoaded).value_or(false);
    return isLoaded && (!withCharacter || player.Properties.contains(PlayerKeys::Character));
}

bool MatchManager::EveryoneIsLoaded(bool withCharacter) {
    return std::ranges::all_of(GetPlayablePlayers(Realtime().CurrentRoom()),
        [=](const RoomMember* player) { return IsLoaded(*player, withCharacter); });
}

// Ends when the match is offered. The master keeps the door and offers it as soon as everybody is ready; whoever doesn't
// get that far is turned away in the end.
Routine MatchManager::CRCheckIfEveryoneIsReady() {
    RoomClient& realtime = Realtime();
    float waited = 0;
    while (!realtime.OfferedMatch()) {
        co_await NextFrame();
        if (!realtime.IsMasterClient()) continue;
        const Room& room = *realtime.CurrentRoom();
        const bool isFull = RoomIsFull();
        if (!betweenClosingAndReplacing && IsPrivate(room) != isFull) SetIsPrivate(isFull);
        if (!betweenClosingAndReplacing && room.Visible == isFull) realtime.SetVisible(!isFull);
        waited = isFull ? waited + Time().unscaledDelta : 0;
        if (isFull && EveryoneIsLoaded(true)) {
            co_await CROfferMatch();
        } else if (waited > SecondsToLoad) {
            for (const RoomMember* player : realtime.OtherPlayers())
                if (!IsSpectator(*player) && !IsLoaded(*player, true)) realtime.CloseConnection(player->ActorNumber);
            waited = 0;
        }
    }
}

// Nobody comes in while the bots are chosen; if somebody leaves, the room may have to fill again.
Routine MatchManager::CROfferMatch() {
    const Room& room = *Realtime().CurrentRoom();
    Realtime().SetOpen(false);
    SimStartParameters parameters{.RuntimeConfig = IsRankedMatch() ? rankedMatchConfig : quickMatchConfig};
    sim::RuntimeConfig& config = parameters.RuntimeConfig;
    UseArena(config, GetArena(&room).value_or(ArenaRoomConfig()).Arena);
    if (const auto type = TryGetProperty<std::string>(room.Properties, RoomKeys::GameType))
        config.GameModeData.GameType = *type;
    config.Seed = GetSeed(&room);
    if (IsMatchReplacedWithBots(&room)) co_await CRFillMatchWithBots(config);
    if (!RoomIsFull()) co_return Realtime().SetOpen(true);
    OfferMatch(parameters);
    co_await UntilOrAfter(maxRejoinWaitTime, [] { return Realtime().OfferedMatch(); });
}

Routine MatchManager::CRStartMainGame() {
    const Room* room = Realtime().CurrentRoom();
    // The offer may be taken back meanwhile.
    const auto config = sim::RuntimeConfig::FromByteArray(Realtime().OfferedMatch()->RuntimeConfig);
    if (!config) co_return GiveUp();
    phase = MatchPhase::Entering;
    StopLookingForOthers();
    SetShown(preGameHud, false);
    if (IsRankedMatch() && IsMatchReplacedWithBots(room)) {
        ShowToast("toasts.room.opponent_found");
        co_await Seconds(2);
    }
    ShutdownSim();
    co_await NextFrame();
    LoadingScreenManager* screen = LoadingScreenManager::Instance();
    const RoomMember& local = Realtime().LocalPlayer();
    if (screen) screen->StartLoadingScreen(AsPlayerConfig(local), *config, TryGetOtherPlayers(), IsSpectator(local));
    timeOutRoutine = StartRoutine(CRCheckForTimeOut());
    co_await WaitForFrames(10);
    co_await CRStartGame(accounts::AccountsClient::NewRequestId(),
        {.RuntimeConfig = *config, .Mode = sim::SimGameMode::Multiplayer}, true);
    SetStarted(true);
    co_await Until([screen] { return GameManager::SimRunning() && (!screen || screen->IsLoadingScreenDone()); });
    if (screen) screen->StopLoadingScreen();
    StopRoutine(timeOutRoutine);
    StopCountdownRoutine();
}

Routine MatchManager::CRCheckForTimeOut() {
    co_await RealSeconds(matchBeginsWaitTime);
    GiveUp();
}

Routine MatchManager::CRStartCountdownTimer(double startTimer) {
    countdownTimerStarted = true;
    do {
        countdownTimer = std::max(startTimer + totalCountdownInSeconds - Realtime().ServerTime(), 0.0);
        if (countdownTimerText) countdownTimerText->text = std::to_string(int(countdownTimer));
        co_await NextFrame();
    } while (countdownTimer > 0);
}

void MatchManager::StopCountdownRoutine() {
    StopRoutine(startCountdownTimerRoutine);
    countdownTimerStarted = false;
}

}  // namespace vorlan
