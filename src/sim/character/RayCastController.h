#pragma once

#include "sim/kernel/SimLayerMask.h"
#include "sim/records/CollisionInfo.h"
#include "sim/records/ControllerInfo.h"

// Moves a box against the arena by fans of rays: each pass shortens the wanted move and notes what was touched.
namespace vorlan::sim {

class Frame;

namespace RayCastController {

// The gap that every stopped move keeps, and the depth by which the rays start inside the box.
inline constexpr Fixed SkinWidth = 0.025_fp;
inline constexpr Fixed MaxSlopeAngle = 80;  // degrees; what is steeper is a wall

// Where the rays of a box with this half size start, and how many there are.
void PlaceRays(FixedVector2 position, FixedVector2 halfSize, ControllerInfo& controllerInfo);

// The nearest solid hit. What the ray starts in is passed over.
HitInfo GetClosestHit(
    const Frame& frame, FixedVector2 rayOrigin, FixedVector2 direction, Fixed rayLength, SimLayerMask collisionMask);

// The nearest hit up or down. Platforms hold only what comes from above and doesn't press down.
HitInfo GetVerticalClosestHit(const Frame& frame, FixedVector2 directionalInput, int directionY, FixedVector2 rayOrigin,
    Fixed rayLength, SimLayerMask collisionMask);

// One move of a box, whose rays have been placed. Each pass shortens what is left of it and notes what was touched.
struct Sweep {
    const Frame& frame;
    const ControllerInfo& controllerInfo;
    CollisionInfo& collisionInfo;
    FixedVector2 moveAmount;  // what the arena allows, in the end
    int directionX;           // -1 to the left, 1 to the right
    bool isInKnockback;       // slopes are walls then

    // Keeps a walker on ground that falls away beneath its feet.
    void StickToGround(SimLayerMask collisionMask);
    void Descend(SimLayerMask collisionMask);
    void HorizontalCollisions(SimLayerMask collisionMask);
    void VerticalCollisions(SimLayerMask collisionMask, FixedVector2 directionalInput);

private:
    void SnapDown(FixedVector2 rayOrigin, SimLayerMask collisionMask);
    void Ascend(Fixed distance, FixedVector2 normal, Fixed slopeAngle);
    void AscendSlope(Fixed slopeAngle, FixedVector2 normal);
};

// Shoves a box by as much of `moveAmount` as the ground leaves free, sideways first. Characters don't hold it up.
void Shove(const Frame& frame, FixedVector2& position, FixedVector2 halfSize, FixedVector2 moveAmount);

// Moves a box that is too large for its place out of walls, ceiling and floor.
void MakeRoom(const Frame& frame, FixedVector2& position, FixedVector2 halfSize);

}  // namespace RayCastController
}  // namespace vorlan::sim
