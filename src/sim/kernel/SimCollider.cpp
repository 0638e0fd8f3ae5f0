/*
 * Turns a static collider's settings into what is derived from them: corners, outward edge normals
 * and bounds. A box gets its corners anew on each call, while a polygon keeps its own.
 */
#include "sim/kernel/SimCollider.h"

namespace vorlan::sim {

void SimStaticCollider::Prepare() {
    IsUprightBox = false;
    if (Extents != FixedVector2::Zero()) {
        Points = {-Extents, {Extents.X, -Extents.Y}, Extents, {-Extents.X, Extents.Y}};
        IsUprightBox = Degrees == 0;
        for (FixedVector2& point : Points) {
            if (!IsUprightBox) point = FixedVector2::Rotate(point, FixedMath::DegToRad(Degrees));
            point += Position;
        }
    }
    Normals.clear();
    for (size_t i = 0; i < Points.size(); ++i) {
        FixedVector2 edge = Points[(i + 1) % Points.size()] - Points[i];
        // Points outward for counter-clockwise corners: a bottom edge (4, 0) gives (0, -4), so the
        // normal is (0, -1).
        Normals.push_back(FixedVector2{edge.Y, -edge.X}.Normalized());
    }
    Min = Max = Points.empty() ? FixedVector2::Zero() : Points[0];
    for (FixedVector2 point : Points) {
        Min = {FixedMath::Min(Min.X, point.X), FixedMath::Min(Min.Y, point.Y)};
        Max = {FixedMath::Max(Max.X, point.X), FixedMath::Max(Max.Y, point.Y)};
    }
}

}  // namespace vorlan::sim
