/*
 * Picks the arena to play in. A random choice is drawn anew at each call, so whoever needs one
 * arena throughout must keep the result.
 */
#include "app/ArenaConfig.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/Random.h"

namespace vorlan {

bool ArenaConfig::IsRandom() const { return EqualsIgnoreCase(name, "RANDOM"); }

const ArenaConfig& ArenaConfig::GetArena() const {
    const VorlanManager* root = VorlanManager::Instance();
    if (!IsRandom() || !root) return *this;
    std::vector<const ArenaConfig*> enabled;
    for (const ArenaConfig& arena : root->arenas)
        if (arena.enabled) enabled.push_back(&arena);
    if (!enabled.empty()) return *GetRandomElement(enabled);
    // Reached only if no arena is enabled. Without a default either, the caller gets the random
    // entry itself.
    const ArenaConfig* otherwise = root->GetArenaConfig(root->defaultArena);
    return otherwise ? *otherwise : *this;
}

}  // namespace vorlan
