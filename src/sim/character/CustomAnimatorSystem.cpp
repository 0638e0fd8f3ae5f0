#include "sim/character/CustomAnimatorSystem.h"

#include "sim/frame/Frame.h"
#include "sim/tuning/CustomAnimatorGraph.h"

#include <ranges>

namespace vorlan::sim {

static Fixed WrapAngle(Fixed radians) {
    Fixed wholeTurn = Fixed::Pi() * 2;
    while (radians < -Fixed::Pi()) radians += wholeTurn;
    while (radians > Fixed::Pi()) radians -= wholeTurn;
    return radians;
}

// Clips lie in the plane of X and Z, the simulation in that of X and Y.
static void ApplyRootMotion(
    const CustomAnimatorGraph& graph, const AnimatorFrame& motion, Fixed deltaTime, Character& character) {
    FixedVector2 way{motion.position.X, motion.position.Z};
    SimDynamicBody& body = character.DynamicBody;
    if (graph.rootMotionAppliesPhysics && body.Status != SimBodyStatus::None) {
        body.Velocity = way / deltaTime;
        if (!body.Material.RotationFreeze) body.AngularVelocity = -motion.rotationY / deltaTime;
        return;
    }
    SimTransform2D& transform = character.Transform2D;
    transform.Rotation = WrapAngle(transform.Rotation - motion.rotationY);
    transform.Position += FixedVector2::Rotate(way, transform.Rotation);
}

void CustomAnimatorSystem::Update(Frame& frame) {
    for (Character& character : frame.AllEntities().Slots<Character>() | std::views::reverse) {
        CustomAnimator& animator = character.CustomAnimator;
        if (animator.freeze) continue;
        const auto* graph = SimAssetDB::Find<CustomAnimatorGraph>(animator.id);
        if (!graph) continue;
        graph->UpdateGraphState(animator, frame.DeltaTime() * animator.speed);
        if (graph->rootMotion)
            ApplyRootMotion(*graph, graph->CalculateRootMotion(animator), frame.DeltaTime(), character);
    }
}

}  // namespace vorlan::sim
