/*
 * Pays a player silver coins, and sometimes a chest, for a finished match. GrantItemsAfterMatch
 * checks the pause between rewards, then looks for a recorded match, then applies the limits of
 * the day, and only after that writes the reward row and pays. That row carries the state between
 * calls: the time up to which matches are paid, and counters that hold for one day. A refusal
 * still reports Success.
 */
#include "services/accounts/Characters.h"
#include "services/accounts/Chests.h"
#include "services/accounts/Holdings.h"
#include "services/accounts/Operations.h"
#include "services/accounts/RankedResults.h"
#include "services/accounts/Statistics.h"

#include <algorithm>
#include <cmath>

namespace vorlan::accounts {

// The oldest that hasn't paid yet.
static bool TakeMatchWithOthers(Transaction& call) {
    const auto begun = call.Db.One<int64_t>(
        "SELECT begun FROM unranked_match WHERE player = :1 AND paid = 0 ORDER BY begun LIMIT 1", call.Player);
    // Marked at once, so that a match vouches for one reward and the next call finds the next
    // oldest.
    if (begun)
        call.Db.Do(
            "UPDATE unranked_match SET paid = 1 WHERE player = :1 AND begun = :2", call.Player, std::get<0>(*begun));
    return begun.has_value();
}

static GrantItemsAfterMatchResult GrantItemsAfterMatch(Transaction& call, const GrantItemsAfterMatchRequest& request) {
    const MatchRewardRules& rules = call.Content.Rules.MatchReward;
    GrantItemsAfterMatchResult result;
    result.Success = true;

    const int64_t now = call.Milliseconds(), pause = rules.SecondsBetween * 1000;
    // The LEFT JOIN gives a row even before the first reward; last + pause is then the moment the
    // account was created.
    const auto [last, day, rankedOnes, unrankedOnes, unseenOnes] = *call.Db.One<int64_t, int64_t, int64_t, int64_t,
        int64_t>(
        "SELECT COALESCE(last, created - :1), COALESCE(day, 0), COALESCE(ranked_today, 0), COALESCE(matches_today, 0), "
        "COALESCE(unseen_today, 0) FROM player LEFT JOIN reward ON reward.player = player.id WHERE player.id = :2",
        pause, call.Player);
    const bool wasSetBack = last > now;  // the clock
    // Each paid match moves this on by one pause, and idle time saves up at most MatchesAtOnce
    // matches. With a pause of 60 s and MatchesAtOnce 3, a long idle player gets now - 120 s, now
    // - 60 s, then now; a fourth match at that moment gets now + 60 s and is refused.
    const int64_t paidUntil = wasSetBack ? now : std::max(last + pause, now - (rules.MatchesAtOnce - 1) * pause);
    if (now < paidUntil) return result;

    const auto ranked = request.MatchConfig.RankedMatch ? TakeRankedReward(call) : std::nullopt;
    // A factor of 0 or 1: seven matches counted yesterday are 0 today.
    const int isToday = day == call.Day();
    const int64_t rankedToday = isToday * rankedOnes, unrankedToday = isToday * unrankedOnes;
    const int64_t unseenToday = isToday * unseenOnes;
    const bool wereEnough =
        ranked ? rankedToday >= rules.RankedMatchesPerDay : unrankedToday >= rules.UnrankedMatchesPerDay;
    // TakeMatchWithOthers comes last because it changes a row: past the limit, or with a ranked
    // reward, it must not run.
    const bool isUnseen = !wereEnough && !ranked && !TakeMatchWithOthers(call);
    const bool wereEnoughUnseen = isUnseen && unseenToday >= rules.UnseenMatchesPerDay;
    // Returns before the reward row is written, so a refused match uses up neither saved time nor
    // a counter.
    if ((wereEnough || wereEnoughUnseen) && !call.BelievesPlayer) {
        result.Limit = wereEnoughUnseen ? MatchRewardLimit::Bots
                       : ranked         ? MatchRewardLimit::Ranked
                                        : MatchRewardLimit::Unranked;
        return result;
    }
    const bool hasWon = ranked ? *ranked : request.MatchConfig.Won;

    // Stores paidUntil instead of now, or the saved idle time would be lost.
    call.Db.Do(
        "INSERT INTO reward (player, matches, wins, last, day, ranked_today, matches_today, unseen_today) "
        "VALUES (:1, 1, :2, :3, :4, :5, :6, :7) "
        "ON CONFLICT (player) DO UPDATE SET matches = reward.matches + 1, wins = reward.wins + excluded.wins, "
        "last = excluded.last, day = excluded.day, ranked_today = excluded.ranked_today, "
        "matches_today = excluded.matches_today, unseen_today = excluded.unseen_today",
        call.Player, int(hasWon), paidUntil, call.Day(), rankedToday + ranked.has_value(), unrankedToday + !ranked,
        unseenToday + isUnseen);

    float coins = rules.SilverCoinsBase + float(DrawNumber(rules.RandomMinAppender, rules.RandomMaxAppender));
    if (ranked) coins *= rules.RankedMultiplier;
    if (!hasWon) coins *= rules.LossMultiplier;
    // Without a time the pay is full, and a negative one pays nothing. 25 coins for 60 of 120
    // seconds become 12.5, rounded to 13.
    const int32_t fought = request.MatchConfig.TimeInSeconds.value_or(rules.SecondsForFullPay);
    if (fought < rules.SecondsForFullPay) coins *= float(std::max(fought, 0)) / float(rules.SecondsForFullPay);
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
