/*
 * Does the bookkeeping when a match starts, when the local fighters are out and when it ends.
 * OnGameEnded judges the result first and takes the further steps from that judgement, which lies
 * in GameManager for others to read. Some answers come later: the service's rewards go into
 * `newRewards` or a toast, and CRCalculateScores judges a ranked match again, corrects the
 * statistics and updates the rating. Since the next match may have begun by then, the reward
 * answer checks which match it belongs to.
 */
#include "match/flow/GameEventHandler.h"

#include "app/LocalizationManager.h"
#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/FueFunnelManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryActiveGear.h"
#include "player/levels/PlayerLevelingManager.h"
#include "player/rooms/GamePreferences.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "sim/tuning/GameData.h"

namespace vorlan {

VORLAN_COMPONENT(GameEventHandler, SimCallbacks, (), ())

using namespace PhotonExtensionMethods;

// Earlier than those who show how it ended.
void GameEventHandler::OnCreate() {
    gameStarted = sim::EventGameStarted::OnRaised.Add([this](const sim::EventGameStarted&) { OnGameStarted(); });
    fighterLost =
        sim::EventCharacterGameOver::OnRaised.Add([](const sim::EventCharacterGameOver&) { OnFighterLost(); });
    gameEnded = sim::EventGameEnded::OnRaised.Add([this](const sim::EventGameEnded&) { OnGameEnded(); });
}

void GameEventHandler::BeginGame() {
    if (auto* manager = GameManager::Instance()) manager->ForgetLastMatch();
    // The master alone opens the room, and a local game leaves it as it is.
    if (Realtime().IsMasterClient() && !MatchManager::LocalGame()) Realtime().SetOpen(true);
}

void GameEventHandler::OnGameStartFromSnapshot(sim::SimGame&, int) {
    const GameManager* manager = GameManager::Instance();
    const bool isOver = !GameManager::CurrentFrame()->Global().GameState.IsPlaying();
    if (isOver && manager && manager->gameEnded) return;  // his device has slept while he saw the results
    BeginGame();
    // BeginGame comes first, because it has the last match forgotten and would otherwise wipe out
    // what the end notes.
    if (isOver) StartRoutine(CRTellEnd());
}

// The match ended while its player was on his way back, so its event was raised without him.
Routine GameEventHandler::CRTellEnd() {
    co_await WaitForFrames(2);  // until whoever shows it is there
    // The simulation may have stopped during the two frames, and then there is no frame to read.
    if (!GameManager::SimRunning()) co_return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    sim::EventGameEnded end;
    end.GameEndData.TeamId = frame.Global().GameState.GameType()->GetWinningTeam(frame).TeamId;
    // This reaches OnGameEnded here as well, so whoever comes back late goes through the same
    // steps as the others.
    sim::EventGameEnded::OnRaised.Call(end);
}

void GameEventHandler::OnGameStarted() {
    const MatchManager* match = MatchManager::Instance();
    if (match && match->GameRunning()) FueFunnelManager::Match();
    StartRoutine(CRSendPreMatchEvent());
}

Routine GameEventHandler::CRSendPreMatchEvent() {
    const sim::GameData* data = GameManager::CurrentRuntimeConfig().GameData.Instance();
    // Waits for the length of the countdown, or for zero seconds if there is no game data.
    co_await Seconds(data ? data->GeneralGameData.CountdownTime.ToFloat() : 0);
    if (auto* manager = GameManager::Instance()) manager->SendPreMatchEvent();
}

// Whoever is out has nothing to come back to, and may watch like everybody else.
void GameEventHandler::OnFighterLost() {
    GameManager* manager = GameManager::Instance();
    // AllLocalCharactersDead is also true if nobody here has a fighter, so GetLocalPlayer has to
    // rule that out first.
    if (!manager || !GameManager::GetLocalPlayer() || !GameManager::AllLocalCharactersDead()) return;
    // The first time stays. If the last local fighter is out after 75 seconds and another one
    // falls at 120, SecondsFought still gives 75.
    if (!manager->secondsUntilOut) manager->secondsUntilOut = manager->SecondsFought();
    if (MatchManager* match = MatchManager::Instance()) match->ForgetWayBack();
}

// The order counts: others read what has been noted so far. Whatever the accounts hear is told at once, since the game may die
// on the results.
void GameEventHandler::OnGameEnded() {
    GameManager* manager = GameManager::Instance();
    MatchManager* match = MatchManager::Instance();
    if (!manager || !match) return;
    // `end` refers to the stored judgement, not to a copy, so the steps below and the listeners of
    // Ended read the same data.
    const GameEndData& end = manager->gameEndData =
        JudgeEnd(*GameManager::CurrentFrame(), Realtime().CurrentRoom(), manager->endGameTeamResult);
    // Made anew, as StatisticsValues may have kept numbers from an earlier moment of the match.
    manager->CreateStatisticValues();
    // This sets isRewardPending before Ended is called, so its listeners can already see that a
    // reward is due.
    if (end.pays) GrantMatchRewards(end);
    manager->Ended.Call();
    match->ForgetWayBack();
    Realtime().SetLocalProperties({{PlayerKeys::HasSeenEnd, true}});  // the room's master may be lost just now
    manager->CloseRoom(GamePreferences::Load().NameNewRoom());
    if (!match->currentRuntimeConfig) match->currentRuntimeConfig = GameManager::CurrentRuntimeConfig();
    // From here on OnGameStartFromSnapshot knows that this end has been dealt with and doesn't
    // book it again.
    manager->gameEnded = true;
    match->EndMatch();
    manager->SendAfterMatchEvent();
    if (end.hasWatched) SetRematch(Realtime().LocalPlayer(), true);  // he never holds up the others
    else if (PlayFabManager::Instance()) GrantExperience(end);
    // For a ranked match this is provisional: CRCalculateScores hands the same outcome to
    // CorrectResult if the second judgement differs or not.
    if (end.counts) PlayFabAccount::Instance().TitleData.IncrementStatistic(end.Outcome(), manager->StatisticsValues());
    DrawRandomBots();
    if (end.isRanked) StartRoutine(CRCalculateScores());
}

void GameEventHandler::GrantExperience(const GameEndData& end) {
    auto* levels = PlayerLevelingManager::Instance();
    const CharacterConfig* character = GetCharacterConfig(MatchManager::Instance()->playerConfig.PlayerConfig);
    if (!levels || !character) return;
    // Takes what was refused off the shown experience: 120 less 50 leaves 70, and less 150 stops
    // at 0.
    const auto takeBack = [](int refused) {
        int& shown = MatchManager::Instance()->newRewards.Experience;
        shown = std::max(shown - refused, 0);
    };
    const int experience =
        levels->GrantExperienceAfterMatch({.Won = end.HasWon(),
                                              .Ranked = end.isRanked,
                                              .TimeInSeconds = GameManager::Instance()->SecondsFought(),
                                              .DamageDone = GameManager::Instance()->StatisticsValues().totalDamage,
                                              .FixedXp = end.isTutorial,
                                              .Character = character},
            takeBack);
    // Lessons and tutorials are granted experience too, but it is added to the shown rewards for a
    // match that pays.
    if (end.pays) MatchManager::Instance()->newRewards.Experience += experience;
}

// Without an answer it may have come all the same.
static void LookForRewards(std::function<void(bool)> onBalance = {}) {
    PlayFabManager::Instance()->GetUserInventory(std::move(onBalance), true);
    PlayFabManager::Instance()->UpdatePlayerTitleData();
}

std::string GameEventHandler::WhyNothing(accounts::MatchRewardLimit limit) {
    return LocalizationManager::GetLocalizedValue(Format("match.end.enough.{0}", {EnumName(limit)}));
}

// Whoever is in the menu by now reads it there, and nothing of it after his next match.
static void TellReward(const accounts::GrantItemsAfterMatchResult& result) {
    MatchManager& match = *MatchManager::Instance();
    if (match.IsLeaving() || VorlanManager::Instance()->InMenuScene()) {
        // With no silver and no limit there is nothing to say, which is also how an empty result
        // ends here.
        if (result.SoftCurrency == 0 && result.Limit == accounts::MatchRewardLimit::None) return;
        // The amount goes before the reason: with 50 silver and a limit reached, the toast tells
        // of the 50.
        const std::string text = result.SoftCurrency > 0 ? LocalizationManager::FormatLocalizedValue(
                                                               "toasts.match.reward.text", {result.SoftCurrency})
                                                         : GameEventHandler::WhyNothing(result.Limit);
        return VorlanManager::Instance()->ShowToast(text, false, {}, ToastLocation::Top);
    }
    match.newRewards.Limit = result.Limit;
    // Added to what is there, since newRewards also holds the experience and may have it already.
    match.newRewards.Silver += result.SoftCurrency;
    if (!result.GrantedChestItemId.empty())
        match.newRewards.Chests.push_back(
            {.ItemId = result.GrantedChestItemId, .ItemInstanceId = result.GrantedChestInstanceId});
}

// The service pays for a ranked match once it knows who has won.
void GameEventHandler::GrantMatchRewards(const GameEndData& judged) {
    GameManager::Instance()->isRewardPending = true;
    // The answer may come when the manager is gone or busy with another match. The reference and
    // the number taken now keep the answer for match 4 from clearing the mark of match 5.
    const auto end = [manager = Ref(GameManager::Instance()), number = GameManager::Instance()->matchNumber](
                         const accounts::GrantItemsAfterMatchResult& result) {
        TellReward(result);
        // The mark falls when the inventory has answered, not yet when the reward has, so the new
        // balance is there by then.
        LookForRewards([=](bool) {
            if (manager && manager->matchNumber == number) manager->isRewardPending = false;
        });
    };
    PlayFabCloudScriptManager::Instance()->GrantItemsAfterMatch(
        {.CatalogVersion = PlayFabManager::Instance()->catalogVersion,
            .MatchConfig = {.Won = judged.HasWon(),
                .RankedMatch = judged.isRanked,
                .TimeInSeconds = GameManager::Instance()->SecondsFought()}},
        end, [end](const accounts::Error&) { end({}); });
}

// Places that asked for any fighter get another one for the rematch.
void GameEventHandler::DrawRandomBots() {
    const Room* room = Realtime().CurrentRoom();
    // One member alone may draw, or several would overwrite each other's choice in the shared
    // properties.
    if (!room || !Realtime().IsMasterClient()) return;
    std::optional<RoomProperties> settings = GetRoomProperties(room->Properties);
    if (!settings || settings->roomAISpots.empty()) return;
    for (RoomAISpot& spot : settings->roomAISpots) {
        // A fighter that was chosen by name stays for the rematch.
        if (!spot.characterRequest.IsRandom) continue;
        const sim::Characters character = VorlanManager::AllRandomCharacter();
        spot.characterRequest.Character = EnumName(character);
        // Gear is drawn for the new fighter, as the old one's belongs to another character.
        spot.characterRequest.Gear = InventoryActiveGear::GetRandomCharacterGear(character);
    }
    SetRoomProperties(*settings);
}

// Both teams tell how it ended. Without word of the other one the player's own result decides, but a defeat isn't certain.
Routine GameEventHandler::CRCalculateScores() {
    GameManager& manager = *GameManager::Instance();
    MatchManager& match = *MatchManager::Instance();
    // A reference on purpose: judging again below changes what the rest of the game reads from the
    // manager.
    GameEndData& end = manager.gameEndData;
    const int team = match.playerConfig.PlayerConfig.TeamId;
    GameManager::UpdateTeamWin(team, end.HasWon());
    // With bots on the other side nobody there reports, so this device enters the opposite result
    // for them: if team 0 has won, team 1 gets a defeat. That makes two results and ends the wait.
    if (IsMatchReplacedWithBots(Realtime().CurrentRoom())) GameManager::UpdateTeamWin(team == 0 ? 1 : 0, !end.HasWon());
    const auto& results = manager.endGameTeamResult;
    // The wait ends with both results, when the time is up or when the grant is gone.
    co_await UntilOrAfter(
        match.maxCollectRatingWaitTime, [&] { return results.size() == 2 || !match.RankedEloGrant(); });
    if (!match.RankedEloGrant()) co_return;  // he has left, and that was booked
    // Copied before `end` is overwritten, because CorrectResult needs to know what was counted the
    // first time.
    const MatchOutcome counted = end.Outcome();
    end = JudgeEnd(*GameManager::CurrentFrame(), Realtime().CurrentRoom(), results);
    // With one result or none, a win stands and a defeat becomes a draw.
    if (results.size() < 2 && !end.HasWon()) end.result = MatchResult::Draw;
    if (end.counts)
        PlayFabAccount::Instance().TitleData.CorrectResult(counted, end.Outcome(), manager.StatisticsValues());
    // The rating fields are filled after JudgeEnd, which returns them empty, and the old rating is
    // read before the update replaces it.
    end.eloBeforeCalculation = MatchManager::PlayerElo();
    end.eloAfterCalculation = match.UpdateEloRating(end.result);
    end.isRated = true;
    // From 1200 to 1215 gives 15 crowns, and a loss of rating gives 0.
    MatchManager::SetAmountOfCrownsToTrailInMenu(std::max(end.eloAfterCalculation - end.eloBeforeCalculation, 0));
    manager.RatingUpdated.Call();
}

}  // namespace vorlan
