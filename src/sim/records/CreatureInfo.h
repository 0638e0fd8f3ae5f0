#pragma once

#include "sim/kernel/Plain.h"
#include "sim/records/EntityRef.h"

namespace vorlan::sim {

// Characters that the game brings into a match, not a player.
struct CreatureInfo {
    Bool32 IsCreature;
    EntityRefCharacter Owner;  // who summoned it; none for those of the survival waves
};
VORLAN_DESCRIBE(CreatureInfo, (), (IsCreature, Owner))
static_assert(std::has_unique_object_representations_v<CreatureInfo>);

}  // namespace vorlan::sim
