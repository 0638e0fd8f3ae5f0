/*
 * Resolves a box's move against colliders and characters by casting fans of rays from just inside
 * its edges. PlaceRays must run first for the current position, because a Sweep reads its corners
 * and spacing. The passes of a Sweep share moveAmount and collisionInfo: HorizontalCollisions
 * settles X and any climb, then VerticalCollisions casts from the shifted X and settles Y. Shove
 * runs these two on the ground layer alone. MakeRoom is separate and pushes an overlapping box
 * outward with rays from its centre lines.
 */
#include "sim/character/RayCastController.h"

#include "sim/character/CharacterBody.h"
#include "sim/frame/RayHits.h"

#include <algorithm>

namespace vorlan::sim::RayCastController {

namespace {

constexpr Fixed DistanceBetweenRays = 0.5_fp;
// Allowed returns 0 up to 0.0251 and the distance less the skin beyond it: a hit at 0.3 leaves
// 0.275, while one at 0.01 gives 0 rather than a step back of 0.015.
constexpr Fixed TouchDistance = SkinWidth + 0.0001_fp;  // up to here a hit stops the move altogether
constexpr Fixed SnapDistance = 1;                       // how far below a walker the ground may fall away in one tick
constexpr Fixed DescendRayLength = 100;

}  // namespace

// In degrees: a floor gives 0, a wall 90 and a ceiling 180, so a ceiling counts as too steep to
// climb.
static Fixed SlopeOf(FixedVector2 normal) { return FixedVector2::Angle(normal, FixedVector2::Up()); }
static Fixed TanOf(Fixed degrees) { return FixedMath::Tan(FixedMath::DegToRad(degrees)); }

// The ray starts inside the box, so the skin is added to the move: 0.2 gives 0.225. A move of 0
// still gets 0.05, enough to feel the surface the box rests on.
static Fixed RayLengthFor(Fixed move) { return std::max(FixedMath::Abs(move) + SkinWidth, 2 * SkinWidth); }

// How far the box may go until it touches.
static Fixed Allowed(Fixed hitDistance) { return hitDistance <= TouchDistance ? Fixed(0) : hitDistance - SkinWidth; }

static bool IsColliding(const Entity& entity) {
    return entity.Type() == EntityTypes::Character && IsCollidingWithCharacters(static_cast<const Character&>(entity));
}

static SimLayerMask WithoutEntities(SimLayerMask mask) {
    return {mask.Mask & ~SimLayerMask::Of({SimLayer::Default, SimLayer::Character}).Mask};
}

// Two rays are the least, or the division by RayCount - 1 would fail; a half width of 0.4 works
// out at 1.5 and gets 2. The fan at the sides is capped at 4, so tall boxes have wider gaps
// between rays.
void PlaceRays(FixedVector2 position, FixedVector2 halfSize, ControllerInfo& controllerInfo) {
    auto raysAlong = [](Fixed halfSide) { return ((2 * halfSide - 2 * SkinWidth) / DistanceBetweenRays).ToInt(); };
    BoxCorners& corners = controllerInfo.RaycastOrigins;
    RayInfo& horizontal = controllerInfo.Horizontal;
    RayInfo& vertical = controllerInfo.Vertical;
    corners = CalculateBorderPoints(position, halfSize, SkinWidth);
    horizontal.RayCount = std::clamp(raysAlong(halfSize.Y), 2, 4);
    vertical.RayCount = std::max(raysAlong(halfSize.X), 2);
    horizontal.RaySpacing = (corners.TopLeft - corners.BottomLeft) / (horizontal.RayCount - 1);
    vertical.RaySpacing = (corners.TopRight - corners.TopLeft) / (vertical.RayCount - 1);
}

HitInfo GetClosestHit(
    const Frame& frame, FixedVector2 rayOrigin, FixedVector2 direction, Fixed rayLength, SimLayerMask collisionMask) {
    HitInfo closest{};
    ForEachRayHit(frame, {rayOrigin, direction, rayLength}, collisionMask,
        [&](const SimPhysics2D::RayHit& hit, const SimStaticCollider* collider, const Entity* entity) {
            // Distance 0 means the ray began inside the shape. On equal distances the first hit
            // found is kept.
            if (hit.Distance == 0 || (closest.found && hit.Distance >= closest.distance)) return;
            if (entity && !IsColliding(*entity)) return;
            int layer = collider ? collider->Layer : SimLayer::Character;
            closest = {true, hit.Distance, hit.Normal, hit.Point, layer};
        });
    return closest;
}

HitInfo GetVerticalClosestHit(const Frame& frame, FixedVector2 directionalInput, int directionY, FixedVector2 rayOrigin,
    Fixed rayLength, SimLayerMask collisionMask) {
    // The stick must be exactly at -1 to drop through; at -0.9 the box still lands.
    bool passesPlatforms = directionY == 1 || directionalInput.Y == -1;
    HitInfo closest{};
    ForEachRayHit(frame, {rayOrigin, {0, directionY}, rayLength}, collisionMask,
        [&](const SimPhysics2D::RayHit& hit, const SimStaticCollider* collider, const Entity* entity) {
            if (closest.found && hit.Distance >= closest.distance) return;
            bool isPlatform = collider && collider->Layer == SimLayer::Platform;
            // A ray that starts inside a platform ignores it, so a body still passing through
            // isn't caught. For other colliders distance 0 counts, and Allowed then leaves no
            // movement.
            if (isPlatform && (passesPlatforms || hit.Distance == 0)) return;
            int layer = collider                                   ? collider->Layer
                        : entity->Type() == EntityTypes::Character ? SimLayer::Character
                                                                   : SimLayer::Default;
            closest = {true, hit.Distance, hit.Normal, hit.Point, layer};
        });
    return closest;
}

void Sweep::SnapDown(FixedVector2 rayOrigin, SimLayerMask collisionMask) {
    HitInfo hit = GetClosestHit(frame, rayOrigin, FixedVector2::Down(), SnapDistance, collisionMask);
    if (hit.found) moveAmount.Y -= hit.distance;
}

void Sweep::StickToGround(SimLayerMask collisionMask) {
    if (isInKnockback || moveAmount.Y > 0) return;
    const BoxCorners& corners = controllerInfo.RaycastOrigins;
    bool toLeft = directionX == -1;
    SimLayerMask groundMask = WithoutEntities(collisionMask);  // nobody is pulled down onto somebody's head
    // The trailing foot is probed where it will stand after the move. The second probe looks under
    // the leading foot before the move, for a walker who climbed last tick and may have passed the
    // crest.
    if (collisionInfo.belowOld && moveAmount.X != 0) {
        FixedVector2 trailing = toLeft ? corners.BottomRight : corners.BottomLeft;
        SnapDown({trailing.X + moveAmount.X, trailing.Y}, groundMask);
    }
    if (collisionInfo.ascendingSlopeOld && moveAmount.Y <= 0)
        SnapDown(toLeft ? corners.BottomLeft : corners.BottomRight, groundMask);
}

void Sweep::Descend(SimLayerMask collisionMask) {
    if (isInKnockback || moveAmount.X == 0 || moveAmount.Y > 0) return;
    const BoxCorners& corners = controllerInfo.RaycastOrigins;
    FixedVector2 trailing = directionX == -1 ? corners.BottomRight : corners.BottomLeft;
    HitInfo hit = GetClosestHit(frame, trailing, FixedVector2::Down(), DescendRayLength, collisionMask);
    if (!hit.found) return;

    Fixed slope = SlopeOf(hit.normal);
    bool fallsAway = FixedMath::Sign(hit.normal.X) == directionX;
    if (slope == 0 || slope > MaxSlopeAngle || !fallsAway) return;
    Fixed distance = FixedMath::Abs(moveAmount.X);
    // Follows the slope if the gap beneath the foot is no more than the slope drops over this
    // move: at 45 degrees and a move of 0.1, a gap of up to 0.1.
    if (hit.distance - SkinWidth > TanOf(slope) * distance) return;

    Fixed radians = FixedMath::DegToRad(slope);
    // The wanted distance is spent along the slope: 0.2 at 30 degrees becomes 0.173 across and 0.1
    // down, on top of any fall already in Y.
    moveAmount.X = FixedMath::Cos(radians) * distance * FixedMath::Sign(moveAmount.X);
    moveAmount.Y -= FixedMath::Sin(radians) * distance;
    collisionInfo.slopeAngle = slope;
    collisionInfo.descendingSlope = true;
    collisionInfo.below = true;
    collisionInfo.normal = hit.normal;
    collisionInfo.verticalLayer = hit.layer;
}

void Sweep::AscendSlope(Fixed slopeAngle, FixedVector2 normal) {
    Fixed distance = FixedMath::Abs(moveAmount.X);
    Fixed climb = FixedMath::Sin(FixedMath::DegToRad(slopeAngle)) * distance;
    if (moveAmount.Y > climb) return;  // jumps off the slope
    // The climb makes Y positive, so the vertical pass will look up and not at the floor; that is
    // why below has to be set here.
    moveAmount.Y = climb;
    moveAmount.X = FixedMath::Cos(FixedMath::DegToRad(slopeAngle)) * distance * FixedMath::ToSign(moveAmount.X);
    collisionInfo.slopeAngle = slopeAngle;
    collisionInfo.normal = normal;
    collisionInfo.ascendingSlope = true;
    collisionInfo.below = true;
}

void Sweep::Ascend(Fixed distance, FixedVector2 normal, Fixed slopeAngle) {
    if (collisionInfo.descendingSlope) {
        collisionInfo.descendingSlope = false;
        moveAmount = collisionInfo.moveAmountOld;
    }
    // The flat stretch up to the slope is set aside, the rest climbs, and the stretch is put back:
    // moving 0.2 right with a hit at 0.075 keeps 0.05 flat and turns 0.15 at 30 degrees into 0.13
    // across and 0.075 up.
    Fixed toFoot = slopeAngle == collisionInfo.slopeAngleOld ? Fixed(0) : distance - SkinWidth;
    moveAmount.X -= toFoot * directionX;
    AscendSlope(slopeAngle, normal);
    moveAmount.X += toFoot * directionX;
}

void Sweep::HorizontalCollisions(SimLayerMask collisionMask) {
    const BoxCorners& corners = controllerInfo.RaycastOrigins;
    const RayInfo& fan = controllerInfo.Horizontal;
    FixedVector2 corner = directionX == -1 ? corners.BottomLeft : corners.BottomRight;
    Fixed rayLength = RayLengthFor(moveAmount.X);

    for (int i = 0; i < fan.RayCount; ++i) {
        FixedVector2 origin{corner.X, corner.Y + fan.RaySpacing.Y * i};
        HitInfo hit = GetClosestHit(frame, origin, {directionX, 0}, rayLength, collisionMask);
        if (!hit.found || (hit.layer != SimLayer::Ground && hit.layer != SimLayer::Character)) continue;

        if (hit.layer == SimLayer::Ground) {
            Fixed slope = SlopeOf(hit.normal);
            bool canClimb = slope <= MaxSlopeAngle;
            // Only the lowest ray may start a climb. If none starts, as in knockback or during a
            // jump, the same slope stops the box like a wall.
            if (i == 0 && !isInKnockback && canClimb) Ascend(hit.distance, hit.normal, slope);
            if (collisionInfo.ascendingSlope && canClimb) continue;
        }
        Fixed free = Allowed(hit.distance);
        if (collisionInfo.ascendingSlope) {
            // Who climbs close behind another stays on the slope, and isn't drawn into it.
            free = FixedMath::Min(free, FixedMath::Abs(moveAmount.X));
            // X may have been cut short, so Y is worked out anew to stay on the slope: 0.1 at 45
            // degrees rises 0.1.
            moveAmount.Y = TanOf(collisionInfo.slopeAngle) * free;
        }
        moveAmount.X = free * directionX;
        collisionInfo.left = directionX == -1;
        collisionInfo.right = directionX == 1;
        collisionInfo.normal = hit.normal;
        collisionInfo.horizontalLayer = hit.layer;
        // Later rays look no farther than the nearest hit so far, so a higher one can't loosen the
        // limit.
        rayLength = hit.distance;
    }
}

void Sweep::VerticalCollisions(SimLayerMask collisionMask, FixedVector2 directionalInput) {
    bool movesUp = moveAmount.Y > 0;
    int directionY = movesUp ? 1 : -1;
    const RayInfo& fan = controllerInfo.Vertical;
    FixedVector2 corner = movesUp ? controllerInfo.RaycastOrigins.TopLeft : controllerInfo.RaycastOrigins.BottomLeft;
    Fixed rayLength = RayLengthFor(moveAmount.Y);

    for (int i = 0; i < fan.RayCount; ++i) {
        FixedVector2 origin{corner.X + fan.RaySpacing.X * i + moveAmount.X, corner.Y};
        HitInfo hit = GetVerticalClosestHit(frame, directionalInput, directionY, origin, rayLength, collisionMask);
        if (!hit.found) continue;

        rayLength = hit.distance;
        moveAmount.Y = Allowed(hit.distance) * directionY;
        if (movesUp && collisionInfo.ascendingSlope) {
            Fixed tangent = TanOf(collisionInfo.slopeAngle);
            // A ceiling that cuts the climb cuts X in proportion: 0.05 up at 45 degrees leaves
            // 0.05 across.
            if (tangent != 0) moveAmount.X = moveAmount.Y / tangent * FixedMath::Sign(moveAmount.X);
        }
        collisionInfo.above = movesUp;
        collisionInfo.below = !movesUp;
        collisionInfo.normal = hit.normal;
        collisionInfo.verticalLayer = hit.layer;
    }
}

void Shove(const Frame& frame, FixedVector2& position, FixedVector2 halfSize, FixedVector2 moveAmount) {
    constexpr SimLayerMask ground = SimLayerMask::Of({SimLayer::Ground});
    ControllerInfo rays{};
    CollisionInfo contacts{};
    PlaceRays(position, halfSize, rays);
    // Knockback is set so that slopes stop the shove instead of turning it into a climb. The
    // contacts are dropped afterwards.
    Sweep sweep{frame, rays, contacts, moveAmount, FixedMath::ToSign(moveAmount.X), true};
    if (moveAmount.X != 0) sweep.HorizontalCollisions(ground);
    if (moveAmount.Y != 0) sweep.VerticalCollisions(ground, FixedVector2::Zero());
    position += sweep.moveAmount;
}

void MakeRoom(const Frame& frame, FixedVector2& position, FixedVector2 halfSize) {
    constexpr SimLayerMask ground = SimLayerMask::Of({SimLayer::Ground});
    // Sideways first, since rays that start inside a wall find no floor. The floor has the last word.
    for (FixedVector2 direction :
        {FixedVector2::Left(), FixedVector2::Right(), FixedVector2::Up(), FixedVector2::Down()}) {
        ControllerInfo rays{};
        PlaceRays(position, halfSize, rays);
        const FixedVector2 corner = rays.RaycastOrigins.BottomLeft;
        const bool isSideways = direction.Y == 0;
        const RayInfo& fan = isSideways ? rays.Horizontal : rays.Vertical;
        const FixedVector2 first = isSideways ? FixedVector2{position.X, corner.Y} : FixedVector2{corner.X, position.Y};
        const Fixed reach = isSideways ? halfSize.X : halfSize.Y;
        Fixed room = reach;
        for (int i = 0; i < fan.RayCount; ++i) {
            HitInfo hit = GetClosestHit(frame, first + fan.RaySpacing * i, direction, room, ground);
            if (hit.found) room = hit.distance;
        }
        // With a half width of 1 and a wall 0.7 left of the centre, room is 0.7 and the box goes
        // 0.3 right, flush with the wall. With nothing hit, room equals reach and the box stays
        // put.
        position -= direction * (reach - room);
    }
}

}  // namespace vorlan::sim::RayCastController
