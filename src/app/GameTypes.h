#pragma once

#include "base/Describe.h"

#include <string>

namespace vorlan {

// Who fights whom in a room.
enum class GameTypes { FreeForAll, Teams };
VORLAN_DESCRIBE_ENUM(GameTypes, FreeForAll, Teams)
std::string ToTranslatedString(GameTypes type);

}  // namespace vorlan
