/*
 * Holds two respawn flags and a delay as one plain record that can be cleared in one go.
 */
#pragma once

#include "sim/kernel/Described.h"

#include <type_traits>

namespace vorlan::sim {

struct CharacterRespawnInfo {
    Bool32 IsRespawning;
    Bool32 IsOnSpawnPosition;
    Fixed CurrentRespawnDelay;  // seconds

    static constexpr int32_t HashSeed = 199;
    // Assigning an empty record also covers fields added later.
    void Reset() { *this = {}; }
};
VORLAN_DESCRIBE(CharacterRespawnInfo, (), (IsRespawning, IsOnSpawnPosition, CurrentRespawnDelay))
static_assert(std::has_unique_object_representations_v<CharacterRespawnInfo>);

}  // namespace vorlan::sim
