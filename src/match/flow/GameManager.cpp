#include "match/flow/GameManager.h"

#include "app/AssetBundleManager.h"
#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "match/flow/MatchManager.h"
#include "match/flow/SimRunner.h"
#include "rooms/properties/PhotonExtensionMethods.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterData.h"
#include "sim/tuning/MapConfig.h"
#include "store/ads/AdvertisementManager.h"

namespace vorlan {

VORLAN_COMPONENT(GameManager, Component, (), ())

static const sim::GameState& State() { return GameManager::CurrentFrame()->Global().GameState; }

void GameManager::OnStart() {
    VorlanManager::UpdateGamepadInputSettings(true);
    VorlanManager::IsPaused = false;
}

sim::SimGame* GameManager::Game() {
    const SimRunner* runner = SimRunner::Default();
    return runner ? runner->Game() : nullptr;
}

const sim::Frame* GameManager::CurrentFrame() { return &static_cast<const sim::Frame&>(Game()->Current()); }

sim::GameTypes GameManager::CurrentGameType() { return State().GameType()->GetGameType(); }

float GameManager::TimeLeft() { return State().TimeLeft.ToFloat(); }
float GameManager::EndgameTimeLeft() { return State().EndgameTimeLeft.ToFloat(); }
sim::Fixed GameManager::MatchTime() { return State().Time; }

std::vector<int> GameManager::Teams() {
    std::vector<int> teams;
    for (int i = 0; i < State().TeamsCount; ++i) {
        const sim::TeamData& team = State().Teams[size_t(i)];
        if (team.IsFilled()) teams.push_back(team.TeamId);
    }
    return teams;
}

bool GameManager::IsLocalPlayer(const sim::Character* character) {
    if (!character || !SimRunning() || character->CharacterInfo.CharacterBotInfo.IsBot) return false;
    const sim::SimPlayerRef player = character->Fields.Player;
    return !player.IsNone() && Game()->IsLocalPlayer(player.Seat());
}

const sim::Character* GameManager::GetLocalPlayer() {
    if (!SimRunning()) return nullptr;
    for (const sim::Character& character : CurrentFrame()->GetAllCharacters()) {
        if (IsLocalPlayer(&character)) return &character;
    }
    return nullptr;
}

bool GameManager::AllLocalCharactersDead() {
    for (const sim::Character& character : CurrentFrame()->GetAllCharacters()) {
        if (IsLocalPlayer(&character) && !character.CharacterInfo.GeneralInfo.IsGameOver) return false;
    }
    return true;
}

const sim::Character* GameManager::GetPlayerByIndex(int roomIndex) {
    for (const sim::Character& character : CurrentFrame()->GetAllCharacters()) {
        if (character.CharacterInfo.GeneralInfo.RoomIndex == roomIndex) return &character;
    }
    return nullptr;
}

bool GameManager::LocalPlayerHasWon(const sim::EventGameEnded& event) {
    if (!SimRunning()) return false;
    const sim::Frame& frame = *CurrentFrame();
    for (sim::EntityRefCharacter member : sim::GetTeamData(frame, event.GameEndData).Characters) {
        if (IsLocalPlayer(frame.GetCharacter(member))) return true;
    }
    return false;
}

const PlayerTitleData::StatisticsValues& GameManager::StatisticsValues() {
    if (!statisticValues) CreateStatisticValues();
    return *statisticValues;
}

void GameManager::CreateStatisticValues() {
    statisticValues = PlayerTitleData::StatisticsValues::CreateFromCharacter(GetLocalPlayer());
}

AnalyticsManager::MatchTypes GameManager::GetMatchType() {
    using enum AnalyticsManager::MatchTypes;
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
    const int seconds = int(MatchTime().ToInt());
    AnalyticsManager::WriteCustomEvent(AfterMatchEvent{.MatchId = RoomName(),
        .MatchType = std::string(EnumName(GetMatchType())),
        .ReplacedWithBots =
            PhotonExtensionMethods::IsMatchReplacedWithBots(PhotonExtensionMethods::Realtime().CurrentRoom()),
        .Arena = ArenaName(),
        .Character = FighterName(GetLocalPlayer()),
        .AmountOfBots = int(CurrentRuntimeConfig().GameConfig.Bots.size()),
        .Won = hasWon,
        .TimeInSeconds = seconds});
    PlayFabManager* backend = PlayFabManager::Instance();
    if (!backend || !backend->enableGameAnalytics) return;
    backend->SendCustomEvent(AfterMatchPlayFabEvent{.MatchId = RoomName(), .Won = hasWon, .TimeInSeconds = seconds});
}

void GameManager::LeaveMatch() {
    const VorlanManager* root = VorlanManager::Instance();
    LeaveMatch(root ? root->MenuConfig.menuScene : "");
}

void GameManager::LeaveMatch(std::string sceneToGo) {
    VorlanManager::IsPaused = false;
    MatchManager* match = MatchManager::Instance();
    if (match && match->isMatchMaking) return match->OnCancelSearching();
    if (!IsLeaving()) leaveRoutine = StartRoutine(CRLeaveMatch(std::move(sceneToGo)));
}

Routine GameManager::CRLeaveMatch(std::string sceneToGo) {
    co_await NextFrame();
    if (SimRunner::Default()) {
        StatisticsValues();  // while there is a match to take them from
        if (auto* advertisements = AdvertisementManager::Instance()) advertisements->OnAfterMatchShowVideo();
        PhotonExtensionMethods::Realtime().LeaveRoom(true);
        const bool isLearning =
            TutorialProgress::TutorialActive || (SimRunning() && CurrentRuntimeConfig().GameConfig.TutorialEnabled());
        SimRunner::ShutdownAll();
        co_await Seconds(1);
        VorlanManager* root = VorlanManager::Instance();
        if (root && hasWon && !isLearning && !root->showStorePopup) root->showRatingBox = true;
    }
    if (sceneToGo.empty()) Engine::Current().Quit();  // there is no menu yet
    else co_await AssetBundleManager::Instance()->CRLoadSceneAsync(sceneToGo);
}

}  // namespace vorlan
