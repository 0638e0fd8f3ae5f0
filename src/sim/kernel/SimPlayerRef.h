#pragma once

#include "base/Describe.h"

#include <cstdint>

namespace vorlan::sim {

// A seat of the match: the seat's index + 1, so that 0 is nobody.
struct SimPlayerRef {
    int32_t _index;

    static constexpr SimPlayerRef None() { return {0}; }
    static constexpr SimPlayerRef FromSeat(int32_t seat) { return {seat + 1}; }

    constexpr int32_t Seat() const { return _index - 1; }  // -1 for nobody
    constexpr bool IsNone() const { return _index == 0; }
    friend constexpr bool operator==(SimPlayerRef a, SimPlayerRef b) { return a._index == b._index; }
};
VORLAN_DESCRIBE(SimPlayerRef, (), (_index))

}  // namespace vorlan::sim
