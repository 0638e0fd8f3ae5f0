/*
 * Finds ground with rays cast straight down and puts a new creature or a teleported character on
 * it. Both ways search only if the position has a layer mask, then add the offset and call
 * MakeRoom last, when the place is settled. Without ground the creature is destroyed, while the
 * character stays in the match and is only shoved by the offset.
 */
#include "sim/character/TransformSpawnHelper.h"

#include "sim/character/CharacterBody.h"
#include "sim/frame/RayHits.h"
#include "sim/frame/Teams.h"
#include "sim/tuning/TransformPosition.h"

#include <algorithm>
#include <cstdlib>

namespace vorlan::sim::TransformSpawnHelper {

namespace {

constexpr Fixed SearchHeight = 5;  // where the rays start, whatever the height of the character
// From height 5 the rays reach down to height -5; lower ground is not found.
constexpr Fixed SearchDepth = 10;

}  // namespace

static HitInfo GetVerticalClosestHit(const Frame& frame, FixedVector2 rayOrigin, SimLayerMask collisionMask) {
    HitInfo closest{};
    ForEachRayHit(frame, {rayOrigin, FixedVector2::Down(), SearchDepth}, collisionMask,
        [&](const SimPhysics2D::RayHit& hit, const SimStaticCollider* collider, const Entity*) {
            // The first of two hits at the same distance stays, so the result then depends on the
            // order of the hits.
            if (closest.found && hit.Distance >= closest.distance) return;
            closest = {true, hit.Distance, hit.Normal, hit.Point, collider ? collider->Layer : SimLayer::Default};
        });
    return closest;
}

// Whole steps from one distance to another, which may lie on the other side of the character.
static int StepsBetween(int from, int to) {
    // From 2 to 5 makes 3 steps and from -2 to 5 makes 7. A negative result means no step to that
    // side.
    bool sameSide = FixedMath::Sign(from) == FixedMath::Sign(to);
    return sameSide ? to - from : std::abs(from) + std::abs(to);
}

HitInfo FindLayerHit(const Frame& frame, FixedVector2 origin, int direction, const TransformPosition& position) {
    const TransformPositionOnLayer& search = position.OnLayer;
    FixedVector2 start{origin.X + search.PreferredDistance * direction, SearchHeight};
    HitInfo hit = GetVerticalClosestHit(frame, start, search.LayerMask);

    int preferred = search.PreferredDistance.ToInt();
    int left = StepsBetween(search.MinDistance.ToInt(), preferred);
    int right = StepsBetween(preferred, search.MaxDistance.ToInt());
    // With a preferred distance of 4, a least of 2 and a greatest of 7, left is 2 and right is 3,
    // so the steps go -1, +1, -2, +2, +3 until one hits. At the same step the left side wins.
    for (int i = 1; !hit.found && i <= std::max(left, right); ++i) {
        if (i <= left) hit = GetVerticalClosestHit(frame, {start.X - i, start.Y}, search.LayerMask);
        if (!hit.found && i <= right) hit = GetVerticalClosestHit(frame, {start.X + i, start.Y}, search.LayerMask);
    }
    return hit;
}

void SpawnACreature(Frame& frame, Character& creature, const Character& owner, const TransformPosition& position) {
    FixedVector2 origin = owner.Transform2D.Position;
    int faceDir = owner.CollisionInfo.faceDir;
    creature.Transform2D.Rotation = owner.Transform2D.Rotation;
    creature.CollisionInfo.faceDir = faceDir;
    if (position.OnLayer.LayerMask.IsSet()) {
        HitInfo ground = FindLayerHit(frame, origin, faceDir, position);
        if (!ground.found) {
            // The signal goes out first, while the reference still names a creature of the match.
            frame.Signals.OnCharacterReleaseAll(creature.EntityRef());
            RemoveFromTeam(frame, creature);
            frame.DestroyCharacter(&creature);
            return;
        }
        origin = ground.position;
    }
    creature.Transform2D.Position = origin;
    creature.CollisionInfo.below = true;
    ApplyOffset(creature, faceDir, position.Offset);
    MakeRoom(frame, creature);
}

void TeleportACharacter(const Frame& frame, Character& character, const TransformPosition& position) {
    int faceDir = character.CollisionInfo.faceDir;
    if (position.OnLayer.LayerMask.IsSet()) {
        const HitInfo ground = FindLayerHit(frame, character.Transform2D.Position, faceDir, position);
        // The offset leads out of ground that was found. Without any it could lead into some.
        if (!ground.found) return Shove(frame, character, {position.Offset.X * faceDir, position.Offset.Y});
        character.Transform2D.Position = ground.position;
    }
    ApplyOffset(character, faceDir, position.Offset);
    MakeRoom(frame, character);
}

}  // namespace vorlan::sim::TransformSpawnHelper
