/*
 * Keeps statistics per player and season, and answers leaderboard queries from them. SetStatistic
 * writes a value in two places: the statistic row and, through Count, a tally in statistic_count
 * of how many players hold each value. PlaceOf adds up that tally instead of walking through
 * everybody ahead, while Places and the friends' list read the ordered rows themselves. They work
 * on the season that Season looks up once for a call. Code that writes the statistic table without
 * SetStatistic makes the tally wrong.
 */
#include "services/accounts/Operations.h"
#include "services/accounts/Players.h"
#include "services/accounts/Statistics.h"

#include <algorithm>
#include <map>

namespace vorlan::accounts {
namespace {

// Each entry costs a call of ProfileOf with several queries, so whatever count a client asks for
// is cut to this.
constexpr int32_t MostEntries = 100;

}  // namespace

static void Count(Transaction& call, const std::string& name, int32_t value, int change) {
    // The tally of one value is spread over 16 rows, so that players who reach the same value at
    // once seldom wait for the same row. PlaceOf sums over all parts, so the total doesn't depend
    // on the part into which a player falls.
    const int64_t part = std::hash<std::string>()(call.Player) % 16;
    call.Db.Do(
        "INSERT INTO statistic_count (name, season, value, part, players) VALUES (:1, :2, :3, :4, :5) "
        "ON CONFLICT (name, season, value, part) "
        "DO UPDATE SET players = statistic_count.players + excluded.players",
        name, Season(call), value, part, change);
}

static GetPlayerStatisticsResult GetPlayerStatistics(Transaction& call, const GetPlayerStatisticsRequest& request) {
    std::map<std::string, int32_t> own;
    call.Db.Each<std::string, int64_t>(
        "SELECT name, value FROM statistic WHERE player = :1 AND season = :2",
        [&](const std::string& name, int64_t value) { own[name] = int32_t(value); }, call.Player, Season(call));
    GetPlayerStatisticsResult result;
    // The answer follows the order of the request. A name without a value in this season is left
    // out and not reported as 0.
    for (const std::string& name : request.StatisticNames)
        if (const auto found = own.find(name); found != own.end()) result.Statistics.push_back({name, found->second});
    return result;
}

// A rating is earned in matches. Players only begin one, and say in which region it stands.
static EmptyResult UpdatePlayerStatistics(Transaction& call, const UpdatePlayerStatisticsRequest& request) {
    const ServiceRules& rules = call.Content.Rules;
    // For a region the number sent is only a sign: 5000 from a player rated 1200 stores 1200, and
    // anything negative stores -1, which takes him out of that region. The global statistic can
    // merely be started, at 0 and only while it has no value this season.
    for (const auto& [name, value] : request.Statistics)
        if (std::ranges::count(rules.RegionStatistics, name))
            SetStatistic(call, name, value < 0 ? -1 : Rating(call, call.Player));
        else if (name == rules.GlobalStatistic && value == 0 && !Statistic(call, call.Player, name))
            SetStatistic(call, name, 0);
        else throw Error{ErrorCode::General, "Players can't write that statistic"};
    return {};
}

// Who has more, or had as much before, stands in front.
static int64_t PlaceOf(Transaction& call, const std::string& name, const std::string& player) {
    const int32_t season = Season(call);
    const auto own = call.Db.One<int64_t, int64_t>(
        "SELECT value, updated FROM statistic WHERE player = :1 AND name = :2 AND season = :3", player, name, season);
    // A player without a value is compared with the lowest int32_t, which puts him behind
    // everybody who has a higher one.
    const auto better = call.Db.One<int64_t>(
        "SELECT COALESCE(SUM(players), 0) FROM statistic_count WHERE name = :1 AND season = :2 AND value > :3", name,
        season, own ? std::get<0>(*own) : std::numeric_limits<int32_t>::min());
    if (!own) return std::get<0>(*better);
    const auto& [value, updated] = *own;
    // Ties go by time and then by id, exactly as Places sorts them. If the two differed, a player
    // would be told another place than the list shows. With 1500, 1400 and 1400, the later of the
    // equals gets 1 + 1 = 2.
    const auto earlier = call.Db.One<int64_t>(
        "SELECT COUNT(*) FROM statistic WHERE name = :1 AND season = :2 AND value = :3 "
        "AND (updated < :4 OR (updated = :5 AND player < :6))",
        name, season, value, updated, updated, player);
    return std::get<0>(*better) + std::get<0>(*earlier);
}

static std::vector<PlayerLeaderboardEntry> Places(
    Transaction& call, const std::string& name, int64_t first, int32_t count) {
    std::vector<PlayerLeaderboardEntry> entries;
    // Rows come in order of rank, so each position is `first` plus the number of entries collected
    // so far.
    call.Db.Each<std::string, int64_t>(
        "SELECT player, value FROM statistic WHERE name = :1 AND season = :2 "
        "ORDER BY value DESC, updated, player LIMIT :3 OFFSET :4",
        [&](const std::string& player, int64_t value) {
            const PlayerProfileModel profile = ProfileOf(call, player);
            entries.push_back(
                {player, profile.DisplayName, int32_t(value), int32_t(first + int64_t(entries.size())), profile});
        },
        name, Season(call), std::clamp(count, 0, MostEntries), std::max<int64_t>(first, 0));
    return entries;
}

static GetLeaderboardResult GetLeaderboard(Transaction& call, const GetLeaderboardRequest& request) {
    return {Places(call, request.StatisticName, request.StartPosition, request.MaxResultsCount)};
}

static GetLeaderboardResult GetLeaderboardAroundPlayer(
    Transaction& call, const GetLeaderboardAroundPlayerRequest& request) {
    const std::string& player = OrSelf(call, request.PlayFabId);
    const int64_t place = PlaceOf(call, request.StatisticName, player);
    const auto value = Statistic(call, player, request.StatisticName);
    // A list needs a ranked player and room for more than one entry. Otherwise he is returned
    // alone, with 0 as his value if he has none.
    if (value && request.MaxResultsCount > 1) {
        // Puts the player in the middle: place 50 with 11 results starts at 45 and leaves five on
        // either side. Place 2 would start below 0 and is moved to 0, so more of those behind him
        // are shown.
        const int64_t first = std::max<int64_t>(0, place - request.MaxResultsCount / 2);
        return {Places(call, request.StatisticName, first, request.MaxResultsCount)};
    }
    const PlayerProfileModel profile = ProfileOf(call, player);
    return {{{player, profile.DisplayName, value.value_or(0), int32_t(place), profile}}};
}

static GetLeaderboardResult GetFriendLeaderboard(Transaction& call, const GetFriendLeaderboardRequest& request) {
    GetLeaderboardResult result;
    // The caller is ranked among his friends. Positions count within this list and say nothing
    // about the place among all players.
    call.Db.Each<std::string, int64_t>(
        "SELECT player, value FROM statistic WHERE name = :1 AND season = :2 AND "
        "(player = :3 OR player IN (SELECT other FROM friend WHERE player = :4)) "
        "ORDER BY value DESC, updated, player LIMIT :5 OFFSET :6",
        [&](const std::string& player, int64_t value) {
            const PlayerProfileModel profile = ProfileOf(call, player);
            result.Leaderboard.push_back({player, profile.DisplayName, int32_t(value),
                request.StartPosition + int32_t(result.Leaderboard.size()), profile});
        },
        request.StatisticName, Season(call), call.Player, call.Player,
        std::clamp(request.MaxResultsCount, 0, MostEntries), std::max(request.StartPosition, 0));
    return result;
}

int32_t CurrentSeason(Sql& sql, const ServiceRules& rules) {
    // MAX without GROUP BY yields one row even for an empty table, so there is a row to read;
    // COALESCE then supplies the season of the rules.
    return int32_t(std::get<0>(*sql.One<int64_t>("SELECT COALESCE(MAX(number), :1) FROM season", rules.Season)));
}

int32_t Season(Transaction& call) {
    // Kept in the transaction, so that a season that begins meanwhile can't split one call between
    // two.
    if (!call.Season) call.Season = CurrentSeason(call.Db, call.Content.Rules);
    return *call.Season;
}

std::optional<int32_t> Statistic(Transaction& call, const std::string& player, const std::string& name) {
    const auto row = call.Db.One<int64_t>(
        "SELECT value FROM statistic WHERE player = :1 AND name = :2 AND season = :3", player, name, Season(call));
    // None is different from 0: UpdatePlayerStatistics starts the global statistic only when there
    // is none.
    if (!row) return std::nullopt;
    return int32_t(std::get<0>(*row));
}

int32_t FighterRating(Transaction& call, const std::string& fighter) {
    // A value left from an earlier season doesn't match, so every fighter starts the new one at 0.
    const auto row =
        call.Db.One<int64_t>("SELECT value FROM fighter_statistic WHERE fighter = :1 AND name = :2 AND season = :3",
            fighter, call.Content.Rules.GlobalStatistic, Season(call));
    return row ? int32_t(std::get<0>(*row)) : 0;
}

void SetFighterRating(Transaction& call, const std::string& fighter, int32_t rating) {
    // A fighter has one row per name, and a new season overwrites it. The player's statistics
    // instead keep a row for each season.
    call.Db.Do(
        "INSERT INTO fighter_statistic (fighter, name, value, season) VALUES (:1, :2, :3, :4) "
        "ON CONFLICT (fighter, name) DO UPDATE SET value = excluded.value, season = excluded.season",
        fighter, call.Content.Rules.GlobalStatistic, rating, Season(call));
}

void SetStatistic(Transaction& call, const std::string& name, int32_t value) {
    const auto old = Statistic(call, call.Player, name);
    // An unchanged value returns before `updated` is touched, so that the player keeps his place
    // among equals.
    if (old == value) return;
    // Going from 1200 to 1220 takes one player off the tally at 1200 and adds one at 1220. The old
    // value must be read before the row below is overwritten. A first value has nothing to take
    // off.
    if (old) Count(call, name, *old, -1);
    Count(call, name, value, 1);
    call.Db.Do(
        "INSERT INTO statistic (player, name, season, value, updated) VALUES (:1, :2, :3, :4, :5) "
        "ON CONFLICT (player, name, season) DO UPDATE SET value = excluded.value, updated = excluded.updated",
        call.Player, name, Season(call), value, call.Milliseconds());
}

// The handlers are told apart by their request types, whose `Call` in Records.h carries the
// operation's name.
void AddRankingOperations(Operations& operations) {
    operations.Add(GetPlayerStatistics);
    operations.Add(UpdatePlayerStatistics);
    operations.Add(GetLeaderboard);
    operations.Add(GetLeaderboardAroundPlayer);
    operations.Add(GetFriendLeaderboard);
}

}  // namespace vorlan::accounts
