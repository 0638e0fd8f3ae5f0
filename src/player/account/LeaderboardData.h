#pragma once

#include "engine/pictures/Sprite.h"
#include "services/accounts/Records.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

struct RegionLeaderboard {
    std::string region;       // the cloud's code: "eu"
    std::string leaderboard;  // the statistic that ranks its players
};
VORLAN_DESCRIBE(RegionLeaderboard, (), (region, leaderboard))

// What players with such a rating, or at such a place from the top, are called.
struct LeaderboardDivision {
    std::string name;
    std::string tag;
    Ref<Sprite> icon;
    bool isPosition = false;  // else `min` and `max` are ratings
    int min = 0;              // both ends belong to it
    int max = 0;

    bool Holds(int value) const { return value >= min && value <= max; }
    float GetDivisionProgression(float value) const;  // towards the next one; not limited to 0..1
};
VORLAN_DESCRIBE(LeaderboardDivision, (), (name, tag, icon, isPosition, min, max))

// The player's statistics, his ranked rating among them.
class LeaderboardData {
public:
    std::optional<std::map<std::string, int>> Statistics;  // none before they have come
    std::function<void(const std::map<std::string, int>&)> StatisticsCallback;

    static void ForgetCopies();  // on this device
    int RankedElo() const;       // the last one known on this device while the service hasn't told
    // Takes over what has come and returns the names of those that every player must have and he hasn't.
    std::vector<std::string> UpdateStatisticsLocal(const std::vector<accounts::StatisticValue>& statistics);

    static int CurrentSeason();                                        // the first one is 0
    static int RatingOf(const accounts::PlayerProfileModel& profile);  // of anybody, in this season

    bool IsBelowTheTop() const;  // the next division is for the best alone

    // A match has changed the rating. `hear` is told what it is from then on.
    static void UpdateEloRating(
        int delta, const std::string& characterId, const std::function<void(int rating)>& hear = {});
    // Puts the rating on the leaderboard of the region where he plays now.
    void UpdateLocalStatistics(const std::string& cloudRegion);

private:
    void OnUpdatedElo(const accounts::UpdateEloRatingRequestResult& result, const std::string& characterId);
};

}  // namespace vorlan
