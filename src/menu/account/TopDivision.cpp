/*
 * Asks the leaderboard for a player's place if his division by rating is the last before those
 * that go by place. Otherwise, `found` is never called and no request is made.
 */
#include "menu/account/TopDivision.h"

#include "player/account/PlayFabManager.h"

namespace vorlan {

void FindTopDivision(const std::string& playFabId, int rating, std::function<void(const LeaderboardDivision&)> found) {
    PlayFabManager& backend = *PlayFabManager::Instance();
    const LeaderboardDivision* byRating = backend.GetDivision(rating, -1);
    if (!byRating || !backend.GetNextDivision(*byRating).first->isPosition) return;
    PlayFabManager::Client().Call(
        accounts::GetLeaderboardAroundPlayerRequest{
            .PlayFabId = playFabId, .StatisticName = backend.globalLeaderboard, .MaxResultsCount = 1},
        [=, &backend](const accounts::GetLeaderboardResult& result) {
            // The entry holds the present rating, so another one means that an earlier season is
            // shown.
            if (result.Leaderboard.empty() || result.Leaderboard.front().StatValue != rating) return;
            // Position counts from 0, GetDivision from 1: the leader's 0 becomes place 1.
            const LeaderboardDivision* division = backend.GetDivision(rating, result.Leaderboard.front().Position + 1);
            if (division->isPosition) found(*division);
        });
}

}  // namespace vorlan
