#pragma once

#include <cstdint>
#include <cstring>

// Plain values for the records of a frame. Every field there is a multiple of four bytes and aligned to four,
// so that a record has no padding and a frame can be copied, compared and check-summed as memory.

namespace vorlan::sim {

struct Bool32 {
    int32_t raw;

    Bool32() = default;
    constexpr Bool32(bool value) : raw(value ? 1 : 0) {}
    constexpr operator bool() const { return raw != 0; }
};

// A 16-bit value that takes four bytes in memory and two in a stream. It wraps at 65536.
struct UInt16 {
    uint32_t raw;

    UInt16() = default;
    constexpr UInt16(int value) : raw(static_cast<uint16_t>(value)) {}
    constexpr operator int() const { return static_cast<int>(raw); }
    constexpr UInt16& operator+=(int value) { return *this = UInt16(int(raw) + value); }
    constexpr UInt16& operator++() { return *this += 1; }
};

struct [[gnu::packed, gnu::aligned(4)]] UInt64 {
    uint64_t raw;

    UInt64() = default;
    constexpr UInt64(uint64_t value) : raw(value) {}
    constexpr operator uint64_t() const { return raw; }
};

}  // namespace vorlan::sim
