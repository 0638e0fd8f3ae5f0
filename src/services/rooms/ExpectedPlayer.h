#pragma once

#include "base/Describe.h"

#include <string>

namespace vorlan {

// Who still reads how his last match has ended, and then comes into this room. Its table lists them as JSON.
struct ExpectedPlayer {
    std::string UserId;
    std::string Name;
    int32_t Place = 0;  // that he had among the fighters
    friend bool operator==(const ExpectedPlayer&, const ExpectedPlayer&) = default;
};
VORLAN_DESCRIBE(ExpectedPlayer, (), (UserId, Name, Place))

}  // namespace vorlan
