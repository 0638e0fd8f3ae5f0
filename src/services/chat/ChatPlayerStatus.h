#pragma once

#include "base/Describe.h"

namespace vorlan {

// As friends see somebody.
enum class ChatPlayerStatus { Offline, Invisible, Away, DoNotDisturb, Playing, InRoom, Online };
VORLAN_DESCRIBE_ENUM(ChatPlayerStatus, Offline, Invisible, Away, DoNotDisturb, Playing, InRoom, Online)

}  // namespace vorlan
