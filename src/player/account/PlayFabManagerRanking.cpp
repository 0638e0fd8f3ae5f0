/*
 * Reads and creates the player's statistics, reads leaderboards and finds the division that
 * belongs to a rating or a place. UpdateLeaderboard starts by comparing the statistics with the
 * expected names; missing ones are created, after which profile and fighters are read again. The
 * best global rating is cached by GetLeaderboard, and GetNextDivision uses it as the goal at the
 * top. The number of ranked players is kept in the preferences.
 */
#include "engine/platform/Preferences.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

static constexpr const char* LeaderboardCountCache = "LeaderboardCache";

void PlayFabManager::UpdateLeaderboard(bool updateRemote) {
    // A copy, so that adding the regions' leaderboards doesn't lengthen the configured list with
    // each call.
    std::vector<std::string> names = statistics;
    for (const RegionLeaderboard& region : regionLeaderboardsConfig) names.push_back(region.leaderboard);
    Read("the statistics", accounts::GetPlayerStatisticsRequest{names},
        [=, this](const accounts::GetPlayerStatisticsResult& result) {
            // The names that the service didn't return come back as missing. The local values are
            // updated in any case; without updateRemote it ends there.
            const std::vector<std::string> missing = Account.LeaderboardData.UpdateStatisticsLocal(result.Statistics);
            if (!updateRemote) return;
            if (!missing.empty()) CreateStatistics(missing);
            // Called without a callback, just to have the best rating cached for GetNextDivision.
            if (Account.LeaderboardData.IsBelowTheTop()) GetGlobalHighestRating(false, {});
        });
}

void PlayFabManager::CreateStatistics(const std::vector<std::string>& names) {
    accounts::UpdatePlayerStatisticsRequest request;
    // New statistics start at 0, which puts the player on the boards.
    for (const std::string& name : names) request.Statistics.push_back({name, 0});
    client->Call(
        request,
        [this, player = Account.PlayFabId](const auto&) {
            SetMessage("Successfully updated the PlayerStatistics!", false);
            if (Account.PlayFabId == player) EnterSeason();
        },
        [](const accounts::Error& error) {
            SetMessage("Error while updating the PlayerStatistics: " + error.Message, true);
        });
}

// It is his first one, or a new one, in which his fighters begin anew as well.
void PlayFabManager::EnterSeason() {
    Read("the profile", accounts::GetPlayerProfileRequest{Account.PlayFabId},
        [this](const accounts::GetPlayerProfileResult& profile) { Account.PlayerProfile = profile.PlayerProfile; });
    // If it is unset, no fighters have been listed yet, and ListCharacters will load their data
    // itself.
    if (Account.CharactersToLoad) LoadCharactersData();
}

// Logs in by device first if need be and then calls itself with the same arguments. If that log-in
// fails, the caller's error callback runs before the player is shown that there is no connection.
void PlayFabManager::GetLeaderboard(const std::string& leaderboard, int maxResults,
    std::function<void(const accounts::GetLeaderboardResult&)> success, OnError error) {
    if (!LoggedIn()) {
        return AnonymousLogin([=, this] { GetLeaderboard(leaderboard, maxResults, success, error); },
            [=, this](const accounts::Error& failure) {
                if (error) error(failure);
                ShowUnableToConnect();
            });
    }
    client->Call(
        accounts::GetLeaderboardRequest{.StatisticName = leaderboard, .MaxResultsCount = maxResults},
        [=, this](const accounts::GetLeaderboardResult& result) {
            // Any read of the global board renews the cached best rating from its first entry; an
            // empty board leaves the old one.
            if (leaderboard == globalLeaderboard && !result.Leaderboard.empty())
                globalHighestRating = result.Leaderboard.front();
            if (success) success(result);
        },
        error);
}

void PlayFabManager::GetGlobalHighestRating(
    bool force, std::function<void(const accounts::PlayerLeaderboardEntry&)> callback) {
    // A cached rating is handed over before this method returns.
    if (globalHighestRating && !force) {
        if (callback) callback(*globalHighestRating);
        return;
    }
    // One entry is enough for the best rating. The callback isn't called if the board is empty or
    // the read fails, so nobody should wait for it.
    GetLeaderboard(globalLeaderboard, 1,
        [callback](const accounts::GetLeaderboardResult& result) {
            if (callback && !result.Leaderboard.empty()) callback(result.Leaderboard.front());
        },
        {});
}

const RegionLeaderboard* PlayFabManager::GetRegionLeaderboard(std::string_view region) const {
    const auto found = std::ranges::find(regionLeaderboardsConfig, region, &RegionLeaderboard::region);
    // Points into the configuration, so it holds only as long as that list isn't changed; an
    // unknown region gives null.
    return found == regionLeaderboardsConfig.end() ? nullptr : &*found;
}

// A place counts before a rating. If a division holds places 1 to 10, a player at place 4 gets it
// whatever his rating; at place 11, or with 0 for no place, the rating decides. Null means that no
// division holds the value.
const LeaderboardDivision* PlayFabManager::GetDivision(int ranking, int position) const {
    auto find = [this](bool isPosition, int value) {
        const auto found = std::ranges::find_if(leaderboardDivisions,
            [=](const LeaderboardDivision& each) { return each.isPosition == isPosition && each.Holds(value); });
        return found == leaderboardDivisions.end() ? nullptr : &*found;
    };
    const LeaderboardDivision* atTheTop = position > 0 ? find(true, position) : nullptr;
    return atTheTop ? atTheTop : find(false, ranking);
}

// Returns the division to aim for and the value to reach. The argument must be an element of
// leaderboardDivisions itself, not a copy, because its address is used to find the neighbour.
std::pair<const LeaderboardDivision*, int> PlayFabManager::GetNextDivision(const LeaderboardDivision& division) const {
    auto atTheTop = [this](const LeaderboardDivision& top) {
        // The goal at the top is the best player's rating, or the division's own max while that
        // isn't known.
        return std::pair(&top, globalHighestRating ? globalHighestRating->StatValue : top.max);
    };
    if (division.isPosition) return atTheTop(division);
    // The neighbour's min is the goal: if the next division begins at 1200, the result is that
    // division and 1200.
    if (&division != &leaderboardDivisions.back()) return {&division + 1, (&division + 1)->min};
    const auto top = std::ranges::find(leaderboardDivisions, true, &LeaderboardDivision::isPosition);
    if (top != leaderboardDivisions.end()) return atTheTop(*top);
    // Nothing lies above, so the division is its own goal, with its max as the value.
    return {&division, division.max};
}

// Gives the number that was stored last, so there is something to show before CountRankedPlayers
// has its answer.
int PlayFabManager::TotalLeaderboardCount() const { return Preferences::Current().GetInt(LeaderboardCountCache); }

// The place of the player who is always last.
void PlayFabManager::CountRankedPlayers() {
    Read(
        "the number of ranked players",
        accounts::GetLeaderboardAroundPlayerRequest{
            .PlayFabId = halvicGamesTestAccount, .StatisticName = globalLeaderboard, .MaxResultsCount = 1},
        [](const accounts::GetLeaderboardResult& result) {
            // An empty answer keeps the stored number.
            if (!result.Leaderboard.empty())
                Preferences::Current().SetInt(LeaderboardCountCache, result.Leaderboard.front().Position);
        },
        &PlayFabManager::totalLeaderboardErrorWaitTime);
}

}  // namespace vorlan
