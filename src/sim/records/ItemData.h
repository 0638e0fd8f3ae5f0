#pragma once

#include "sim/kernel/Fixed.h"
#include "sim/kernel/Plain.h"
#include "sim/records/References.h"

// What the frame remembers of items.
namespace vorlan::sim {

enum class ItemState : int32_t {
    Idle,       // lies on the arena
    Hold,       // carried
    Activated,  // placed or used
};
VORLAN_DESCRIBE_ENUM(ItemState, Idle, Hold, Activated)

// When items appear.
struct ItemData {
    int32_t FrameNextItemSpawn;  // number of the frame; 0 while none is planned
    int32_t TotalSpawnRate;      // sum of the enabled items' chances
};
VORLAN_DESCRIBE(ItemData, (), (FrameNextItemSpawn, TotalSpawnRate))
static_assert(std::has_unique_object_representations_v<ItemData>);

// Whichever ends first ends the item.
struct ItemDestroyConditions {
    Fixed TimeIdle;         // seconds it lies unclaimed
    Fixed TimeAfterPickup;  // seconds
    int32_t Executions;
};
VORLAN_DESCRIBE(ItemDestroyConditions, (), (TimeIdle, TimeAfterPickup, Executions))
static_assert(std::has_unique_object_representations_v<ItemDestroyConditions>);

// The attack that a used item is about to create.
struct ItemAttackSpawnData {
    AssetRefAttackData LinkedAttack_;
    int32_t FramesLeftToSpawn;

    bool IsWaiting() const { return !LinkedAttack_.IsNone(); }
};
VORLAN_DESCRIBE(ItemAttackSpawnData, (), (LinkedAttack_, FramesLeftToSpawn))
static_assert(std::has_unique_object_representations_v<ItemAttackSpawnData>);

struct CharacterItemInfo {
    EntityRefItem LinkedHoldingItem;

    bool IsHoldingItem() const { return !LinkedHoldingItem.IsNone(); }
};
VORLAN_DESCRIBE(CharacterItemInfo, (), (LinkedHoldingItem))
static_assert(std::has_unique_object_representations_v<CharacterItemInfo>);

}  // namespace vorlan::sim
