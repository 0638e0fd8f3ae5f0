#pragma once

#include "sim/kernel/Serialize.h"

#include <cstdint>
#include <vector>

namespace vorlan::sim {

// Bits, as they may come together.
enum class SimInputFlags : int32_t {
    None = 0,
    Repeatable = 1,        // when the next one is late, this one stands in for it
    PlayerNotPresent = 2,  // the input is empty, a bot may take over
    PlayerGaveUp = 4,      // and he won't come back to those who wait for him
    Command = 8,           // the payload is a command, not the player's record
};
VORLAN_DESCRIBE_ENUM(SimInputFlags, None, Repeatable, PlayerNotPresent, PlayerGaveUp, Command)

constexpr SimInputFlags operator|(SimInputFlags a, SimInputFlags b) { return SimInputFlags(int(a) | int(b)); }
constexpr bool HasFlag(SimInputFlags flags, SimInputFlags flag) { return (int(flags) & int(flag)) != 0; }

// What one seat of the match sent for one tick. The simulation alone can read the bytes.
struct SimSeatInput {
    SimInputFlags Flags = SimInputFlags::None;
    std::vector<uint8_t> Input;
    std::vector<uint8_t> Payload;  // a player's record or a command; empty on most ticks
    friend bool operator==(const SimSeatInput&, const SimSeatInput&) = default;
};
VORLAN_DESCRIBE(SimSeatInput, (), (Flags, Input, Payload))

// Everything that decides how one tick turns out.
struct SimTickInput {
    int32_t Tick = 0;
    std::vector<SimSeatInput> Seats;
    friend bool operator==(const SimTickInput&, const SimTickInput&) = default;
};
VORLAN_DESCRIBE(SimTickInput, (), (Tick, Seats))

}  // namespace vorlan::sim
