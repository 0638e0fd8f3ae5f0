#pragma once

#include "sim/frame/Entities.h"

#include <boost/container/static_vector.hpp>

#include <iterator>

namespace vorlan::sim {

// The live entities of one type, the newest first.
template <class T>
class EntityRange {
public:
    EntityRange(T* slots, int32_t first) : slots(slots), first(first) {}

    class Iterator {
    public:
        Iterator(const EntityRange& range, int32_t index) : range(range), index(index) { SkipOthers(); }
        T& operator*() const { return range.slots[index]; }
        Iterator& operator++() {
            index = range.slots[index]._next;
            SkipOthers();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return index < 0; }

    private:
        void SkipOthers() {
            while (index >= 0 && !range.slots[index].IsLive()) index = range.slots[index]._next;
        }
        const EntityRange& range;
        int32_t index;
    };

    Iterator begin() const { return {*this, first}; }
    std::default_sentinel_t end() const { return {}; }

private:
    T* slots;
    int32_t first;
};

// Room for something of every entity at once.
template <class T>
using EntityList = boost::container::static_vector<T, size_t(Entities::SlotCount)>;

struct TemplateOfEntity {
    const sim::Entity* Entity;
    const SimTemplate* Template;
};

}  // namespace vorlan::sim
