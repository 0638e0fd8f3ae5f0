#pragma once

#include "services/accounts/RankedMatches.h"
#include "services/accounts/ServerFunctions.h"
#include "services/accounts/Transaction.h"

#include <functional>
#include <map>

// What a ranked match means for those who played it: each takes it once.
namespace vorlan::accounts {

// In the column "paid", of whoever has left his match or hardly begun it. To him it is like one that nobody has seen.
inline constexpr int64_t NeverPaid = 2;

void BeginRankedMatch(Sql& sql, const ServiceContent& content, const RankedConfig& config, UtcTime now,
    const std::string& server, const std::string& matchId, const std::vector<RankedPlayer>& players);

// Those that a server has begun and not ended, by their ids, and who plays them.
std::map<std::string, std::vector<std::string>> RunningRankedMatches(Sql& sql, const std::string& server);

// Also moves the rating of everybody who took part. `begin` begins a change of a player's account.
void EndRankedMatch(Sql& sql, const std::string& matchId, const std::vector<std::string>& present,
    std::optional<int32_t> winningTeam, const std::function<Transaction(const std::string& player)>& begin);

// Whether the player has won the last ranked match that is still to be paid; none when there isn't one.
std::optional<bool> TakeRankedReward(Transaction& call);

// A player's client says by how much his rating moves, also while a match still runs.
UpdateEloRatingRequestResult UpdateEloRating(Transaction& call, const UpdateEloRatingRequest& request);

}  // namespace vorlan::accounts
