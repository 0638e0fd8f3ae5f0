#include "sim/kernel/SimRNG.h"

#include <utility>

namespace vorlan::sim {

// Drawn once, or neighbouring seeds would give the same numbers a few draws apart.
void SimRNG::Seed(int32_t seed) {
    State = uint32_t(seed);
    State = Draw();
}

// SplitMix64: every state is a good one, and a step is a single addition.
uint64_t SimRNG::Draw() {
    State = State + 0x9E3779B97F4A7C15u;
    uint64_t z = State;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
    return z ^ (z >> 31);
}

int32_t SimRNG::NextInt(int32_t min, int32_t maxExclusive) {
    uint64_t draw = Draw();
    if (maxExclusive < min) std::swap(min, maxExclusive);
    uint64_t range = uint64_t(int64_t(maxExclusive) - min);
    return int32_t(min + int64_t((static_cast<unsigned __int128>(draw) * range) >> 64));
}

Fixed SimRNG::NextFixed(Fixed min, Fixed maxExclusive) {
    uint64_t draw = Draw();
    if (maxExclusive < min) std::swap(min, maxExclusive);
    uint64_t range = uint64_t(maxExclusive.raw) - uint64_t(min.raw);
    return Fixed::FromRaw(int64_t(uint64_t(min.raw) + uint64_t((static_cast<unsigned __int128>(draw) * range) >> 64)));
}

}  // namespace vorlan::sim
