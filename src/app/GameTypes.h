#pragma once

#include "base/Describe.h"

namespace vorlan {

// Who fights whom in a room.
enum class GameTypes { FreeForAll, Teams };
VORLAN_DESCRIBE_ENUM(GameTypes, FreeForAll, Teams)

}  // namespace vorlan
