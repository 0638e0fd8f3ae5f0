/*
 * Works out where two overlapping shapes touch and the shortest way to push the first one out.
 * Circles with different centres are solved exactly, and other pairs of shapes go by their
 * bounding boxes. Against a static collider the box result is only the start, and an edge replaces
 * it if its way out is shorter. The shapes have to overlap already, as nothing here checks that.
 */
#include "sim/kernel/SimManifold.h"

namespace vorlan::sim {
namespace {

struct Box {
    FixedVector2 Min, Max;
};

}  // namespace

static Box Around(FixedVector2 position, const SimShapeConfig& shape) {
    const bool isCircle = shape.ShapeType == SimShapeType::Circle;
    const FixedVector2 half = isCircle ? FixedVector2{shape.CircleRadius, shape.CircleRadius} : shape.BoxExtents;
    return {position - half, position + half};
}

// Compares the four ways out and keeps the shortest; on a tie the earlier one stays, so up wins
// first. If `box` spans -0.5 to 0.5 in X and `other` 0.25 to 1.25, left costs 0.25 and right 1.75.
static SimManifold Between(const Box& box, const Box& other) {
    const FixedVector2 min{FixedMath::Max(box.Min.X, other.Min.X), FixedMath::Max(box.Min.Y, other.Min.Y)};
    const FixedVector2 max{FixedMath::Min(box.Max.X, other.Max.X), FixedMath::Min(box.Max.Y, other.Max.Y)};
    SimManifold nearest{(min + max) / 2, FixedVector2::Up(), other.Max.Y - box.Min.Y};
    auto consider = [&](FixedVector2 normal, Fixed way) {
        if (way < nearest.Penetration) nearest = {nearest.Point, normal, way};
    };
    consider(FixedVector2::Down(), box.Max.Y - other.Min.Y);
    consider(FixedVector2::Left(), box.Max.X - other.Min.X);
    consider(FixedVector2::Right(), other.Max.X - box.Min.X);
    return nearest;
}

// From the middle of the shape to what is farthest along the normal.
static FixedVector2 Reach(const SimShapeConfig& shape, FixedVector2 normal) {
    if (shape.ShapeType == SimShapeType::Circle) return normal * shape.CircleRadius;
    return {shape.BoxExtents.X * FixedMath::Sign(normal.X), shape.BoxExtents.Y * FixedMath::Sign(normal.Y)};
}

SimManifold SimManifold::Of(
    FixedVector2 position, const SimShapeConfig& shape, FixedVector2 otherPosition, const SimShapeConfig& otherShape) {
    const bool areCircles = shape.ShapeType == SimShapeType::Circle && otherShape.ShapeType == SimShapeType::Circle;
    // Circles with the same centre have no direction between them. Their boxes give four equal
    // ways, which ends in up.
    if (!areCircles || position == otherPosition)
        return Between(Around(position, shape), Around(otherPosition, otherShape));
    const FixedVector2 away = position - otherPosition, normal = away.Normalized();
    const Fixed way = shape.CircleRadius + otherShape.CircleRadius - away.Magnitude();
    return {position - normal * (shape.CircleRadius - way / 2), normal, way};
}

SimManifold SimManifold::Of(FixedVector2 position, const SimShapeConfig& shape, const SimStaticCollider& collider) {
    SimManifold nearest = Between(Around(position, shape), {collider.Min, collider.Max});
    for (size_t i = 0; i < collider.Points.size(); ++i) {
        // `deepest` is the point of the shape that lies farthest behind this edge, and `way` is
        // its distance to the edge along the normal.
        const FixedVector2 normal = collider.Normals[i], deepest = position - Reach(shape, normal);
        const Fixed way = FixedVector2::Dot(collider.Points[i] - deepest, normal);
        if (way < nearest.Penetration) nearest = {deepest + normal * (way / 2), normal, way};
    }
    return nearest;
}

}  // namespace vorlan::sim
