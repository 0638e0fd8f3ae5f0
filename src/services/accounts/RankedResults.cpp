#include "services/accounts/RankedResults.h"

#include "services/accounts/Error.h"
#include "services/accounts/Statistics.h"

#include <algorithm>

namespace vorlan::accounts {
namespace {

enum State : int64_t { Runs, Draw, Won, Lost };

constexpr int64_t LongestMatch = 3'600'000;  // a room server that failed never tells how a match ended

// The room service tells the end while the clients ask for its results already.
[[noreturn]] void AskAgain() { throw Error{ErrorCode::TooManyCalls, "This match isn't judged yet"}; }

int32_t Average(const std::vector<int32_t>& numbers) {
    int64_t sum = 0;
    for (int32_t number : numbers) sum += number;
    return numbers.empty() ? 0 : int32_t(sum / int64_t(numbers.size()));
}

}  // namespace

void BeginRankedMatch(Sql& sql, const ServiceContent& content, const RankedConfig& config, UtcTime now,
    const std::string& matchId, const std::vector<RankedPlayer>& players) {
    std::map<int32_t, std::vector<int32_t>> ratings, fighterRatings;
    for (const RankedPlayer& player : players) {
        const auto rating =
            sql.One<int64_t>("SELECT value FROM statistic WHERE player = :1 AND name = :2 AND season = :3",
                player.PlayFabId, content.Rules.GlobalStatistic, content.Rules.Season);
        const auto fighter = sql.One<int64_t>("SELECT value FROM fighter_statistic WHERE fighter = :1 AND name = :2",
            player.CharacterId, content.Rules.GlobalStatistic);
        ratings[player.Team].push_back(rating ? int32_t(std::get<0>(*rating)) : 0);
        fighterRatings[player.Team].push_back(fighter ? int32_t(std::get<0>(*fighter)) : 0);
    }
    std::map<int32_t, int32_t> teams;
    for (const auto& [team, members] : ratings)
        teams[team] = CalculateMatchMakingRating(Average(members), Average(fighterRatings[team]));

    for (const RankedPlayer& player : players) {
        // Bots play as well as those whom they play against.
        const auto other = std::ranges::find_if(teams, [&](const auto& each) { return each.first != player.Team; });
        const int32_t own = teams[player.Team];
        const int32_t reward = EloReward(own, other == teams.end() ? own : other->second, config);
        sql.Do(
            "INSERT INTO ranked_match (id, player, team, reward, begun, state, rated, rating_done, paid) "
            "VALUES (:1, :2, :3, :4, :5, 0, 0, 0, 0) ON CONFLICT DO NOTHING",
            matchId, player.PlayFabId, player.Team, reward, now.time_since_epoch().count());
    }
}

void EndRankedMatch(
    Sql& sql, const std::string& matchId, const std::vector<std::string>& present, std::optional<int32_t> winningTeam) {
    sql.Each<std::string, int64_t>(
        "SELECT player, team FROM ranked_match WHERE id = :1 AND state = 0 ORDER BY player",
        [&](const std::string& player, int64_t team) {
            const bool isThere = std::ranges::count(present, player) > 0;
            const State state = !isThere ? Lost : !winningTeam ? Draw : *winningTeam == team ? Won : Lost;
            sql.Do("UPDATE ranked_match SET state = :1 WHERE id = :2 AND player = :3", int64_t(state), matchId, player);
        },
        matchId);
}

std::optional<bool> TakeRankedReward(Transaction& call, bool isExpected) {
    const auto row = call.Db.One<std::string, int64_t>(
        "SELECT id, state FROM ranked_match WHERE player = :1 AND paid = 0 AND (state <> 0 OR begun > :2) "
        "ORDER BY begun DESC LIMIT 1",
        call.Player, call.Milliseconds() - LongestMatch);
    if (!row) return std::nullopt;
    const auto& [id, state] = *row;
    if (state == Runs && isExpected) AskAgain();
    if (state == Runs) return std::nullopt;
    call.Db.Do("UPDATE ranked_match SET paid = 1 WHERE id = :1 AND player = :2", id, call.Player);
    return state == Won;
}

int32_t DueRatingChange(Transaction& call, int32_t delta) {
    const RankedConfig& config = call.Config().Ranked;
    const auto row = call.Db.One<std::string, int64_t, int64_t, int64_t>(
        "SELECT id, reward, state, rated FROM ranked_match "
        "WHERE player = :1 AND rating_done = 0 AND (state <> 0 OR begun > :2) ORDER BY begun DESC LIMIT 1",
        call.Player, call.Milliseconds() - LongestMatch);
    if (!row) {
        const int32_t most = std::max(config.MaxEloDelta, 30);
        return call.BelievesPlayer ? std::clamp(delta, -most, most) : 0;
    }
    const auto& [id, reward, state, rated] = *row;
    if (state == Runs && delta == 0) return 0;
    if (state == Runs && delta > 0 && rated == 0) AskAgain();

    // While a match runs, who leaves has lost it, and who comes back has not.
    const int32_t now = Rating(call, call.Player), before = now - int32_t(rated);
    const bool staysAsBefore = state == Draw || (state == Runs && delta > 0);
    const int32_t after = staysAsBefore ? before : RatingAfterMatch(before, int32_t(reward), state == Won, config);
    call.Db.Do("UPDATE ranked_match SET rated = :1, rating_done = :2 WHERE id = :3 AND player = :4", after - before,
        int(state != Runs), id, call.Player);
    return after - now;
}

}  // namespace vorlan::accounts
