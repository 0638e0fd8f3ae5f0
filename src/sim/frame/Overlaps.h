#pragma once

#include "sim/frame/Frame.h"
#include "sim/kernel/SimPhysics2D.h"

namespace vorlan::sim {

// Calls `visit(entity)` for every body that the shape covers at that place, in the order of the types, each type
// newest first.
template <class Visitor>
void ForEachOverlap(
    Frame& frame, FixedVector2 position, const SimShapeConfig& shape, SimLayerMask mask, Visitor&& visit) {
    for (Entity* entity : frame.GetAllEntities())
        if (entity->DynamicBody.IsActive() && mask.HasLayer(entity->DynamicBody.Layer) &&
            SimPhysics2D::Overlap(position, shape, entity->Transform2D.Position, entity->DynamicBody.Shape))
            visit(*entity);
}

}  // namespace vorlan::sim
