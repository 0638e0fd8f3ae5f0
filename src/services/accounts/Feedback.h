#pragma once

#include "services/accounts/Database.h"
#include "services/accounts/Records.h"

#include <functional>

namespace vorlan::accounts {

// Where those who look after the game read what players say. Returns whether it has taken the report, and throws when it
// can't take any now.
using FeedbackBoard = std::function<bool(const SendFeedbackRequest& report)>;

// Hands over what has come since the last time; of several servers one does it. What isn't taken stays here, until somebody
// has mended the board and offers it again.
void ForwardFeedback(Database& database, const FeedbackBoard& board, UtcTime now);
void OfferRefusedFeedback(Sql& sql);

void ForgetFeedback(Sql& sql, int64_t before);  // what was passed on

}  // namespace vorlan::accounts
