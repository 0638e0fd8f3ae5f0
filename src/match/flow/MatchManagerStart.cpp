// From the first player in a quick or ranked room to the match: everybody fights bots in the arena until all are there.

#include "app/AssetBundleManager.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/Random.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/GameManager.h"
#include "match/flow/LoadingScreenManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/fighters/CharacterConfig.h"
#include "player/rooms/GamePreferences.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"
#include "sim/rules/Matchmaking.h"
#include "sim/tuning/MapConfig.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

// The map's asset is found by name alone: an arena "Pit" leads to "PitMapConfig". Where there is
// no such asset, Map keeps the value it had.
void MatchManager::UseArena(sim::RuntimeConfig& config, const std::string& arena) {
    config.MapConfig = arena + "MapConfig";
    const sim::MapConfig* map = config.MapConfig.Instance();
    if (map) config.Map = map->Map;
}

// To fight as long as others are missing: one for each that the configuration asks for, beside the player.
static Routine CRGetRandomBots(sim::RuntimeConfig& config) {
    // Seats are shared between the player and the bots, so the bots' count leaves out the player's
    // own. With own = 1, three bots get the places 0, 2 and 3; with own = 0 they get 1, 2 and 3.
    const int own = GetRoomIndex(Realtime().LocalPlayer());
    int place = -1;
    // Each bot is written in place, into a config that belongs to the awaiting routine and has to
    // outlive this one.
    for (sim::PlayerConfig& bot : config.GameConfig.Bots) {
        if (++place == own) ++place;
        const CharacterConfig& character = *VorlanManager::AllRandomCharacterConfig();
        co_await AssetBundleManager::Instance()->CRLoadCharacter(character.characterName);
        bot = {};
        bot.SetCharacterData(character.characterName);
        bot.ColorPaletteIndex = RandomInt(0, sim::PalettesOfFighter - 1);
        bot.IndexInRoom = bot.TeamId = place;
        bot.UserName = bot.Character;
        bot = SetRpgValuesUsingBotDifficulty(bot, character, config.BotDifficulty);
    }
    // Comes after the loop, when all bots have their random palettes, and takes the player's own
    // look into account as well.
    DressApart(config.GameConfig.Bots, {AsPlayerConfig(Realtime().LocalPlayer())});
}

// Runs as startRoutine from loading the arena up to the main match, so that GoOnWaiting can stop
// it at whatever point it waits and begin it again.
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
    // Said only now that the arena and the bots are loaded, since EveryoneIsLoaded goes by this
    // property.
    Realtime().SetLocalProperties({{PlayerKeys::SceneLoaded, true}});
    // Where all others wait already, nobody needs to pass the time.
    if (RoomIsFull() && EveryoneIsLoaded())
        co_await UntilOrAfter(maxRejoinWaitTime, [] { return Realtime().OfferedMatch(); });
    // Asked again because the wait above also ends when its time is up. With an offer at hand the
    // fight against bots is left out, and CRShowArena goes on at once if no simulation runs.
    if (!Realtime().OfferedMatch()) co_await CRStartGame({}, {.RuntimeConfig = preGameConfig}, true);
    co_await CRShowArena();
    co_await Until([] { return Realtime().OfferedMatch(); });  // by the service, as soon as everybody is ready
    co_await CRStartMainGame();
}

// Goes back from a match that was about to begin to the fight against bots. Both routines stop
// first: the time-out would otherwise still give up, and the old start would go on with a
// simulation that is shut down here.
void MatchManager::GoOnWaiting() {
    StopRoutine(timeOutRoutine);
    StopRoutine(startRoutine);
    if (auto* screen = LoadingScreenManager::Instance()) screen->StopLoadingScreen();
    ShutdownSim();
    matchPlace.reset();
    SkipSimLocalDebugger = true;  // the arena is loaded anew
    phase = MatchPhase::Gathering;
    // Taken back until CRFillRoom has loaded everything again. Otherwise this device would count
    // as ready in the meantime.
    Realtime().SetLocalProperties({{PlayerKeys::SceneLoaded, false}});
    search.LookAround();
    startRoutine = StartRoutine(CRFillRoom());
}

// Also true when the room has no playable players, so it says nothing about whether anybody is
// missing. CRFillRoom therefore asks RoomIsFull first.
bool MatchManager::EveryoneIsLoaded() {
    return std::ranges::all_of(GetPlayablePlayers(Realtime().CurrentRoom()),
        [](const RoomMember* player) { return IsSceneLoaded(player->Properties); });
}

// This device is ready, and somebody else isn't.
Routine MatchManager::CRTellWhoIsAwaited() {
    // A short delay doesn't deserve a message, and whoever has loaded by then isn't named.
    co_await RealSeconds(3);
    std::vector<const RoomMember*> others = Realtime().OtherPlayers();
    std::erase_if(others, [](const RoomMember* other) { return IsSpectator(*other); });
    if (others.empty() || !AreRivalsShown()) co_return;
    const auto late =
        std::ranges::find_if(others, [](const RoomMember* other) { return !IsSceneLoaded(other->Properties); });
    // Whoever hasn't loaded is named first. If A has loaded and B hasn't, it is B; if both have,
    // it is A, the first in the list, which can't be empty here.
    const RoomMember& awaited = late == others.end() ? *others.front() : **late;
    const std::string text = LocalizationManager::GetLocalizedValue("match.end.waiting");
    if (const auto* root = VorlanManager::Instance())
        root->ShowToast({.text = Format(text, {GetPlayerName(awaited)}), .isTrue = AreRivalsShown, .seconds = 60},
            ToastLocation::Top);
}

// Nobody sees an empty arena while the others are still on their way.
Routine MatchManager::CRShowArena() {
    // A simulation that doesn't run ends the wait too, or a start that failed would leave the
    // overlay up for good.
    co_await Until([] { return !GameManager::SimRunning() || GameManager::CurrentFrame()->Number > 0; });
    SetShown(loadingOverlay, false);
    if (auto* screen = LoadingScreenManager::Instance()) screen->StopLoadingScreen();
}

// Needs an offered match on entry, as it is read at once. The waiting fight is replaced by the
// offered one behind the loading screen, with a time limit that covers both the start and the
// screen.
Routine MatchManager::CRStartMainGame() {
    const Room* room = Realtime().CurrentRoom();
    // The offer may be taken back meanwhile.
    const auto config = sim::RuntimeConfig::FromByteArray(Realtime().OfferedMatch()->RuntimeConfig);
    // Checked before anything is torn down: up to here the phase, the search and the waiting fight
    // are untouched.
    if (!config) co_return GiveUp();
    phase = MatchPhase::Entering;
    search.Stop();
    SetShown(preGameHud, false);
    if (IsRankedMatch() && IsMatchReplacedWithBots(room)) {
        ShowToast("toasts.room.opponent_found");
        co_await Seconds(2);
    }
    LoadingScreenManager* screen = LoadingScreenManager::Instance();
    const RoomMember& local = Realtime().LocalPlayer();
    if (screen) screen->StartLoadingScreen(AsSeatedPlayer(local), *config, TryGetOtherPlayers(), IsSpectator(local));
    ShutdownSim();  // behind it nobody sees the empty arena
    co_await NextFrame();
    // Runs beside this routine, which may wait without end below. It has to be stopped once the
    // match runs, or it would give up a match in progress.
    timeOutRoutine = StartRoutine(CRCheckForTimeOut());
    co_await WaitForFrames(10);
    co_await CRStartGame(accounts::AccountsClient::NewRequestId(),
        {.RuntimeConfig = *config, .Mode = sim::SimGameMode::Multiplayer}, true);
    // Both must be done, in whichever order; without a loading screen the simulation alone
    // decides.
    co_await Until([screen] { return GameManager::SimRunning() && (!screen || screen->IsLoadingScreenDone()); });
    StopRoutine(timeOutRoutine);
    StopCountdownRoutine();
    // Not awaited, because its message is meant for the time in which CRShowArena still waits for
    // the first frame.
    StartRoutine(CRTellWhoIsAwaited());
    co_await CRShowArena();
}

Routine MatchManager::CRCheckForTimeOut() {
    co_await RealSeconds(matchBeginsWaitTime);
    GiveUp();
}

// Counts from a moment in server time, so a device that joins late shows what is left rather than
// the full span. The text is written at least once, even if the time is over already.
Routine MatchManager::CRStartCountdownTimer(double startTimer) {
    countdownTimerStarted = true;
    const int total = sim::Matchmaking::Authored().totalCountdownInSeconds;
    do {
        // With a start at 100, a total of 30 and a server time of 112.4, 17.6 seconds are left and
        // the text says 17. Past the end it stays at 0, which also ends the loop.
        countdownTimer = std::max(startTimer + total - Realtime().ServerTime(), 0.0);
        if (countdownTimerText) countdownTimerText->text = std::to_string(int(countdownTimer));
        co_await NextFrame();
    } while (countdownTimer > 0);
}

// A countdown that reaches zero leaves its flag set; it is cleared here.
void MatchManager::StopCountdownRoutine() {
    StopRoutine(startCountdownTimerRoutine);
    countdownTimerStarted = false;
}

}  // namespace vorlan
