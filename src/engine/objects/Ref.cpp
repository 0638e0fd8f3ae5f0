#include "engine/objects/Ref.h"

#include <vector>

namespace vorlan {
namespace {

struct Slot {
    Referable* target = nullptr;
    uint32_t generation = 1;
};

struct SlotTable {
    std::vector<Slot> slots{Slot{}};  // slot 0 stays empty
    std::vector<uint32_t> free;
};

SlotTable& Table() {
    static auto* table = new SlotTable;  // outlives every static object that holds a target
    return *table;
}

}  // namespace

Referable::Referable() {
    auto& table = Table();
    if (table.free.empty()) {
        slot = uint32_t(table.slots.size());
        table.slots.emplace_back();
    } else {
        slot = table.free.back();
        table.free.pop_back();
    }
    table.slots[slot].target = this;
}

Referable::~Referable() {
    auto& table = Table();
    table.slots[slot].target = nullptr;
    if (++table.slots[slot].generation != 0) table.free.push_back(slot);  // one that has run through all is retired
}

AnyRef::AnyRef(const Referable* target) {
    if (!target) return;
    slot = target->slot;
    generation = Table().slots[slot].generation;
}

Referable* AnyRef::Find() const {
    if (generation == 0) return nullptr;
    const Slot& entry = Table().slots[slot];
    return entry.generation == generation ? entry.target : nullptr;
}

}  // namespace vorlan
