/*
 * Holds 256 flags in eight 32-bit words, so flag 70 is bit 6 of word 2; callers must pass indices
 * from 0 to 255.
 */
#pragma once

#include "base/Describe.h"

#include <array>
#include <cstdint>

namespace vorlan::sim {

struct SimBitSet256 {
    std::array<uint32_t, 8> Words;

    constexpr void Set(int bit) { Words[size_t(bit) / 32] |= 1u << (bit % 32); }
    constexpr void Clear(int bit) { Words[size_t(bit) / 32] &= ~(1u << (bit % 32)); }
    constexpr bool IsSet(int bit) const { return Words[size_t(bit) / 32] >> (bit % 32) & 1; }
};
VORLAN_DESCRIBE(SimBitSet256, (), (Words))

}  // namespace vorlan::sim
