#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <stdexcept>
#include <string>

namespace vorlan::sim {

enum class EntityTypes : int32_t { None, Attack, Character, EdgeGrab, Item, TutorialWaypoint };
VORLAN_DESCRIBE_ENUM(EntityTypes, None, Attack, Character, EdgeGrab, Item, TutorialWaypoint)

// How many entities of each type there can be at once.
inline constexpr int32_t EntitySlotCounts[] = {0, 64, 20, 8, 20, 4};

// Names an entity from one tick to the next: its slot and the version the slot had. Ask the frame for the entity;
// it answers with none once the slot was freed. Live versions are even and at least 2, so zeros name nobody.
struct EntityRef {
    int32_t _index;
    int32_t _version;
    EntityTypes _type;

    static constexpr EntityRef None() { return {}; }
    constexpr bool IsNone() const { return _version == 0; }
    friend constexpr bool operator==(const EntityRef&, const EntityRef&) = default;
};
VORLAN_DESCRIBE(EntityRef, (), (_index, _version, _type))

// A reference that only names entities of one type.
template <EntityTypes Type>
struct TypedEntityRef {
    int32_t _index;
    int32_t _version;

    TypedEntityRef() = default;
    constexpr TypedEntityRef(int32_t index, int32_t version) : _index(index), _version(version) {}
    constexpr TypedEntityRef(const EntityRef& ref) : _index(ref._index), _version(ref._version) {
        if (ref._type == EntityTypes::None) *this = None();
        else if (ref._type != Type)
            throw std::invalid_argument("entity_ref can't be converted to EntityRef" + std::string(EnumName(Type)) +
                                        ", it has type " + std::string(EnumName(ref._type)));
    }
    constexpr operator EntityRef() const { return {_index, _version, Type}; }

    static constexpr TypedEntityRef None() { return {0, 0}; }
    constexpr bool IsNone() const { return _version == 0; }
    constexpr bool IsSound() const { return _index >= 0 && _index < EntitySlotCounts[int(Type)]; }
    friend constexpr bool operator==(const TypedEntityRef&, const TypedEntityRef&) = default;
    friend constexpr bool operator==(const TypedEntityRef& a, const EntityRef& b) { return EntityRef(a) == b; }

    static constexpr int32_t HashSeed = Type == EntityTypes::Attack      ? 37
                                        : Type == EntityTypes::Character ? 41
                                        : Type == EntityTypes::EdgeGrab  ? 43
                                        : Type == EntityTypes::Item      ? 47
                                                                         : 53;
    BOOST_DESCRIBE_CLASS(TypedEntityRef, (), (_index, _version), (), ())
};

using EntityRefAttack = TypedEntityRef<EntityTypes::Attack>;
using EntityRefCharacter = TypedEntityRef<EntityTypes::Character>;
using EntityRefEdgeGrab = TypedEntityRef<EntityTypes::EdgeGrab>;
using EntityRefItem = TypedEntityRef<EntityTypes::Item>;
using EntityRefTutorialWaypoint = TypedEntityRef<EntityTypes::TutorialWaypoint>;

}  // namespace vorlan::sim
