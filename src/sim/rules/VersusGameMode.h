/*
 * Names the Versus mode and overrides Update for its clock, adding no fields of its own.
 */
#pragma once

#include "sim/frame/AbstractGameMode.h"

namespace vorlan::sim {

struct VersusGameMode : AbstractGameMode {
    GameModes GetGameMode() const override { return GameModes::Versus; }
    void Update(Frame& frame) const override;
};
VORLAN_DESCRIBE(VersusGameMode, (AbstractGameMode), ())

}  // namespace vorlan::sim
