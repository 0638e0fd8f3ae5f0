/*
 * Advances each character's animator graph by one tick and, where the graph asks for it, turns the
 * motion of the clip into movement of the character. That movement goes either into the velocity
 * of the physics body or straight into the transform, never both. A character whose graph isn't
 * found is passed over.
 */
#include "sim/character/CustomAnimatorSystem.h"

#include "sim/character/CharacterController.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CustomAnimatorGraph.h"

#include <ranges>

namespace vorlan::sim {

// Brings an angle into the range from -pi to pi, both ends included: 4 becomes 4 - 6.283 = -2.283.
static Fixed WrapAngle(Fixed radians) {
    Fixed wholeTurn = Fixed::Pi() * 2;
    while (radians < -Fixed::Pi()) radians += wholeTurn;
    while (radians > Fixed::Pi()) radians -= wholeTurn;
    return radians;
}

// Clips lie in the plane of X and Z, the simulation in that of X and Y. Whoever faces left does all in a mirror.
static void ApplyRootMotion(
    const Frame& frame, const CustomAnimatorGraph& graph, const AnimatorFrame& motion, Character& character) {
    // A faceDir of 0 counts as facing right, so the factor never wipes out the motion.
    const int faceDir = character.CollisionInfo.faceDir < 0 ? -1 : 1;
    const FixedVector2 way{motion.position.X * faceDir, motion.position.Z};
    const Fixed turn = -motion.rotationY * faceDir;
    SimDynamicBody& body = character.DynamicBody;
    if (graph.rootMotionAppliesPhysics && body.Status != SimBodyStatus::None) {
        // The motion is a distance for one tick, so dividing by the tick's length gives the speed
        // that covers it: 0.1 in 1/60 of a second is 6.
        body.Velocity = CharacterController::FreeWay(frame, character, way) / frame.DeltaTime();
        if (!body.Material.RotationFreeze) body.AngularVelocity = turn / frame.DeltaTime();
        return;
    }
    SimTransform2D& transform = character.Transform2D;
    // The rotation comes first, because the step below is turned by the new angle.
    transform.Rotation = WrapAngle(transform.Rotation + turn);
    transform.Position += CharacterController::FreeWay(frame, character, FixedVector2::Rotate(way, transform.Rotation));
}

void CustomAnimatorSystem::Update(Frame& frame) {
    for (Character& character : frame.AllEntities().Slots<Character>() | std::views::reverse) {
        CustomAnimator& animator = character.CustomAnimator;
        const auto* graph = SimAssetDB::Find<CustomAnimatorGraph>(animator.id);
        if (!graph) continue;
        // speed stretches the time that passes for the graph, so 0.5 plays at half pace.
        if (!animator.freeze) graph->UpdateGraphState(animator, frame.DeltaTime() * animator.speed);
        if (!graph->rootMotion) continue;
        // Whoever is frozen stands still, and doesn't fly on as before.
        const AnimatorFrame motion = animator.freeze ? AnimatorFrame{} : graph->CalculateRootMotion(animator);
        ApplyRootMotion(frame, *graph, motion, character);
    }
}

}  // namespace vorlan::sim
