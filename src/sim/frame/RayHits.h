#pragma once

#include "sim/frame/Frame.h"
#include "sim/kernel/SimPhysics2D.h"

namespace vorlan::sim {

// Calls `visit(hit, collider, entity)` for everything that the ray meets, with none for the collider or the entity:
// first the arena in the map's order, then the bodies by type, newest first.
template <class Visitor>
void ForEachRayHit(const Frame& frame, const SimPhysics2D::Ray& ray, SimLayerMask mask, Visitor&& visit) {
    SimPhysics2D::RayHit hit{};
    for (const SimStaticCollider& collider : frame.Map()->StaticColliders)
        if (mask.HasLayer(collider.Layer) && SimPhysics2D::RayCast(ray, collider, hit))
            visit(hit, &collider, static_cast<const Entity*>(nullptr));

    auto visitBodies = [&](auto&& entities) {
        for (const auto& entity : entities) {
            const SimDynamicBody& body = entity.DynamicBody;
            if (body.IsActive() && mask.HasLayer(body.Layer) &&
                SimPhysics2D::RayCast(ray, entity.Transform2D, body, hit))
                visit(hit, static_cast<const SimStaticCollider*>(nullptr), static_cast<const Entity*>(&entity));
        }
    };
    bool meetsOthers = mask.HasLayer(SimLayer::Default);
    if (meetsOthers) visitBodies(frame.GetAllAttacks());
    if (meetsOthers || mask.HasLayer(SimLayer::Character)) visitBodies(frame.GetAllCharacters());
    if (!meetsOthers) return;
    visitBodies(frame.GetAllEdgeGrabs());
    visitBodies(frame.GetAllItems());
    visitBodies(frame.GetAllTutorialWaypoints());
}

}  // namespace vorlan::sim
