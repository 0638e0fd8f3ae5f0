/*
 * Records a ranked match for each human player when it begins, judges it when it ends, and hands
 * out its rating change and reward. BeginRankedMatch fixes the reward from the ratings of that
 * moment and writes rows to ranked_match; EndRankedMatch sets their state and moves the ratings. A
 * player's client may call UpdateEloRating meanwhile, and TakeRankedReward to learn whether he
 * won. The calls meet in two columns: `rated` holds the rating change already applied for the
 * match, so that a later verdict replaces an earlier one, and `paid` lets the reward be taken
 * once.
 */
#include "services/accounts/RankedResults.h"

#include "services/accounts/Characters.h"
#include "services/accounts/Error.h"
#include "services/accounts/Statistics.h"

#include <algorithm>

namespace vorlan::accounts {
namespace {

// These numbers are stored in the column "state", and the queries below spell out 0 for Runs. So
// Runs has to stay first, and a new state belongs at the end.
enum State : int64_t { Runs, Draw, Won, Lost };

// Both limits are in milliseconds, like `begun` and Transaction::Milliseconds.
constexpr int64_t ShortestPaid = 30'000;     // as long as those without a referee
constexpr int64_t LongestMatch = 3'600'000;  // a room server that failed never tells how a match ended

}  // namespace

// The room service tells the end while the clients ask for its results already.
[[noreturn]] static void AskAgain() { throw Error{ErrorCode::TooManyCalls, "This match isn't judged yet"}; }

static int32_t Average(const std::vector<int32_t>& numbers) {
    // Summed in 64 bits so that many high ratings can't overflow. The quotient is cut off towards
    // 0, and a team without numbers counts as 0.
    int64_t sum = 0;
    for (int32_t number : numbers) sum += number;
    return numbers.empty() ? 0 : int32_t(sum / int64_t(numbers.size()));
}

// By how much the rating still has to move, and notes that it has.
static int32_t TakeChange(Transaction& call, const std::string& match, int32_t reward, int32_t rated, State state) {
    // While a match runs, who leaves has lost it.
    const int32_t now = Rating(call, call.Player), before = now - rated;
    const int32_t after = state == Draw ? before : RatingAfterMatch(before, reward, state == Won, call.Config().Ranked);
    // What is stored is the movement after the floor at 0 and not the nominal one: a loss of 12
    // from a rating of 5 is noted as -5, so undoing it gives back just 5.
    call.Db.Do("UPDATE ranked_match SET rated = :1 WHERE id = :2 AND player = :3", after - before, match, call.Player);
    return after - now;
}

static UpdateEloRatingRequestResult MoveRating(Transaction& call, const std::string& fighter, int32_t change) {
    const ServiceRules& rules = call.Content.Rules;
    UpdateEloRatingRequestResult result;
    result.Success = true;
    result.EloRating = std::max(0, Rating(call, call.Player) + change);
    result.StatisticNames = {rules.GlobalStatistic};
    // A region counts only if the player has a value of 0 or more there. No value and the -1 that
    // UpdatePlayerStatistics writes both leave it out.
    for (const std::string& region : rules.RegionStatistics)
        if (Statistic(call, call.Player, region).value_or(-1) >= 0) result.StatisticNames.push_back(region);
    // Without a change nothing is written, so merely asking for the rating creates no statistic.
    // Otherwise the global and the regional statistics all get the same number.
    if (change != 0)
        for (const std::string& name : result.StatisticNames) SetStatistic(call, name, result.EloRating);

    // The player's own rating has moved by now, even if there is no such fighter to move along
    // with him.
    if (fighter.empty() || !FindCharacter(call, fighter)) return result;
    result.CharacterRating = std::max(0, FighterRating(call, fighter) + change);
    SetFighterRating(call, fighter, result.CharacterRating);
    return result;
}

void BeginRankedMatch(Sql& sql, const ServiceContent& content, const RankedConfig& config, UtcTime now,
    const std::string& server, const std::string& matchId, const std::vector<RankedPlayer>& players) {
    // No player's transaction exists at this point, so the season is read directly and not through
    // Season.
    const int32_t season = CurrentSeason(sql, content.Rules);
    std::map<int32_t, std::vector<int32_t>> ratings, fighterRatings;
    for (const RankedPlayer& player : players) {
        // For bots the caller's numbers are used. For people they are looked up here, and a rating
        // that doesn't exist yet counts as 0.
        if (player.PlayFabId.empty()) {
            ratings[player.Team].push_back(player.Rating);
            fighterRatings[player.Team].push_back(player.CharacterRating);
            continue;
        }
        const auto rating =
            sql.One<int64_t>("SELECT value FROM statistic WHERE player = :1 AND name = :2 AND season = :3",
                player.PlayFabId, content.Rules.GlobalStatistic, season);
        // The join ties the fighter to the player who brings him. A fighter of somebody else finds
        // no row and counts as 0.
        const auto fighter = sql.One<int64_t>(
            "SELECT value FROM fighter_statistic JOIN fighter ON fighter.id = fighter "
            "WHERE fighter = :1 AND fighter_statistic.name = :2 AND player = :3 AND season = :4",
            player.CharacterId, content.Rules.GlobalStatistic, player.PlayFabId, season);
        ratings[player.Team].push_back(rating ? int32_t(std::get<0>(*rating)) : 0);
        fighterRatings[player.Team].push_back(fighter ? int32_t(std::get<0>(*fighter)) : 0);
    }
    std::map<int32_t, int32_t> teams;
    for (const auto& [team, members] : ratings)
        teams[team] = CalculateMatchMakingRating(Average(members), Average(fighterRatings[team]));

    for (const RankedPlayer& player : players) {
        if (player.PlayFabId.empty()) continue;
        // The first team in order of number that isn't the player's own is the opponent. If there
        // is none, his team is measured against itself, which gives half of EloBaseValue.
        const auto other = std::ranges::find_if(teams, [&](const auto& each) { return each.first != player.Team; });
        const int32_t own = teams[player.Team];
        const int32_t reward = EloReward(own, other == teams.end() ? own : other->second, config);
        // The newest one counts. Whatever began before the clock was set back isn't newer than this.
        sql.Do("UPDATE ranked_match SET begun = :1 WHERE player = :2 AND begun > :3",
            now.time_since_epoch().count() - 1, player.PlayFabId, now.time_since_epoch().count());
        // ON CONFLICT DO NOTHING keeps a row that is there already, with its state, `rated` and
        // `paid`, should the same match be announced twice.
        sql.Do(
            "INSERT INTO ranked_match (id, player, fighter, team, reward, begun, state, rated, paid, server) "
            "VALUES (:1, :2, :3, :4, :5, :6, 0, 0, 0, :7) ON CONFLICT DO NOTHING",
            matchId, player.PlayFabId, player.CharacterId, player.Team, reward, now.time_since_epoch().count(), server);
    }
}

// Bots have no rows in ranked_match, so a match without people doesn't appear here.
std::map<std::string, std::vector<std::string>> RunningRankedMatches(Sql& sql, const std::string& server) {
    std::map<std::string, std::vector<std::string>> matches;
    sql.Each<std::string, std::string>(
        "SELECT id, player FROM ranked_match WHERE server = :1 AND state = 0",
        [&](const std::string& id, const std::string& player) { matches[id].push_back(player); }, server);
    return matches;
}

void EndRankedMatch(Sql& sql, const std::string& matchId, const std::vector<std::string>& present,
    std::optional<int32_t> winningTeam, const std::function<Transaction(const std::string& player)>& begin) {
    // Only rows that still run are judged, so a repeated end finds none and moves no rating twice.
    sql.Each<std::string, int64_t, int64_t>(
        "SELECT player, team, begun FROM ranked_match WHERE id = :1 AND state = 0 ORDER BY player",
        [&](const std::string& player, int64_t team, int64_t begun) {
            Transaction call = begin(player);
            const bool isThere = std::ranges::count(present, player) > 0;
            // Whoever has left loses even if his team wins. A draw is just for those who stayed.
            const State state = !isThere ? Lost : !winningTeam ? Draw : *winningTeam == team ? Won : Lost;
            const int64_t lasted = call.Milliseconds() - begun;  // below 0 if the clock was set back
            // A negative duration says nothing about how long the match took, so it counts as long
            // enough.
            const bool hasFought = isThere && (lasted < 0 || lasted >= ShortestPaid);
            const auto row = sql.One<std::string, int64_t, int64_t>(
                "UPDATE ranked_match SET state = :1, paid = :2 WHERE id = :3 AND player = :4 "
                "RETURNING fighter, reward, rated",
                int64_t(state), hasFought ? 0 : NeverPaid, matchId, player);
            const auto& [fighter, reward, rated] = *row;
            // TakeChange must run before MoveRating: it works out the step from the present
            // rating, which MoveRating then alters.
            MoveRating(call, fighter, TakeChange(call, matchId, int32_t(reward), int32_t(rated), state));
        },
        matchId);
}

// Of the last one. His game may never have asked for those before, which he lost, say, in a crash.
std::optional<bool> TakeRankedReward(Transaction& call) {
    // Running matches older than LongestMatch are passed over, so one that nobody ever ended
    // doesn't block the reward for good.
    const auto row = call.Db.One<std::string, int64_t, int64_t>(
        "SELECT id, state, paid FROM ranked_match WHERE player = :1 AND (state <> 0 OR begun > :2) "
        "ORDER BY begun DESC LIMIT 1",
        call.Player, call.Milliseconds() - LongestMatch);
    if (!row || std::get<2>(*row) != 0) return std::nullopt;
    const auto& [id, state, paid] = *row;
    // Thrown before the row is marked as paid, so that the client can ask again and still get its
    // reward.
    if (state == Runs) AskAgain();
    call.Db.Do("UPDATE ranked_match SET paid = 1 WHERE id = :1 AND player = :2", id, call.Player);
    // A draw answers false, just like a loss.
    return state == Won;
}

UpdateEloRatingRequestResult UpdateEloRating(Transaction& call, const UpdateEloRatingRequest& request) {
    // If two matches began at the same moment, the running one comes first, since Runs is the
    // lowest state.
    const auto newest = call.Db.One<std::string, int64_t, int64_t, int64_t, int64_t>(
        "SELECT id, state, begun, reward, rated FROM ranked_match WHERE player = :1 "
        "ORDER BY begun DESC, state LIMIT 1",
        call.Player);
    int32_t change = 0;
    if (newest) {
        const auto& [id, state, begun, reward, rated] = *newest;
        const bool isRunning = state == Runs && begun > call.Milliseconds() - LongestMatch;
        // A gain is refused until the match is judged, unless a loss was noted before. In that
        // case the Draw below undoes it: with `rated` at -12 the rating rises by 12 and `rated`
        // returns to 0. Of Delta only the sign matters here.
        if (isRunning && request.Delta > 0 && rated == 0) AskAgain();
        // Who leaves has lost, and who comes back has not.
        if (isRunning && request.Delta != 0)
            change = TakeChange(call, id, int32_t(reward), int32_t(rated), request.Delta > 0 ? Draw : Lost);
    } else if (call.BelievesPlayer) {
        // Reached only by players without any recorded ranked match, whose client is believed
        // within limits. With MaxEloDelta at 32 a Delta of 500 becomes 32. As soon as there is a
        // row, even a judged one, the client's number is no longer used.
        const int32_t most = std::max(call.Config().Ranked.MaxEloDelta, 30);
        change = std::clamp(request.Delta, -most, most);
    }
    return MoveRating(call, request.CharacterId, change);
}

}  // namespace vorlan::accounts
