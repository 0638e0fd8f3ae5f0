#pragma once

#include "sim/frame/Frame.h"
#include "sim/kernel/SimPhysics2D.h"

namespace vorlan::sim {

// Calls `visit(entity)` for every body that the shape covers at that place, in the order of the types, each type
// newest first.
template <class Visitor>
void ForEachOverlap(
    Frame& frame, FixedVector2 position, const SimShapeConfig& shape, SimLayerMask mask, Visitor&& visit) {
    for (const BodyOfEntity& body : frame.DynamicBodies())
        if (body.DynamicBody->IsActive() && mask.HasLayer(body.DynamicBody->Layer) &&
            SimPhysics2D::Overlap(position, shape, body.Transform2D->Position, body.DynamicBody->Shape))
            visit(*body.Entity);
}

}  // namespace vorlan::sim
