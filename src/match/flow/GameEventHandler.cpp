#include "match/flow/GameEventHandler.h"

#include "app/LocalizationManager.h"
#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Preferences.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/FueFunnelManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryActiveGear.h"
#include "player/levels/PlayerLevelingManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "sim/tuning/GameData.h"

namespace vorlan {

VORLAN_COMPONENT(GameEventHandler, SimCallbacks, (), ())

using namespace PhotonExtensionMethods;

static constexpr const char* LateRewardKey = "RankedRewardOf";  // whose last ranked match hasn't paid yet

// Earlier than those who show how it ended.
void GameEventHandler::OnCreate() {
    gameStarted = sim::EventGameStarted::OnRaised.Add([this](const sim::EventGameStarted&) { OnGameStarted(); });
    fighterLost =
        sim::EventCharacterGameOver::OnRaised.Add([](const sim::EventCharacterGameOver&) { OnFighterLost(); });
    gameEnded = sim::EventGameEnded::OnRaised.Add([this](const sim::EventGameEnded& event) { OnGameEnded(event); });
}

void GameEventHandler::BeginGame() {
    if (auto* manager = GameManager::Instance()) manager->ForgetLastMatch();
    if (Realtime().IsMasterClient() && !MatchManager::LocalGame()) Realtime().SetOpen(true);
}

void GameEventHandler::OnGameStartFromSnapshot(sim::SimGame&, int) {
    const GameManager* manager = GameManager::Instance();
    const bool isEndKnown = manager && manager->gameEnded;
    BeginGame();
    const bool isOver = GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::GameOver;
    if (isOver && !isEndKnown) StartRoutine(CRTellEnd());
}

// The match ended while its player was on his way back, so its event was raised without him.
Routine GameEventHandler::CRTellEnd() {
    co_await WaitForFrames(2);  // until whoever shows it is there
    if (!GameManager::SimRunning()) co_return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    sim::EventGameEnded end;
    end.GameEndData.TeamId = frame.Global().GameState.GameType()->GetWinningTeam(frame).TeamId;
    sim::EventGameEnded::OnRaised.Call(end);
}

void GameEventHandler::OnGameStarted() {
    const MatchManager* match = MatchManager::Instance();
    if (match && match->GameRunning()) FueFunnelManager::Match();
    StartRoutine(CRSendPreMatchEvent());
}

Routine GameEventHandler::CRSendPreMatchEvent() {
    const sim::GameData* data = GameManager::CurrentRuntimeConfig().GameData.Instance();
    co_await Seconds(data ? data->GeneralGameData.CountdownTime.ToFloat() : 0);
    if (auto* manager = GameManager::Instance()) manager->SendPreMatchEvent();
}

// Whoever is out has nothing to come back to, and may watch like everybody else.
void GameEventHandler::OnFighterLost() {
    MatchManager* match = MatchManager::Instance();
    if (match && GameManager::GetLocalPlayer() && GameManager::AllLocalCharactersDead()) match->ForgetWayBack();
}

// Who came too late for a fighter of his own has watched, whatever his table says.
static bool HasOnlyWatched() {
    const sim::SimGame& game = *GameManager::Game();
    if (IsSpectator(Realtime().LocalPlayer()) || game.LocalPlayers().empty()) return true;
    const auto player = sim::SimPlayerRef::FromSeat(game.LocalPlayers().front());
    return !GameManager::CurrentFrame()->GetPlayerData(player);
}

// The order counts: others read what has been noted so far.
void GameEventHandler::OnGameEnded(const sim::EventGameEnded& event) {
    GameManager* manager = GameManager::Instance();
    MatchManager* match = MatchManager::Instance();
    if (!manager || !match) return;
    const bool isSpectator = HasOnlyWatched();
    const bool isLesson = GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    const bool isRanked = match->IsRankedMatch();
    const bool hasWon = GameManager::LocalPlayerHasWon(event);
    const bool hasAccount = PlayFabManager::Instance();  // an arena that was started by itself knows nobody
    const bool isRewardDue = hasAccount && !isSpectator && !isLesson && (!isRanked || match->RankedEloGrant());
    const bool isRematchPossible = !isRanked && !isLesson && !TutorialProgress::TutorialActive &&
                                   GameManager::HasRivals(GameManager::CurrentRuntimeConfig());
    manager->hasWon = hasWon;
    manager->CreateStatisticValues();
    if (isRewardDue && !isRanked && !TutorialProgress::TutorialActive) GrantMatchRewards(hasWon);
    manager->Ended.Call({.showRematchTimer = isRematchPossible && !isSpectator, .rematchEnabled = isRematchPossible});
    match->ForgetWayBack();
    CloseRoom(event);
    if (!match->currentRuntimeConfig) match->currentRuntimeConfig = GameManager::CurrentRuntimeConfig();
    manager->gameEnded = true;
    match->EndMatch();
    manager->SendAfterMatchEvent();
    if (isSpectator) SetRematch(Realtime().LocalPlayer(), true);  // he never holds up the others
    else if (hasAccount) GrantExperience(hasWon, isRewardDue && !TutorialProgress::TutorialActive);
    if (isRewardDue && !isRanked) CountMatch(hasWon);
    DrawArena();
    DrawRandomBots();
    if (isRewardDue && isRanked) {
        Preferences::Current().SetString(LateRewardKey, PlayFabAccount::Instance().PlayFabId);
        Preferences::Current().SaveBeside();
    }
    if (match->RankedEloGrant()) StartRoutine(CRCalculateScores(hasWon, isRewardDue));
}

void GameEventHandler::CountMatch(bool hasWon) {
    PlayFabAccount::Instance().TitleData.IncrementStatistic(
        {.isOffline = !VorlanManager::onlineMode, .won = hasWon, .lost = !hasWon},
        GameManager::Instance()->StatisticsValues());
}

void GameEventHandler::OnLeaving() {
    const bool isLesson = GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    const bool isOut = !HasOnlyWatched() && GameManager::GetLocalPlayer() && GameManager::AllLocalCharactersDead();
    if (!isOut || isLesson || TutorialProgress::TutorialActive || MatchManager::Instance()->IsRankedMatch()) return;
    GameManager::Instance()->CreateStatisticValues();
    GrantMatchRewards(false);
    GrantExperience(false, false);
    CountMatch(false);
}

static std::string WinnersOf(const sim::EventGameEnded& event) {
    const sim::Frame& frame = *GameManager::CurrentFrame();
    std::string names;
    for (sim::EntityRefCharacter member : sim::GetTeamData(frame, event.GameEndData).Characters)
        if (const sim::Character* character = frame.GetCharacter(member))
            names += (names.empty() ? "" : ", ") + NameOf(frame.GetPlayerConfig(*character));
    return names;
}

void GameEventHandler::CloseRoom(const sim::EventGameEnded& event) {
    if (!Realtime().IsMasterClient()) return;
    Realtime().SetOpen(false);
    SetWinners(WinnersOf(event));
    SetRematchRoomName(accounts::AccountsClient::NewRequestId());
}

void GameEventHandler::GrantExperience(bool hasWon, bool isShown) {
    auto* levels = PlayerLevelingManager::Instance();
    const CharacterConfig* character = GetCharacterConfig(MatchManager::Instance()->playerConfig.PlayerConfig);
    if (!levels || !character) return;
    const int experience = levels->GrantExperienceAfterMatch({.Won = hasWon,
        .Ranked = MatchManager::Instance()->IsRankedMatch(),
        .TimeInSeconds = int(GameManager::MatchTime().ToInt()),
        .DamageDone = GameManager::Instance()->StatisticsValues().totalDamage,
        .FixedXp = TutorialProgress::TutorialActive,
        .Character = character});
    if (isShown) MatchManager::Instance()->newRewards.Experience += experience;
}

// Without an answer it may have come all the same.
static void LookForRewards() {
    PlayFabManager::Instance()->GetUserInventory({}, true);
    PlayFabManager::Instance()->UpdatePlayerTitleData();
}

static void AskForRewards(
    bool hasWon, bool isRanked, const std::function<void(const accounts::GrantItemsAfterMatchResult&)>& end) {
    PlayFabCloudScriptManager::Instance()->GrantItemsAfterMatch(
        {.CatalogVersion = PlayFabManager::Instance()->catalogVersion,
            .MatchConfig = {.Won = hasWon, .RankedMatch = isRanked}},
        end, [end](const accounts::Error&) { end({}); });
    if (!isRanked) return;
    Preferences::Current().DeleteKey(LateRewardKey);  // the request is kept from now on
    Preferences::Current().SaveBeside();
}

// The service knows who has won.
void GameEventHandler::AskForLateReward() {
    const std::string player = Preferences::Current().GetString(LateRewardKey);
    if (!player.empty() && player == PlayFabAccount::Instance().PlayFabId)
        AskForRewards(false, true, [](const auto&) { LookForRewards(); });
}

// Whoever is in the menu by now reads it there, and nothing of it after his next match.
static void TellReward(const accounts::GrantItemsAfterMatchResult& result) {
    MatchManager& match = *MatchManager::Instance();
    if (match.IsLeaving() || VorlanManager::Instance()->InMenuScene()) {
        if (result.SoftCurrency == 0) return;
        const std::string text =
            LocalizationManager::FormatLocalizedValue("toasts.match.reward.text", {result.SoftCurrency});
        return VorlanManager::Instance()->ShowToast(text, false, {}, ToastLocation::Top);
    }
    match.newRewards.Silver += result.SoftCurrency;
    if (!result.GrantedChestItemId.empty())
        match.newRewards.Chests.push_back(
            {.ItemId = result.GrantedChestItemId, .ItemInstanceId = result.GrantedChestInstanceId});
}

void GameEventHandler::GrantMatchRewards(bool hasWon) {
    GameManager::Instance()->isRewardPending = true;
    const auto end = [manager = Ref(GameManager::Instance()), number = GameManager::Instance()->matchNumber](
                         const accounts::GrantItemsAfterMatchResult& result) {
        if (manager && manager->matchNumber == number) manager->isRewardPending = false;
        TellReward(result);
        LookForRewards();
    };
    AskForRewards(hasWon, MatchManager::Instance()->IsRankedMatch(), end);
}

// Whoever leaves the arena to chance sees another one in the rematch.
void GameEventHandler::DrawArena() {
    const std::optional<ArenaRoomConfig> last = GetArena(Realtime().CurrentRoom());
    if (last && last->IsRandom && Realtime().IsMasterClient())
        SetArena({VorlanManager::Instance()->randomArenaConfig.GetArena().name, true});
}

// Places that asked for any fighter get another one for the rematch.
void GameEventHandler::DrawRandomBots() {
    const Room* room = Realtime().CurrentRoom();
    if (!room || !Realtime().IsMasterClient()) return;
    std::optional<RoomProperties> settings = GetRoomProperties(room->Properties);
    if (!settings || settings->roomAISpots.empty()) return;
    std::vector<sim::Characters> present;
    const auto note = [&](const RoomCharacterRequest& request) {
        if (const auto fighter = sim::FindCharacters(request.Character)) present.push_back(*fighter);
    };
    for (const RoomMember* player : GetPlayablePlayers(room))
        if (const auto request = GetCharacterConfig(player->Properties)) note(*request);
    for (const RoomAISpot& spot : settings->roomAISpots)
        if (!spot.characterRequest.IsRandom) note(spot.characterRequest);
    for (RoomAISpot& spot : settings->roomAISpots) {
        if (!spot.characterRequest.IsRandom) continue;
        const sim::Characters character = VorlanManager::AllRandomCharacter(present);
        present.push_back(character);
        spot.characterRequest.Character = EnumName(character);
        spot.characterRequest.Gear = InventoryActiveGear::GetRandomCharacterGear(character);
    }
    SetRoomProperties(*settings);
}

// Both teams tell how it ended. Who hears nothing of the other one goes by his own result.
Routine GameEventHandler::CRCalculateScores(bool hasWon, bool isRewardDue) {
    GameManager& manager = *GameManager::Instance();
    MatchManager& match = *MatchManager::Instance();
    const int team = match.playerConfig.PlayerConfig.TeamId;
    GameManager::UpdateTeamWin(team, hasWon);
    if (IsMatchReplacedWithBots(Realtime().CurrentRoom())) GameManager::UpdateTeamWin(team == 0 ? 1 : 0, !hasWon);
    auto& results = manager.endGameTeamResult;
    co_await UntilOrAfter(
        match.maxCollectRatingWaitTime, [&] { return results.size() == 2 || !match.RankedEloGrant(); });
    if (!match.RankedEloGrant()) co_return;  // he has left, and that was booked
    const bool areBothKnown = results.size() == 2;
    manager.eloBeforeCalculation = MatchManager::PlayerElo();
    manager.eloAfterCalculation = match.UpdateEloRating(
        areBothKnown ? results[0].hasWon : hasWon && team == 0, areBothKnown ? results[1].hasWon : hasWon && team == 1);
    MatchManager::SetAmountOfCrownsToTrailInMenu(
        std::max(manager.eloAfterCalculation - manager.eloBeforeCalculation, 0));
    if (isRewardDue) GrantMatchRewards(hasWon);
    manager.RatingUpdated.Call();
}

}  // namespace vorlan
