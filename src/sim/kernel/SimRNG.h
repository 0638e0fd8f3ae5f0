#pragma once

#include "sim/kernel/Fixed.h"
#include "sim/kernel/Plain.h"

namespace vorlan::sim {

// The only source of chance in a match. It lies in the frame and rolls back with it; each draw takes one step.
struct SimRNG {
    UInt64 State;

    void Seed(int32_t seed);

    int32_t NextInt(int32_t min, int32_t maxExclusive);  // bounds in any order; equal bounds give min
    Fixed NextFixed(Fixed min, Fixed maxExclusive);
    Fixed NextUnit() { return NextFixed(0, 1); }  // 0 included, 1 excluded
    bool NextBool() { return NextInt(0, 2) == 0; }

    int32_t Next(int32_t min, int32_t maxExclusive) { return NextInt(min, maxExclusive); }

private:
    uint64_t Draw();
};

}  // namespace vorlan::sim
