#include "engine/objects/Ref.h"

#include <array>
#include <memory>
#include <mutex>
#include <vector>

namespace vorlan {
namespace {

struct Slot {
    Referable* target = nullptr;
    uint32_t generation = 1;
};

// Targets may be made on any thread, since assets are read beside the game. A slot never moves, so that looking for one
// needs no lock.
class SlotTable {
public:
    Slot& At(uint32_t slot) { return pages[slot / PageSize][slot % PageSize]; }

    uint32_t Take(Referable& target) {
        const std::scoped_lock lock(mutex);
        uint32_t slot = count;
        if (free.empty()) {
            if (slot % PageSize == 0) pages.at(slot / PageSize) = std::make_unique<Slot[]>(PageSize);
            ++count;
        } else {
            slot = free.back();
            free.pop_back();
        }
        At(slot).target = &target;
        return slot;
    }

    void Release(uint32_t slot) {
        const std::scoped_lock lock(mutex);
        At(slot).target = nullptr;
        if (++At(slot).generation != 0) free.push_back(slot);  // one that has run through all is retired
    }

private:
    static constexpr uint32_t PageSize = 4096;

    std::mutex mutex;  // of what decides which slots are taken
    std::array<std::unique_ptr<Slot[]>, 4096> pages;
    uint32_t count = 0;
    std::vector<uint32_t> free;
};

}  // namespace

static SlotTable& Table() {
    static auto* table = new SlotTable;  // outlives every static object that holds a target
    return *table;
}

Referable::Referable() : slot(Table().Take(*this)) {}
Referable::~Referable() { Table().Release(slot); }

AnyRef::AnyRef(const Referable* target) {
    if (!target) return;
    slot = target->slot;
    generation = Table().At(slot).generation;
}

Referable* AnyRef::Find() const {
    if (generation == 0) return nullptr;
    const Slot& entry = Table().At(slot);
    return entry.generation == generation ? entry.target : nullptr;
}

}  // namespace vorlan
