#pragma once

#include "sim/frame/SimSystemBase.h"
#include "sim/records/References.h"

namespace vorlan::sim {

// Sends one wave of creatures after another.
struct SurvivalSystem : SimSystemBase {
    bool StartEnabled() const override { return false; }
    void OnInit(Frame& frame) override;
    void Update(Frame& frame) override;

    void OnCharacterDeath(Frame& frame, EntityRefCharacter character);
};

}  // namespace vorlan::sim
