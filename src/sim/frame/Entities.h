/*
 * Holds the entities of a match as plain records in fixed arrays. An entity type adds its
 * components to the common Entity part, and states its type number and slot count as constants.
 * From the type alone, Slots and Header find the array and the list header at compile time, so
 * generic code needs nothing else. Neighbours are named by index and other entities by reference,
 * not by address, so the links still hold in a copy of the arrays.
 */
#pragma once

#include "sim/frame/Entity.h"
#include "sim/kernel/SimPlayerRef.h"
#include "sim/kernel/SimTemplate.h"
#include "sim/records/AIBlackboardComponent.h"
#include "sim/records/AttackBoxData.h"
#include "sim/records/AttackInfo.h"
#include "sim/records/CharacterInfo.h"
#include "sim/records/CharacterModifierInfo.h"
#include "sim/records/CharacterState.h"
#include "sim/records/ChargeMultipliers.h"
#include "sim/records/CollisionInfo.h"
#include "sim/records/ControllerInfo.h"
#include "sim/records/CreatureInfo.h"
#include "sim/records/CustomAnimator.h"
#include "sim/records/HFSMAgent.h"
#include "sim/records/HittedEntities.h"
#include "sim/records/ItemData.h"
#include "sim/records/References.h"

#include <array>

// All entities of a match: a fixed number of slots for each type.
namespace vorlan::sim {

struct AttackFields {
    EntityRefCharacter Source;  // the attacker; a reflector puts its owner here
    // Only the reference is stored. The trailing underscore leaves the plain name to the getter,
    // which looks the asset up on each call.
    AssetRefAttackData AttackData_;
    // Written with sim:: because the member takes the name of its type and hides it inside the
    // struct.
    sim::AttackInfo AttackInfo;
    UInt16 FramesAlive;
    AttackPhase phase;
    Bool32 Invulnerable;  // outlives the state that made it
    int32_t faceDir;
    Bool32 FaceDirDone;  // has turned once with its owner in the air
    FixedVector2 Velocity;
    Bool32 InitialVelocityDone;
    Bool32 ActiveCharge;
    sim::ChargeMultipliers ChargeMultipliers;
    sim::HittedEntities HittedEntities;

    const sim::AttackData* AttackData() const;
};
// Names the fields once more for code that walks through them. Such code would pass over a field
// missing here, so extend both lists together.
VORLAN_DESCRIBE(AttackFields, (),
    (Source, AttackData_, AttackInfo, FramesAlive, phase, Invulnerable, faceDir, FaceDirDone, Velocity,
        InitialVelocityDone, ActiveCharge, ChargeMultipliers, HittedEntities))

struct Attack : Entity {
    static constexpr EntityTypes EntityType = EntityTypes::Attack;
    // The type's number is the index into the table of slot counts, so the two must keep the same
    // order.
    static constexpr int32_t MAX_COUNT = EntitySlotCounts[int(EntityType)];

    SimTemplate Template;
    sim::AttackBoxData AttackBoxData;  // the box that is active now
    sim::ControllerInfo ControllerInfo;
    sim::CollisionInfo CollisionInfo;
    AttackFields Fields;
};
VORLAN_DESCRIBE(Attack, (Entity), (Template, AttackBoxData, ControllerInfo, CollisionInfo, Fields))

struct CharacterFields {
    SimPlayerRef Player;  // none for bots
    int32_t TeamId;
    int32_t PlayerConfigId;  // of bots, see Frame::GetPlayerConfig
    AssetRefCharacterData CharacterData_;
    AssetRefCharacterSkinData CharacterSkinData_;
    EntityRefEdgeGrab LinkedEdgeGrab;  // the ledge it hangs on or reaches for
    EntityRefCharacter HitByLastCharacter;
    EntityRefCharacter GrabbedByCharacter;
    EntityRefCharacter GrabbingCharacter;
    EntityRefCharacter AbsorbedByCharacter;
    EntityRefCharacter AbsorbingCharacter;

    const sim::CharacterData* CharacterData() const;
    const sim::CharacterSkinData* CharacterSkinData() const;  // none without a skin
};
VORLAN_DESCRIBE(CharacterFields, (),
    (Player, TeamId, PlayerConfigId, CharacterData_, CharacterSkinData_, LinkedEdgeGrab, HitByLastCharacter,
        GrabbedByCharacter, GrabbingCharacter, AbsorbedByCharacter, AbsorbingCharacter))

struct Character : Entity {
    static constexpr EntityTypes EntityType = EntityTypes::Character;
    static constexpr int32_t MAX_COUNT = EntitySlotCounts[int(EntityType)];

    SimTemplate Template;
    sim::CustomAnimator CustomAnimator;
    sim::CharacterInfo CharacterInfo;
    sim::CharacterState CharacterState;
    sim::CharacterItemInfo CharacterItemInfo;
    sim::CollisionInfo CollisionInfo;
    sim::CreatureInfo CreatureInfo;
    sim::CharacterModifierInfo CharacterModifierInfo;
    sim::AIBlackboardComponent AIBlackboardComponent;
    sim::HFSMAgent HFSMAgent;
    CharacterFields Fields;
};
VORLAN_DESCRIBE(Character, (Entity),
    (Template, CustomAnimator, CharacterInfo, CharacterState, CharacterItemInfo, CollisionInfo, CreatureInfo,
        CharacterModifierInfo, AIBlackboardComponent, HFSMAgent, Fields))

struct EdgeGrabFields {
    int32_t FaceDir;
    FixedVector2 Size;  // half the ledge's box
    EntityRefCharacter HangingCharacter;
    int32_t LocationIndex;  // among the map's ledges
};
VORLAN_DESCRIBE(EdgeGrabFields, (), (FaceDir, Size, HangingCharacter, LocationIndex))

struct EdgeGrab : Entity {
    static constexpr EntityTypes EntityType = EntityTypes::EdgeGrab;
    static constexpr int32_t MAX_COUNT = EntitySlotCounts[int(EntityType)];

    // There is no Template here, unlike in the other four types, so generic code can't expect one
    // of every entity.
    EdgeGrabFields Fields;
};
VORLAN_DESCRIBE(EdgeGrab, (Entity), (Fields))

struct ItemFields {
    AssetRefItemSpec ItemSpec_;
    EntityRefCharacter LinkedCharacter;  // who picked it up
    ItemState State;
    ItemDestroyConditions DestroyConditions;  // the times count down
    int32_t DestroyFramesLeft;
    int32_t FrameAfterCooldown;
    int32_t FaceDir;
    sim::ItemAttackSpawnData ItemAttackSpawnData;

    const sim::ItemSpec* ItemSpec() const;
};
VORLAN_DESCRIBE(ItemFields, (),
    (ItemSpec_, LinkedCharacter, State, DestroyConditions, DestroyFramesLeft, FrameAfterCooldown, FaceDir,
        ItemAttackSpawnData))

struct Item : Entity {
    static constexpr EntityTypes EntityType = EntityTypes::Item;
    static constexpr int32_t MAX_COUNT = EntitySlotCounts[int(EntityType)];

    SimTemplate Template;
    ItemFields Fields;
};
VORLAN_DESCRIBE(Item, (Entity), (Template, Fields))

struct TutorialWaypoint : Entity {
    static constexpr EntityTypes EntityType = EntityTypes::TutorialWaypoint;
    static constexpr int32_t MAX_COUNT = EntitySlotCounts[int(EntityType)];

    SimTemplate Template;
};
VORLAN_DESCRIBE(TutorialWaypoint, (Entity), (Template))

template <class T>
using EntitySlots = std::array<T, size_t(T::MAX_COUNT)>;

// As all slots begin, and as those stay that no entity has ever had.
template <class T>
T NewSlot(int32_t index) {
    // Value-initialised, so _flags is None and the slot counts as free.
    T slot{};
    // Version 1 is odd and so marks a free slot; the next even one, 2, would mark a live one.
    slot._ref = {index, 1, T::EntityType};
    // Zero would name slot 0 as a neighbour, so the ends need -1.
    slot._prev = slot._next = -1;
    return slot;
}

struct Entities {
    // Also the capacity of EntityList, which has room for something of every entity. A new type
    // has to be added here, to the arrays, to Headers and to Slots.
    static constexpr int32_t SlotCount =
        Attack::MAX_COUNT + Character::MAX_COUNT + EdgeGrab::MAX_COUNT + Item::MAX_COUNT + TutorialWaypoint::MAX_COUNT;

    EntitySlots<Attack> Attacks;
    EntitySlots<Character> Characters;
    EntitySlots<EdgeGrab> EdgeGrabs;
    EntitySlots<Item> Items;
    EntitySlots<TutorialWaypoint> TutorialWaypoints;
    std::array<EntityCollectionHeader, 5> Headers;  // in the order of the types

    // The slots of a type and their lists.
    template <class T>
    auto& Slots() {
        // One branch survives for each T, which lets auto& stand for a different array type each
        // time. The last branch takes any T that isn't listed, so a new type needs its own test
        // before it.
        if constexpr (std::is_same_v<T, Attack>) return Attacks;
        else if constexpr (std::is_same_v<T, Character>) return Characters;
        else if constexpr (std::is_same_v<T, EdgeGrab>) return EdgeGrabs;
        else if constexpr (std::is_same_v<T, Item>) return Items;
        else return TutorialWaypoints;
    }
    template <class T>
    const auto& Slots() const {
        // Casting const away only lets the other overload choose the array: it writes nothing, and
        // the return type makes the result const again.
        return const_cast<Entities*>(this)->Slots<T>();
    }
    template <class T>
    EntityCollectionHeader& Header() {
        // Type numbers count from 1, so number 3 uses Headers[2]. Five headers suit the numbers 1
        // to 5 without a gap.
        return Headers[size_t(T::EntityType) - 1];
    }
    template <class T>
    const EntityCollectionHeader& Header() const {
        // Borrows the other overload in the same way as Slots.
        return const_cast<Entities*>(this)->Header<T>();
    }
};
VORLAN_DESCRIBE(Entities, (), (Attacks, Characters, EdgeGrabs, Items, TutorialWaypoints, Headers))

}  // namespace vorlan::sim
