#pragma once

#include "services/accounts/Feedback.h"

#include <map>
#include <string>

namespace vorlan::accounts {

// Posts each report as a card to a board on the net. The address holds a key, so nothing of it is ever told. `lists` are the
// ids of the board's lists by their names: what belongs to none of them isn't posted. Without any, names go out as they are.
FeedbackBoard CardBoard(const std::string& address, const std::map<std::string, std::string>& lists);

}  // namespace vorlan::accounts
