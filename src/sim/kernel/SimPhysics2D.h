#pragma once

#include "sim/kernel/SimCollider.h"

#include <array>
#include <span>

// Rays, overlaps and the physics step. Everything reads the transforms as they stand at the call and keeps nothing,
// so it survives any rollback.
namespace vorlan::sim::SimPhysics2D {

struct Ray {
    FixedVector2 Origin;
    FixedVector2 Direction;  // of length 1
    Fixed Length;
};

struct RayHit {
    Fixed Distance;  // 0 when the origin lies inside the shape or on its border
    FixedVector2 Point;
    FixedVector2 Normal;
};

// Where the ray enters the shape; a shape at the very end of the ray counts.
bool RayCast(const Ray& ray, const SimStaticCollider& collider, RayHit& hit);
bool RayCast(const Ray& ray, const SimTransform2D& transform, const SimDynamicBody& body, RayHit& hit);

// Whether the two share more than a border.
bool Overlap(FixedVector2 position, const SimShapeConfig& shape, const SimStaticCollider& collider);
bool Overlap(
    FixedVector2 position, const SimShapeConfig& shape, FixedVector2 otherPosition, const SimShapeConfig& otherShape);

struct BodyEntry {
    SimTransform2D* Transform;
    SimDynamicBody* Body;
};

inline constexpr int MaxBodies = 116;
inline constexpr int MaxStaticContacts = 1024;

struct ContactPair {
    uint16_t First;   // index of a body
    uint16_t Second;  // index of another body, or of a static collider
};

struct Contacts {
    int DynamicCount;
    int StaticCount;
    std::array<ContactPair, MaxBodies*(MaxBodies - 1) / 2> DynamicPairs;
    std::array<ContactPair, MaxStaticContacts> StaticPairs;

    std::span<const ContactPair> Dynamic() const { return std::span(DynamicPairs).first(size_t(DynamicCount)); }
    std::span<const ContactPair> Static() const { return std::span(StaticPairs).first(size_t(StaticCount)); }
};

// Moves every body by its velocity, then lists all that touch, in the order of the bodies. Bodies that are no
// triggers are stopped by solid colliders; platforms stop them only from above.
void Step(std::span<const BodyEntry> bodies, std::span<const SimStaticCollider> colliders, Fixed deltaTime,
    Contacts& contacts);

}  // namespace vorlan::sim::SimPhysics2D
