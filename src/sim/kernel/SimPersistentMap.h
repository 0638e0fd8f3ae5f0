#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace vorlan::sim {

// A map from numbers to values that never change. Copies share their content, so a frame hands its map on for
// free; setting an entry makes a new map. Entries come in the order of their keys.
template <class T>
class SimPersistentMap {
public:
    using Entry = std::pair<int32_t, std::shared_ptr<const T>>;
    using EntryList = std::vector<Entry>;

    SimPersistentMap() = default;
    explicit SimPersistentMap(EntryList sortedByKey)
        : entries(std::make_shared<const EntryList>(std::move(sortedByKey))) {}

    const T* Find(int32_t key) const {
        auto entry = LowerBound(Entries(), key);
        return entry != Entries().end() && entry->first == key ? entry->second.get() : nullptr;
    }
    bool Contains(int32_t key) const { return Find(key) != nullptr; }
    size_t Count() const { return Entries().size(); }

    [[nodiscard]] SimPersistentMap With(int32_t key, T value) const {
        auto copy = std::make_shared<EntryList>(Entries());
        auto entry = LowerBound(*copy, key);
        if (entry == copy->end() || entry->first != key) entry = copy->insert(entry, {key, nullptr});
        entry->second = std::make_shared<const T>(std::move(value));
        SimPersistentMap result;
        result.entries = std::move(copy);
        return result;
    }

    auto begin() const { return Entries().begin(); }
    auto end() const { return Entries().end(); }

private:
    template <class Entries>
    static auto LowerBound(Entries& entries, int32_t key) {
        return std::lower_bound(entries.begin(), entries.end(), key,
            [](const Entry& entry, int32_t wanted) { return entry.first < wanted; });
    }
    const EntryList& Entries() const {
        static const EntryList Empty;
        return entries ? *entries : Empty;
    }

    std::shared_ptr<const EntryList> entries;
};

}  // namespace vorlan::sim
