#pragma once

#include "sim/kernel/SimSessionConfig.h"
#include "sim/kernel/SimTickInput.h"

#include <vector>

namespace vorlan::sim {

struct SimTickChecksum {
    int32_t Tick = 0;
    uint64_t Checksum = 0;
};
VORLAN_DESCRIBE(SimTickChecksum, (), (Tick, Checksum))

// A running match's frame as bytes.
struct SimSnapshot {
    int32_t Tick = 0;
    std::vector<uint8_t> Data;
};
VORLAN_DESCRIBE(SimSnapshot, (), (Tick, Data))

// Everything needed to play a match again, tick by tick. It is also what a report of a fault carries.
struct SimReplay {
    SimSessionConfig Session;
    std::vector<uint8_t> RuntimeConfig;  // as bytes, since only the match itself can read it
    SimSnapshot Start;                   // of whoever came into it later; without data it begins at its beginning
    std::vector<SimTickInput> Ticks;     // that follow
    std::vector<SimTickChecksum> Checksums;
};
VORLAN_DESCRIBE(SimReplay, (), (Session, RuntimeConfig, Start, Ticks, Checksums))

}  // namespace vorlan::sim
