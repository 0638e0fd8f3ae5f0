#pragma once

#include "services/accounts/RankedMatches.h"
#include "services/accounts/Transaction.h"

// What a ranked match means for those who played it: each takes it once.
namespace vorlan::accounts {

void BeginRankedMatch(Sql& sql, const ServiceContent& content, const RankedConfig& config, UtcTime now,
    const std::string& matchId, const std::vector<RankedPlayer>& players);
void EndRankedMatch(
    Sql& sql, const std::string& matchId, const std::vector<std::string>& present, std::optional<int32_t> winningTeam);

// Whether the player has won the ranked match that is still to be paid; none when there isn't one.
std::optional<bool> TakeRankedReward(Transaction& call, bool isExpected);

// By how much the player's rating still has to move, where the client would move it by `delta`.
int32_t DueRatingChange(Transaction& call, int32_t delta);

}  // namespace vorlan::accounts
