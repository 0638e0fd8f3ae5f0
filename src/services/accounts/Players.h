#pragma once

#include "services/accounts/Transaction.h"

// What others may see of a player.
namespace vorlan::accounts {

PlayerProfileModel ProfileOf(Transaction& call, const std::string& player);  // throws AccountNotFound
std::string DisplayNameOf(Transaction& call, const std::string& player);     // empty for nobody
std::optional<std::string> ProviderId(Transaction& call, const std::string& player, const std::string& provider);

// "" stands for the player who calls.
inline const std::string& OrSelf(const Transaction& call, const std::string& player) {
    return player.empty() ? call.Player : player;
}

}  // namespace vorlan::accounts
