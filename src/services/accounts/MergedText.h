#pragma once

#include <string>

namespace vorlan::accounts {

// A record that one device has changed from `before` to `after`, while others made `now` of it: both changes count.
// Numbers are counters. What isn't a record is as it was changed last.
std::string MergeTexts(const std::string& before, const std::string& after, const std::string& now);

}  // namespace vorlan::accounts
