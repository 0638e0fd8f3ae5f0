#pragma once

#include "sim/frame/Signals.h"

namespace vorlan::sim {

// Whether this part of the arena puts the character out when they touch.
bool IsKnockout(const SimStaticCollider& part, const Character& character);

// The ledges of the arena and its borders.
struct ArenaSystem : SimSystemBase {
    void OnInit(Frame& frame) override;

    void OnTriggerStaticCharacter(Frame& frame, Character& character, SimStaticCollisionInfo info);
};

}  // namespace vorlan::sim
