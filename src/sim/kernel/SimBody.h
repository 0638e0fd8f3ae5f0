#pragma once

#include "sim/kernel/Described.h"

namespace vorlan::sim {

struct SimTransform2D {
    FixedVector2 Position;  // the centre of the body's box
    Fixed Rotation;         // radians
};
VORLAN_DESCRIBE(SimTransform2D, (), (Position, Rotation))

enum class SimShapeType : int32_t { None, Box, Circle };
VORLAN_DESCRIBE_ENUM(SimShapeType, None, Box, Circle)

struct SimShapeConfig {
    SimShapeType ShapeType;
    FixedVector2 BoxExtents;  // half the size
    Fixed CircleRadius;

    static constexpr SimShapeConfig Box(FixedVector2 extents) { return {SimShapeType::Box, extents, 0}; }
    static constexpr SimShapeConfig Circle(Fixed radius) { return {SimShapeType::Circle, {0, 0}, radius}; }
};
VORLAN_DESCRIBE(SimShapeConfig, (), (ShapeType, BoxExtents, CircleRadius))

struct SimPhysicsMaterial {
    Bool32 RotationFreeze;
};
VORLAN_DESCRIBE(SimPhysicsMaterial, (), (RotationFreeze))

enum class SimBodyStatus : int32_t { None, Initialised };
VORLAN_DESCRIBE_ENUM(SimBodyStatus, None, Initialised)

// A moving body. Boxes stay upright whatever the rotation says.
struct SimDynamicBody {
    SimBodyStatus Status;
    Bool32 Enabled;    // off: in no query and no contact
    Bool32 IsTrigger;  // reports contacts, is never stopped
    int32_t Layer;
    Fixed Mass;
    FixedVector2 Velocity;
    Fixed AngularVelocity;
    SimShapeConfig Shape;
    SimPhysicsMaterial Material;

    // An enabled, solid, resting body on layer 0.
    void Initialise(const SimShapeConfig& shape, Fixed mass) {
        *this = {};
        Status = SimBodyStatus::Initialised;
        Enabled = true;
        Mass = mass;
        Shape = shape;
    }
    // Keeps everything but the shape.
    void ChangeShape(const SimShapeConfig& shape) { Shape = shape; }

    bool IsActive() const { return Status != SimBodyStatus::None && Enabled; }
};
VORLAN_DESCRIBE(
    SimDynamicBody, (), (Status, Enabled, IsTrigger, Layer, Mass, Velocity, AngularVelocity, Shape, Material))

}  // namespace vorlan::sim
