#pragma once

#include "services/accounts/Database.h"
#include "services/accounts/Records.h"

#include <functional>

namespace vorlan::accounts {

// Where those who look after the game read what players say. Returns whether it has taken the report, and throws when it
// doesn't answer.
using FeedbackBoard = std::function<bool(const SendFeedbackRequest& report)>;

// Hands over what has come since the last time. What isn't taken is tried again later; of several servers one does it.
void ForwardFeedback(Database& database, const FeedbackBoard& board, UtcTime now);

void ForgetFeedback(Sql& sql, int64_t before);  // what was passed on

}  // namespace vorlan::accounts
