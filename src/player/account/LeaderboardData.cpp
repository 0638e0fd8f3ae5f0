/*
 * Keeps the player's statistics and rating as the service tells them, and moves the rating between
 * the regions' leaderboards. Answers are written to Statistics, and the rating also to the
 * preferences, where RankedElo finds it while Statistics has none. StatisticsCallback hears of
 * each answer once it is stored. Divisions, regions and the expected names come from
 * PlayFabManager, whose instance most functions here need.
 */
#include "player/account/LeaderboardData.h"

#include "engine/platform/Preferences.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"

#include <algorithm>

namespace vorlan {

static constexpr const char* RankedEloLocal = "GER";  // the last rating that the service told
static constexpr const char* LocalLeaderboard = "LeaderboardRegion";
static constexpr int LeftRegion = -1;  // the value on the leaderboard of a region where the player was before

float LeaderboardDivision::GetDivisionProgression(float value) const {
    const auto [next, threshold] = PlayFabManager::Instance()->GetNextDivision(*this);
    // GetNextDivision gives back the same division when there is no higher one, which counts as
    // full progress. Otherwise, with a min of 1000 and a threshold of 1200, a value of 1050 gives
    // 50 / 200 = 0.25. The result isn't clamped: a value below min gives a negative one.
    return next == this ? 1 : (value - float(min)) / float(threshold - min);
}

void LeaderboardData::ForgetCopies() { Preferences::Current().DeleteKey(RankedEloLocal); }

int LeaderboardData::RankedElo() const {
    const PlayFabManager* backend = PlayFabManager::Instance();
    if (backend && Statistics) {
        if (const auto found = Statistics->find(backend->globalLeaderboard); found != Statistics->end())
            return found->second;
    }
    return Preferences::Current().GetInt(RankedEloLocal);
}

// The service names the one where the rating stands. In a new season it stands in none yet.
static void ForgetRegions(std::map<std::string, int>& statistics) {
    for (const RegionLeaderboard& region : PlayFabManager::Instance()->regionLeaderboardsConfig)
        statistics.erase(region.leaderboard);
}

std::vector<std::string> LeaderboardData::UpdateStatisticsLocal(
    const std::vector<accounts::StatisticValue>& statistics) {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    // Begins with all expected names, and each one in the answer is struck off. What remains is
    // set to 0 and returned, so the caller learns which statistics the service doesn't have yet.
    std::vector<std::string> missing = backend.statistics;
    if (!Statistics) Statistics.emplace();
    // Must come before the answer is entered, or it would erase the region that the service has
    // just named.
    ForgetRegions(*Statistics);
    for (const accounts::StatisticValue& statistic : statistics) {
        Statistics->insert_or_assign(statistic.StatisticName, statistic.Value);
        if (statistic.StatisticName == backend.globalLeaderboard)
            Preferences::Current().SetInt(RankedEloLocal, statistic.Value);
        std::erase(missing, statistic.StatisticName);
    }
    for (const std::string& name : missing) Statistics->insert_or_assign(name, 0);
    if (StatisticsCallback) StatisticsCallback(*Statistics);
    return missing;
}

int LeaderboardData::CurrentSeason() {
    const auto& profile = PlayFabAccount::Instance().PlayerProfile;
    // The check for an empty list is needed, as ranges::max has no defined result without
    // elements.
    if (!profile || profile->Statistics.empty()) return 0;
    return std::ranges::max(profile->Statistics, {}, &accounts::StatisticModel::Version).Version;
}

int LeaderboardData::RatingOf(const accounts::PlayerProfileModel& profile) {
    // A rating from an earlier season counts as 0. If the player's own highest version is 5, a
    // profile's rating of version 4 is passed over and one of version 5 is returned.
    for (const accounts::StatisticModel& each : profile.Statistics)
        if (each.Name == PlayFabManager::Instance()->globalLeaderboard && each.Version >= CurrentSeason())
            return each.Value;
    return 0;
}

bool LeaderboardData::IsBelowTheTop() const {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const LeaderboardDivision* division = backend.GetDivision(RankedElo(), -1);
    return division && backend.GetNextDivision(*division).first->isPosition;
}

void LeaderboardData::UpdateEloRating(
    int delta, const std::string& characterId, const std::function<void(int rating)>& hear) {
    // Without a change nothing is sent, and `hear` isn't called either.
    if (delta == 0) return;
    PlayFabCloudScriptManager::Instance()->UpdateEloRating(
        {characterId, delta}, [characterId, hear, player = PlayFabAccount::Instance().PlayFabId](
                                  const accounts::UpdateEloRatingRequestResult& result) {
            PlayFabAccount& account = PlayFabAccount::Instance();
            if (!result.Success || account.PlayFabId != player) return;
            account.LeaderboardData.OnUpdatedElo(result, characterId);
            if (hear) hear(result.EloRating);
        });
}

void LeaderboardData::OnUpdatedElo(
    const accounts::UpdateEloRatingRequestResult& result, const std::string& characterId) {
    if (!Statistics) Statistics.emplace();
    ForgetRegions(*Statistics);
    // One new rating goes under every name in the answer, the global one and a region's alike.
    for (const std::string& name : result.StatisticNames) Statistics->insert_or_assign(name, result.EloRating);
    Preferences::Current().SetInt(RankedEloLocal, result.EloRating);
    if (StatisticsCallback) StatisticsCallback(*Statistics);
    // Has to follow the writing of Statistics, because IsBelowTheTop reads the new rating through
    // RankedElo.
    if (IsBelowTheTop()) PlayFabManager::Instance()->GetGlobalHighestRating(false, {});
    if (characterId.empty()) return;
    if (const CharacterConfig* fighter = VorlanManager::GetCharacterConfigUsingCharacterInstanceId(characterId))
        fighter->CharacterInstance()->Statistics.SetGlobalStatistic(result.CharacterRating);
}

// Regions

static void MoveStatistics(std::vector<accounts::StatisticValue> values, const std::string& target) {
    PlayFabManager& backend = *PlayFabManager::Instance();
    // The local values change before the service has answered. The loop must also run before the
    // call, which moves `values` away. Statistics has to be set here, which UpdateLocalStatistics
    // checks.
    for (const accounts::StatisticValue& value : values)
        backend.Account.LeaderboardData.Statistics->insert_or_assign(value.StatisticName, value.Value);
    PlayFabManager::Client().Call(
        accounts::UpdatePlayerStatisticsRequest{std::move(values)},
        [target](const auto&) {
            PlayFabManager::SetMessage("Successfully migrated ELO Rating to: " + target, false);
            // The region is remembered only after the service has accepted the move.
            Preferences::Current().SetString(LocalLeaderboard, target);
        },
        [target](const accounts::Error& error) {
            PlayFabManager::SetMessage("Error while migrated ELO Rating to: " + target + " " + error.Message, true);
        });
}

// Collects one request that marks the regions left behind and gives the rating to the new one.
// With 1200 standing in region A and a move to B, it sends A = -1 and B = 1200.
void LeaderboardData::UpdateLocalStatistics(const std::string& cloudRegion) {
    if (!Statistics) return;
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const RegionLeaderboard* target = backend.GetRegionLeaderboard(cloudRegion);
    if (!target) return;
    const int rating = RankedElo();
    std::vector<accounts::StatisticValue> values;
    for (const RegionLeaderboard& region : backend.regionLeaderboardsConfig) {
        const auto found = Statistics->find(region.leaderboard);
        // A region marked with LeftRegion or holding 0 doesn't count as the rating's place.
        const bool isHere = found != Statistics->end() && found->second > 0;
        if (region.leaderboard == target->leaderboard) {
            // Leaves the whole function, so marks already collected for other regions aren't sent.
            if (isHere) return;  // the rating lives there already
        } else if (isHere || rating == 0) {
            values.push_back({region.leaderboard, LeftRegion});
        }
    }
    values.push_back({target->leaderboard, rating});
    MoveStatistics(std::move(values), target->leaderboard);
}

}  // namespace vorlan
