#pragma once

#include "base/Describe.h"

namespace vorlan {

// How a ranked match ended for a team. The room's table has one for each, as JSON.
struct RankedRoomScore {
    static constexpr const char* Key = "TeamWon";  // followed by the team

    int32_t teamId = 0;
    bool hasWon = false;
};
VORLAN_DESCRIBE(RankedRoomScore, (), (teamId, hasWon))

}  // namespace vorlan
