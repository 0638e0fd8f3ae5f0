/*
 * Judges from a frame and the room's results how a match ended for the player at this device, and
 * what he gets for it. JudgeEnd leaves the rating fields at their defaults, since they are known
 * later. Outcome and RatingChange are worked out from the stored result whenever they are asked
 * for, so they follow a result that is changed afterwards.
 */
#include "match/flow/GameEndData.h"

#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"

#include <algorithm>
#include <cstdlib>

namespace vorlan {

using namespace PhotonExtensionMethods;

// Who came too late for a fighter of his own has watched, whatever his table says.
static bool HasOnlyWatched(const sim::Frame& frame) {
    const std::vector<int>& seats = GameManager::Game()->LocalPlayers();
    // The seats are checked before `front()`, which must not be called on an empty list.
    if (IsSpectator(Realtime().LocalPlayer()) || seats.empty()) return true;
    return !frame.GetPlayerData(sim::SimPlayerRef::FromSeat(seats.front()));
}

static bool IsOwnTeam(const sim::Frame& frame, int team) {
    return std::ranges::any_of(sim::GetTeamData(frame, {team}).Characters,
        [&](sim::EntityRefCharacter member) { return GameManager::IsLocalPlayer(frame.GetCharacter(member)); });
}

// Who goes before the end has lost.
MatchOutcome GameEndData::Outcome() const {
    const bool isDraw = result == MatchResult::Draw;
    return {.isRanked = isRanked,
        .isOffline = !VorlanManager::onlineMode,
        .won = HasWon(),
        .lost = !HasWon() && !isDraw,
        .draw = isDraw};
}

std::optional<int> GameEndData::RatingChange() const {
    const int change = eloAfterCalculation - eloBeforeCalculation;
    // The change has to match the result: from 1200 to 1215 is 15 after a win, but gives none
    // after a defeat. A defeat may change nothing, while a win has to bring something.
    const bool fits = result == MatchResult::Draw ? change == 0 : HasWon() ? change > 0 : change <= 0;
    if (!isRated || !fits || std::abs(change) > MatchManager::Ranked().MaxEloDelta) return std::nullopt;
    return change;
}

GameEndData JudgeEnd(const sim::Frame& frame, const Room* room, const std::map<int, RankedRoomScore>& results) {
    const bool hasAccount = PlayFabManager::Instance();  // an arena that was started by itself knows nobody
    GameEndData end;
    end.isRanked = GetRoomType(room) == RoomTypes::RankedMatch;
    end.isLesson = frame.RuntimeConfig().GameConfig.TutorialEnabled();
    end.isTutorial = TutorialProgress::TutorialActive;
    end.hasWatched = HasOnlyWatched(frame);
    // These flags build on those above, so the order matters. A tutorial that is no lesson counts
    // but doesn't pay, and a lesson does neither.
    end.counts = hasAccount && !end.hasWatched && !end.isLesson;
    end.pays = end.counts && !end.isTutorial;
    end.rematchEnabled =
        !end.isRanked && !end.isLesson && !end.isTutorial && GameManager::HasRivals(frame.RuntimeConfig(), room);
    end.showRematchTimer = end.rematchEnabled && !end.hasWatched;

    end.TeamId = frame.Global().GameState.GameType()->GetWinningTeam(frame).TeamId;
    const bool areBothKnown = end.isRanked && results.size() == 2;
    // Whoever stayed doesn't lose to the bot in place of one who has left.
    if (areBothKnown)
        for (const auto& [team, result] : results)
            if (result.hasWon) end.TeamId = team;
    // If both teams say they won, or both say they lost, it is a draw, whatever team the loop has
    // left in TeamId. The teams must be numbered 0 and 1, as `at` throws for a missing one.
    const bool isDraw = areBothKnown && results.at(0).hasWon == results.at(1).hasWon;
    end.result = isDraw ? MatchResult::Draw : IsOwnTeam(frame, end.TeamId) ? MatchResult::Won : MatchResult::Lost;
    return end;
}

std::string WinnersOf(const sim::Frame& frame, const GameEndData& end) {
    std::string names;
    for (sim::EntityRefCharacter member : sim::GetTeamData(frame, {end.TeamId}).Characters)
        if (const sim::Character* character = frame.GetCharacter(member))
            names += (names.empty() ? "" : ", ") + NameOf(frame.GetPlayerConfig(*character));
    return names;
}

}  // namespace vorlan
