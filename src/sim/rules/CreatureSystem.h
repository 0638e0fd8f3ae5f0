#pragma once

#include "sim/frame/SimSystemBase.h"
#include "sim/records/References.h"

namespace vorlan::sim {

// Takes dead creatures out of the match.
struct CreatureSystem : SimSystemBase {
    bool StartEnabled() const override { return false; }

    void OnCharacterDeath(Frame& frame, EntityRefCharacter character);
};

}  // namespace vorlan::sim
