#pragma once

#include "sim/kernel/Described.h"
#include "sim/kernel/SimLayerMask.h"

namespace vorlan::sim {

// Where to look for ground. Distances are horizontal, from the character that asks, in its direction.
struct TransformPositionOnLayer {
    SimLayerMask LayerMask{};  // unset: no ground is looked for
    Fixed PreferredDistance = 0;
    Fixed MinDistance = 0;
    Fixed MaxDistance = 0;
};
VORLAN_DESCRIBE(TransformPositionOnLayer, (), (LayerMask, PreferredDistance, MinDistance, MaxDistance))

// A place relative to a character.
struct TransformPosition {
    FixedVector2 Offset{};  // X in the direction it faces
    TransformPositionOnLayer OnLayer;
};
VORLAN_DESCRIBE(TransformPosition, (), (Offset, OnLayer))

}  // namespace vorlan::sim
