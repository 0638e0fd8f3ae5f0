#pragma once

#include "sim/frame/SimSystemBase.h"

namespace vorlan::sim {

// Moves the animators of all characters on by one tick, last of all systems: by then the tick's variables are set.
struct CustomAnimatorSystem : SimSystemBase {
    void Update(Frame& frame) override;
};

}  // namespace vorlan::sim
