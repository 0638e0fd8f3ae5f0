#pragma once

#include "services/accounts/Transaction.h"

// Players' numbers of the current season, and the order in which they stand.
namespace vorlan::accounts {

int32_t CurrentSeason(Sql& sql, const ServiceRules& rules);  // the last one that an operator has begun
int32_t Season(Transaction& call);

std::optional<int32_t> Statistic(Transaction& call, const std::string& player, const std::string& name);
void SetStatistic(Transaction& call, const std::string& name, int32_t value);

inline int32_t Rating(Transaction& call, const std::string& player) {
    return std::max(0, Statistic(call, player, call.Content.Rules.GlobalStatistic).value_or(0));
}
int32_t FighterRating(Transaction& call, const std::string& fighter);  // of his player with him
void SetFighterRating(Transaction& call, const std::string& fighter, int32_t rating);

}  // namespace vorlan::accounts
