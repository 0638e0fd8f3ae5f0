#pragma once

#include "engine/platform/Preferences.h"

#include <string>

namespace vorlan {

// Where the player has fought last. Chance sends him elsewhere.
struct LastArena {
    static constexpr const char* Key = "LAST_ARENA";

    static std::string Name() { return Preferences::Current().GetString(Key, ""); }
    static void Remember(const std::string& name) { Preferences::Current().SetString(Key, name); }
};

}  // namespace vorlan
