#pragma once

#include "base/Describe.h"
#include "sim/kernel/Plain.h"

namespace vorlan::sim {

// The short stop in which a hit is felt: one for the whole match and one for each character.
struct FreezeFrameData {
    int32_t TotalFrames;  // ticks left
    Bool32 LastFrameFrozen;

    static constexpr int32_t HashSeed = 433;
    bool IsFreezing() const { return TotalFrames > 0; }
    bool FirstFrameAfterFreeze() const { return LastFrameFrozen && TotalFrames <= 0; }
};
VORLAN_DESCRIBE(FreezeFrameData, (), (TotalFrames, LastFrameFrozen))

}  // namespace vorlan::sim
