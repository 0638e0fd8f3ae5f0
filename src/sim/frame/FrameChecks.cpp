/*
 * Walks the used and the free list of each entity type and holds every slot against them, so that
 * code which later follows `_next` neither leaves the array nor runs in a circle. The template
 * does the work for one type; the overload for Entities calls it type by type and stops at the
 * first that fails. Nothing is changed.
 */
#include "sim/frame/FrameChecks.h"

#include <bitset>
#include <cstring>

namespace vorlan::sim {

template <class T>
static bool IsNew(const T& slot, int32_t index) {
    const T asMade = NewSlot<T>(index);
    return std::memcmp(&slot, &asMade, sizeof(T)) == 0;
}

template <class T>
static bool HasSoundLists(const EntitySlots<T>& slots, const EntityCollectionHeader& header) {
    if (header.Count < 0 || header.Count > T::MAX_COUNT) return false;

    // Shared by both walks: a slot met twice, in one list or across the two, ends the check, so
    // even a loop costs at most Count steps.
    std::bitset<size_t(T::MAX_COUNT)> seen;
    auto isNew = [&](int32_t index) {
        if (index < 0 || index >= header.Count || seen[size_t(index)]) return false;
        seen.set(size_t(index));
        return true;
    };
    int32_t previous = -1;
    for (int32_t index = header.UsedPtr; index != -1; previous = index, index = slots[size_t(index)]._next) {
        if (!isNew(index)) return false;
        const T& slot = slots[size_t(index)];
        // NotCullable is the one flag a live slot may carry beside Active.
        const bool isLive = (slot._flags & ~EntityFlags::NotCullable) == EntityFlags::Active;
        if (!isLive || slot._ref._version % 2 != 0 || slot._prev != previous) return false;
    }
    for (int32_t index = header.FreePtr; index != -1; index = slots[size_t(index)]._next) {
        if (!isNew(index)) return false;
        const T& slot = slots[size_t(index)];
        if (slot._flags != EntityFlags::None || slot._ref._version % 2 == 0) return false;
    }
    // Fewer slots met than were handed out means that one lies in neither list.
    if (int32_t(seen.count()) != header.Count) return false;

    for (int32_t index = 0; index < T::MAX_COUNT; ++index) {
        const T& slot = slots[size_t(index)];
        if (slot._ref._index != index || slot._ref._type != T::EntityType) return false;
        // Slots from Count on must still be byte for byte as NewSlot makes them.
        if (index >= header.Count && !IsNew(slot, index)) return false;
    }
    return true;
}

bool HasSoundLists(Entities& entities) {
    return HasSoundLists<Attack>(entities.Attacks, entities.Header<Attack>()) &&
           HasSoundLists<Character>(entities.Characters, entities.Header<Character>()) &&
           HasSoundLists<EdgeGrab>(entities.EdgeGrabs, entities.Header<EdgeGrab>()) &&
           HasSoundLists<Item>(entities.Items, entities.Header<Item>()) &&
           HasSoundLists<TutorialWaypoint>(entities.TutorialWaypoints, entities.Header<TutorialWaypoint>());
}

}  // namespace vorlan::sim
