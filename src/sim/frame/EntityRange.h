/*
 * Lets a range-based for walk the list of used slots of one type, passing over entities whose
 * flags don't suit the filter. The range only borrows the slots and copies no entity.
 */
#pragma once

#include "sim/frame/Entities.h"

#include <boost/container/static_vector.hpp>

#include <iterator>

namespace vorlan::sim {

// The live entities of one type, the newest first.
template <class T>
class EntityRange {
public:
    EntityRange(T* slots, int32_t first, EntityFlags filter) : slots(slots), first(first), filter(filter) {}

    class Iterator {
    public:
        Iterator(T* slots, int32_t index, EntityFlags filter) : slots(slots), index(index), filter(filter) {
            SkipOthers();
        }
        T& operator*() const { return slots[index]; }
        Iterator& operator++() {
            // The link is read only now, after the loop's body, so the current slot must still be
            // in the used list: in a freed slot _next leads to the next free one.
            index = slots[index]._next;
            SkipOthers();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return index < 0; }

    private:
        void SkipOthers() {
            while (index >= 0 && !slots[index].Passes(filter)) index = slots[index]._next;
        }
        T* slots;
        int32_t index;
        EntityFlags filter;
    };

    Iterator begin() const { return {slots, first, filter}; }
    std::default_sentinel_t end() const { return {}; }

private:
    T* slots;
    int32_t first;
    EntityFlags filter;
};

// Room for something of every entity at once.
template <class T>
using EntityList = boost::container::static_vector<T, size_t(Entities::SlotCount)>;

// Pairs the two because the Entity base has no template of its own.
struct TemplateOfEntity {
    const sim::Entity* Entity;
    const SimTemplate* Template;
};

}  // namespace vorlan::sim
