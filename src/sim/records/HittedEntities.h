#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/kernel/Plain.h"
#include "sim/records/CollisionInfo.h"
#include "sim/records/EntityRef.h"

#include <array>

// Whom an attack has hit already, so that it hits nobody twice.
namespace vorlan::sim {

struct HittedEntitiesAttacks {
    int32_t HittedAttacksCount;
    std::array<EntityRefAttack, 32> HittedAttacks;

    bool IsSound() const { return IsCountOf(HittedAttacks, HittedAttacksCount); }
};
VORLAN_DESCRIBE(HittedEntitiesAttacks, (), (HittedAttacksCount, HittedAttacks))

struct HittedEntitiesCharacters {
    int32_t HittedCharactersCount;
    std::array<EntityRefCharacter, 20> HittedCharacters;

    bool IsSound() const { return IsCountOf(HittedCharacters, HittedCharactersCount); }
};
VORLAN_DESCRIBE(HittedEntitiesCharacters, (), (HittedCharactersCount, HittedCharacters))

struct HittedEntities {
    CooldownExecutionType AttackGroup;  // attacks of one group share their lists
    Bool32 attackHitEnemy;
    HittedEntitiesAttacks HittedAttacks;  // reflected ones
    HittedEntitiesCharacters HittedCharacters;
};
VORLAN_DESCRIBE(HittedEntities, (), (AttackGroup, attackHitEnemy, HittedAttacks, HittedCharacters))
static_assert(std::has_unique_object_representations_v<HittedEntities>);

}  // namespace vorlan::sim
