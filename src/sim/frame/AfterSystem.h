#pragma once

#include "sim/frame/SimSystemBase.h"

namespace vorlan::sim {

// Counts the freezes of hits down, once everything else has run. Characters wait for the freeze of the whole match.
struct AfterSystem : SimSystemBase {
    void Update(Frame& frame) override;
};

}  // namespace vorlan::sim
