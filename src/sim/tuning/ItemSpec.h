#pragma once

#include "sim/kernel/SimBody.h"
#include "sim/records/CustomAnimator.h"
#include "sim/records/ItemData.h"

#include <string>

namespace vorlan::sim {

enum class ItemType : int32_t { Place, Shoot, Throw };
VORLAN_DESCRIBE_ENUM(ItemType, Place, Shoot, Throw)

// Who fires it: the holder's attack button or the item itself.
enum class ItemTrigger : int32_t { Input, SelfExecuting };
VORLAN_DESCRIBE_ENUM(ItemTrigger, Input, SelfExecuting)

struct ItemShape {
    SimShapeConfig Physics;
};
VORLAN_DESCRIBE(ItemShape, (), (Physics))

// A kind of item.
struct ItemSpec : SimAsset {
    std::string Template;     // what it looks like
    int32_t SpawnChance = 0;  // weight among the enabled items
    ItemType Type = ItemType::Place;
    ItemState OnPickupState = ItemState::Hold;
    ItemTrigger Trigger = ItemTrigger::Input;
    RequestAnimState OnExecuteRequestAnimState = RequestAnimState::None;  // asked of the user when the item shoots
    AttackDataLink AttackData;
    int32_t DestroyDelayInFrames = 0;  // ticks that an exhausted item stays
    Fixed Cooldown = 0;                // seconds between uses
    bool UseCharacterPosWhenActivated = false;
    ItemDestroyConditions DestroyConditions{};
    ItemShape ShapeConfig{};
};
VORLAN_DESCRIBE(ItemSpec, (SimAsset),
    (Template, SpawnChance, Type, OnPickupState, Trigger, OnExecuteRequestAnimState, AttackData, DestroyDelayInFrames,
        Cooldown, UseCharacterPosWhenActivated, DestroyConditions, ShapeConfig))

}  // namespace vorlan::sim
