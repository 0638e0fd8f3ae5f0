#pragma once

#include "sim/frame/Signals.h"

namespace vorlan::sim {

// The ledges of the arena and its borders.
struct ArenaSystem : SimSystemBase {
    void OnInit(Frame& frame) override;

    void OnTriggerStaticCharacter(Frame& frame, Character& character, SimStaticCollisionInfo info);
};

}  // namespace vorlan::sim
