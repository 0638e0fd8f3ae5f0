/*
 * Answers questions about the running simulation, sends the analytics of a match and takes the
 * player out of it. The queries go through Game and CurrentFrame, which may be null, and several
 * of them count on the caller to have checked SimRunning. The results of the match lie here as
 * shared state: others write gameEndData and secondsUntilOut, and SendAfterMatchEvent,
 * SecondsFought and LeaveMatch read them. LeaveMatch decides between meeting the room again and
 * giving it up.
 */
#include "match/flow/GameManager.h"

#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "match/flow/MatchManager.h"
#include "match/flow/SimRunner.h"
#include "player/account/PlayFabManager.h"
#include "player/ads/AdvertisementManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterData.h"
#include "sim/tuning/MapConfig.h"

namespace vorlan {

VORLAN_COMPONENT(GameManager, Component, (), ())

static const sim::GameState& State() { return GameManager::CurrentFrame()->Global().GameState; }

void GameManager::OnStart() {
    VorlanManager::UpdateGamepadInputSettings(true);
    VorlanManager::IsPaused = false;
}

MayBeGone<sim::SimGame> GameManager::Game() {
    const SimRunner* runner = SimRunner::Default();
    return runner ? runner->Game() : nullptr;
}

// Null while no simulation runs. State() reads through it without asking, so the game type and the
// times below need a running one.
MayBeGone<const sim::Frame> GameManager::CurrentFrame() {
    return SimRunning() ? &static_cast<const sim::Frame&>(Game()->Current()) : nullptr;
}

sim::GameTypes GameManager::CurrentGameType() { return State().GameType()->GetGameType(); }

float GameManager::TimeLeft() { return State().TimeLeft.ToFloat(); }
float GameManager::EndgameTimeLeft() { return State().EndgameTimeLeft.ToFloat(); }
sim::Fixed GameManager::MatchTime() { return State().Time; }

// For a player who is out early, this is the time until then and not the length of the match.
int GameManager::SecondsFought() const { return secondsUntilOut.value_or(int(MatchTime().ToInt())); }

bool GameManager::IsLocalPlayer(const sim::Character* character) {
    if (!character || !SimRunning()) return false;
    const sim::SimPlayerRef player = character->Fields.Player;
    // A character without a player has no seat, so that is checked before the seat is looked up.
    return !player.IsNone() && Game()->IsLocalPlayer(player.Seat());
}

// If several players sit at this device, the first one found is taken.
const sim::Character* GameManager::GetLocalPlayer() {
    if (!SimRunning()) return nullptr;
    for (const sim::Character& character : CurrentFrame()->GetAllCharacters())
        if (IsLocalPlayer(&character)) return &character;
    return nullptr;
}

// Also true if no character here is local, so whoever needs one has to ask GetLocalPlayer as well.
bool GameManager::AllLocalCharactersDead() {
    for (const sim::Character& character : CurrentFrame()->GetAllCharacters())
        if (IsLocalPlayer(&character) && !character.CharacterInfo.GeneralInfo.IsGameOver) return false;
    return true;
}

bool GameManager::IsPlayerHere(const sim::Character& character) {
    if (IsLocalPlayer(&character)) return true;
    if (character.Fields.Player.IsNone()) return false;
    const Room* room = PhotonExtensionMethods::Realtime().CurrentRoom();
    // Other members are found by their room index. A character whose player has left the room
    // still fights, but no longer counts as here.
    return std::ranges::any_of(PhotonExtensionMethods::GetPlayablePlayers(room), [&](const RoomMember* player) {
        return PhotonExtensionMethods::GetRoomIndex(*player) == character.CharacterInfo.GeneralInfo.RoomIndex;
    });
}

bool GameManager::AreOthersFighting() {
    // Bots without a player don't count, nor do fighters who are out or sit at this device.
    for (const sim::Character& character : CurrentFrame()->GetAllCharacters())
        if (!character.CharacterInfo.GeneralInfo.IsGameOver && !IsLocalPlayer(&character) && IsPlayerHere(character))
            return true;
    return false;
}

const PlayerTitleData::StatisticsValues& GameManager::StatisticsValues() {
    // Made at the first call and then kept, so later damage doesn't show until
    // CreateStatisticValues is called again.
    if (!statisticValues) CreateStatisticValues();
    return *statisticValues;
}

void GameManager::CreateStatisticValues() {
    statisticValues = PlayerTitleData::StatisticsValues::CreateFromCharacter(GetLocalPlayer());
}

AnalyticsManager::MatchTypes GameManager::GetMatchType() {
    using enum AnalyticsManager::MatchTypes;
    // Asked before the room, because offline play counts as singleplayer whatever room type is
    // set.
    if (!VorlanManager::onlineMode) return Singleplayer;
    switch (PhotonExtensionMethods::GetRoomType(PhotonExtensionMethods::Realtime().CurrentRoom())) {
        case RoomTypes::CustomRoom:
            return Friendly;
        case RoomTypes::QuickMatch:
            return QuickMatch;
        case RoomTypes::RankedMatch:
            return Ranked;
        default:
            return Singleplayer;
    }
}

static std::string RoomName() {
    const Room* room = PhotonExtensionMethods::Realtime().CurrentRoom();
    // No room gives an empty name, so the events can be filled without one.
    return room ? room->Name : "";
}

static std::string ArenaName() {
    const sim::MapConfig* map = GameManager::CurrentRuntimeConfig().MapConfig.Instance();
    return map ? map->Map.Guid : "";
}

static std::string FighterName(const sim::Character* character) {
    const sim::CharacterData* data = character ? character->Fields.CharacterData() : nullptr;
    return data ? std::string(EnumName(data->TemplateAsCharacters())) : "";
}

void GameManager::SendPreMatchEvent() const {
    PlayFabManager* backend = PlayFabManager::Instance();
    if (!backend || !backend->enableGameAnalytics || !SimRunning()) return;
    std::string all;
    for (const auto& [reference, view] : Characters) {
        const sim::Character* character = CurrentFrame()->GetCharacter(reference);
        // The bar goes before each name but the first, so three fighters are parted by two bars.
        // References without a character in this frame are skipped.
        if (character) all += (all.empty() ? "" : "|") + FighterName(character);
    }
    const sim::RuntimeConfig& config = CurrentRuntimeConfig();
    const int bots = int(config.GameConfig.Bots.size());
    const sim::BotDifficultyConfiguration* difficulty = config.BotDifficulty.Instance();
    backend->SendCustomEvent(StartMatchPlayFabEvent{.MatchId = RoomName(),
        .MatchType = std::string(EnumName(GetMatchType())),
        .Arena = ArenaName(),
        .Character = FighterName(GetLocalPlayer()),
        .AllCharacters = all,
        .AmountOfBots = bots,
        .BotLevel = bots > 0 && difficulty ? difficulty->Difficulty : "None"});
}

void GameManager::SendAfterMatchEvent() const {
    if (!SimRunning()) return;
    // The length of the match itself, also for a player who was out earlier, unlike SecondsFought.
    const int seconds = int(MatchTime().ToInt());
    AnalyticsManager::WriteCustomEvent(AfterMatchEvent{.MatchId = RoomName(),
        .MatchType = std::string(EnumName(GetMatchType())),
        .ReplacedWithBots =
            PhotonExtensionMethods::IsMatchReplacedWithBots(PhotonExtensionMethods::Realtime().CurrentRoom()),
        .Arena = ArenaName(),
        .Character = FighterName(GetLocalPlayer()),
        .AmountOfBots = int(CurrentRuntimeConfig().GameConfig.Bots.size()),
        .Won = gameEndData.HasWon(),
        .TimeInSeconds = seconds});
    // The first event doesn't need the account service, so it is written before this check.
    PlayFabManager* backend = PlayFabManager::Instance();
    if (!backend || !backend->enableGameAnalytics) return;
    backend->SendCustomEvent(
        AfterMatchPlayFabEvent{.MatchId = RoomName(), .Won = gameEndData.HasWon(), .TimeInSeconds = seconds});
}

// After the match itself a video may be due, and winners are asked how they like the game. Friends meet after it, also with who
// has lost his line.
void GameManager::LeaveMatch(bool isHisWish) {
    VorlanManager::IsPaused = false;
    MatchManager* match = MatchManager::Instance();
    if (!match) return Engine::Current().Quit();  // the arena was started by itself
    // A second call while he is leaving does nothing, so no other video or change of room starts.
    if (match->IsLeaving()) return;
    // While still searching there has been no match, so neither a video nor the question is due.
    if (SimRunning() && !match->IsMatchMaking()) {
        const bool isLearning = TutorialProgress::TutorialActive;
        auto* advertisements = AdvertisementManager::Instance();
        const bool hasOnlyWatched =
            PhotonExtensionMethods::IsSpectator(PhotonExtensionMethods::Realtime().LocalPlayer());
        // The advertisements are asked last, so they aren't asked at all if he didn't choose to
        // leave or is still learning.
        const bool isWatching =
            isHisWish && !isLearning && advertisements && advertisements->OnAfterMatchShowVideo(hasOnlyWatched);
        VorlanManager& root = *VorlanManager::Instance();
        // `pays` rules out spectators, lessons and tutorials, whose wins don't lead to the
        // question.
        const bool hasWon = gameEndData.HasWon() && gameEndData.pays;
        // One thing at a time: a video or the store popup takes the place of the rating box.
        if (hasWon && !isWatching && !root.showStorePopup) root.showRatingBox = true;
    }
    const Room* room = PhotonExtensionMethods::Realtime().CurrentRoom();
    // Whoever walks out of a running match by his own wish doesn't meet the others again. After
    // the end, on the way to a rematch or when it wasn't his wish, he does.
    const bool meetsFriends = match->HasEnded() || match->IsMovingToRematch() || !isHisWish;
    // Meeting again needs a room that isn't local; in the other cases he leaves by the way that
    // also ends a search.
    if (room && meetsFriends && !MatchManager::LocalGame()) match->MeetAgain(*room);
    else match->OnCancelSearching();
}

}  // namespace vorlan
