#pragma once

#include "sim/frame/SimSystemBase.h"

namespace vorlan::sim {

// Moves the bodies and signals every contact, on each tick that it lasts. Contacts between bodies come before those
// with the arena, so that a last hit earns its kill.
struct PhysicsSystem : SimSystemBase {
    void Update(Frame& frame) override;
};

}  // namespace vorlan::sim
