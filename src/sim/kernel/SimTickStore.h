#pragma once

#include "sim/kernel/SimTickInput.h"

#include <deque>

namespace vorlan::sim {

// All closed ticks of a match, packed but for those of the last second.
class SimTickStore {
public:
    void Add(SimTickInput tick);
    int32_t Last() const { return last; }  // 0 while there is none
    int32_t FirstOfLastMinute() const;

    // All after `after` up to `upTo`.
    std::vector<SimTickInput> Read(int32_t after, int32_t upTo) const;
    void Forget(int32_t upTo);  // and keep no more than a pack of those

private:
    int32_t last = 0;
    int32_t forgottenPacks = 0;
    std::deque<std::vector<uint8_t>> packs;  // that follow those
    std::vector<SimTickInput> newest;        // of the last second, which everybody asks for again and again
};

}  // namespace vorlan::sim
