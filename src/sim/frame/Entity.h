#pragma once

#include "sim/kernel/SimBody.h"
#include "sim/records/EntityRef.h"

namespace vorlan::sim {

struct Attack;
struct Character;

// Bits. A slot without any is free; one with both of the first two ends with this tick.
enum class EntityFlags : int32_t {
    None = 0,
    Active = 1,
    DestroyPending = 2,
    Culled = 4,      // lies out of sight: its body rests until the tick is verified
    NotCullable = 8  // moves wherever it is
};
VORLAN_DESCRIBE_ENUM(EntityFlags, None, Active, DestroyPending, Culled, NotCullable)

constexpr EntityFlags operator|(EntityFlags a, EntityFlags b) { return EntityFlags(int(a) | int(b)); }
constexpr EntityFlags operator&(EntityFlags a, EntityFlags b) { return EntityFlags(int(a) & int(b)); }
constexpr EntityFlags operator~(EntityFlags a) { return EntityFlags(~int(a)); }

// Which flags decide whether somebody is met.
constexpr EntityFlags LiveFilter = EntityFlags::Active | EntityFlags::DestroyPending;
constexpr EntityFlags InSightFilter = LiveFilter | EntityFlags::Culled;

// What every entity begins with.
struct Entity {
    EntityFlags _flags;
    sim::EntityRef _ref;  // names this slot; odd versions are free, even ones live
    int32_t _prev;        // the neighbours among the live slots, newest first; -1 at the ends
    int32_t _next;        // in a free slot the next free one
    SimTransform2D Transform2D;
    SimDynamicBody DynamicBody;

    EntityTypes Type() const { return _ref._type; }
    // The entity's own name, for the typed references too: `EntityRefCharacter me = character.EntityRef();`
    sim::EntityRef EntityRef() const { return _ref; }
    bool Passes(EntityFlags filter) const { return (_flags & filter) == EntityFlags::Active; }
    bool IsLive() const { return Passes(LiveFilter); }
};
VORLAN_DESCRIBE(Entity, (), (_flags, _ref, _prev, _next, Transform2D, DynamicBody))

// The lists that run through the slots of one type.
struct EntityCollectionHeader {
    int32_t FreePtr;  // the slot freed last, or -1
    int32_t UsedPtr;  // the slot taken last, or -1
    int32_t Count;    // slots ever handed out; those beyond were never used
};
VORLAN_DESCRIBE(EntityCollectionHeader, (), (FreePtr, UsedPtr, Count))

}  // namespace vorlan::sim
