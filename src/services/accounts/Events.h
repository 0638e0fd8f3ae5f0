#pragma once

#include "services/accounts/Transaction.h"

#include <string>

// What games tell of their players, for those who look after the game.
namespace vorlan::accounts {

// A player's first steps are told once. However much is told later, they stay.
inline constexpr const char* FirstStepEvent = "FueFunnel";

// The newest of each player stay; his first steps are counted by themselves.
void KeepEvent(Transaction& call, const std::string& name, const boost::json::value& body);

}  // namespace vorlan::accounts
