#pragma once

#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/SimBody.h"
#include "sim/kernel/SimLayerMask.h"

#include <vector>

namespace vorlan::sim {

// A part of the arena that never moves: a box, upright or turned, or a convex polygon.
struct SimStaticCollider {
    FixedVector2 Position;             // of the box
    FixedVector2 Extents;              // half the box's size; zero for a polygon
    Fixed Degrees;                     // the box's turn
    std::vector<FixedVector2> Points;  // the corners, counter-clockwise; worked out for a box
    int32_t Layer = SimLayer::Ground;
    bool IsTrigger = false;  // reports contacts, stops nobody

    // Derived from the above by Prepare.
    std::vector<FixedVector2> Normals;  // the outward one of each edge; a flat floor's is exactly (0, 1)
    FixedVector2 Min, Max;
    bool IsUprightBox = false;

    void Prepare();
};
VORLAN_DESCRIBE(SimStaticCollider, (), (Position, Extents, Degrees, Points, Layer, IsTrigger))

// The solid shape of an arena, and the scene that shows it.
struct SimMapAsset : SimAsset {
    std::vector<SimStaticCollider> StaticColliders;
    std::string Scene;

    void Loaded() override {
        for (SimStaticCollider& collider : StaticColliders) collider.Prepare();
    }
};
VORLAN_DESCRIBE(SimMapAsset, (SimAsset), (StaticColliders, Scene))

using SimMapRef = AssetRef<SimMapAsset>;

}  // namespace vorlan::sim
