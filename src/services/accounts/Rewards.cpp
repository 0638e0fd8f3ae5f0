#include "services/accounts/Characters.h"
#include "services/accounts/Chests.h"
#include "services/accounts/Holdings.h"
#include "services/accounts/Operations.h"
#include "services/accounts/RankedResults.h"
#include "services/accounts/Statistics.h"

#include <algorithm>
#include <cmath>

namespace vorlan::accounts {

static GrantItemsAfterMatchResult GrantItemsAfterMatch(Transaction& call, const GrantItemsAfterMatchRequest& request) {
    const MatchRewardRules& rules = call.Content.Rules.MatchReward;
    GrantItemsAfterMatchResult result;
    result.Success = true;

    const int64_t now = call.Milliseconds(), pause = rules.SecondsBetween * 1000;
    const auto [last, day, today] = *call.Db.One<int64_t, int64_t, int64_t>(
        "SELECT COALESCE(last, created - :1), COALESCE(day, 0), COALESCE(matches_today, 0) "
        "FROM player LEFT JOIN reward ON reward.player = player.id WHERE player.id = :2",
        pause, call.Player);
    const bool wasSetBack = last > now;  // the clock
    const int64_t paidUntil = wasSetBack ? now : std::max(last + pause, now - (rules.MatchesAtOnce - 1) * pause);
    if (now < paidUntil) return result;

    const auto ranked = request.MatchConfig.RankedMatch ? TakeRankedReward(call) : std::nullopt;
    const int64_t matchesToday = day == call.Day() ? today : 0;
    if (!ranked && matchesToday >= rules.UnrankedMatchesPerDay) return result;
    const bool hasWon = ranked ? *ranked : request.MatchConfig.Won;

    call.Db.Do(
        "INSERT INTO reward (player, matches, wins, last, day, matches_today) VALUES (:1, 1, :2, :3, :4, :5) "
        "ON CONFLICT (player) DO UPDATE SET matches = reward.matches + 1, wins = reward.wins + excluded.wins, "
        "last = excluded.last, day = excluded.day, matches_today = excluded.matches_today",
        call.Player, int(hasWon), paidUntil, call.Day(), matchesToday + !ranked);

    float coins = rules.SilverCoinsBase + float(DrawNumber(rules.RandomMinAppender, rules.RandomMaxAppender));
    if (ranked) coins *= rules.RankedMultiplier;
    if (!hasWon) coins *= rules.LossMultiplier;
    result.SoftCurrency = int32_t(std::lround(coins));
    Earn(call, SilverCoins, result.SoftCurrency);

    if (hasWon || DrawChance(rules.ChestChanceAfterLoss)) {
        if (const auto chest = PutChestInSlot(call)) {
            result.GrantedChestInstanceId = chest->ItemInstanceId;
            result.GrantedChestItemId = chest->ItemId;
        }
    }
    return result;
}

void AddRewardOperations(Operations& operations) {
    operations.AddFunction("GrantItemsAfterMatch", GrantItemsAfterMatch);
    operations.AddFunction("UpdateEloRating", UpdateEloRating);
}

}  // namespace vorlan::accounts
