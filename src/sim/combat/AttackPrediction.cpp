/*
 * Works out ahead how attacks will fly. Each step asks AttackController for the velocity, as the
 * real update does, and puts the random numbers back afterwards. The run for a new attack adds up
 * the positions tick by tick and keeps the smallest distance; walls and ground are not looked at,
 * and the opponent is taken to stay where he is.
 */
#include "sim/combat/AttackPrediction.h"

#include "sim/character/CharacterBody.h"
#include "sim/combat/AttackController.h"
#include "sim/kernel/SimPhysics2D.h"
#include "sim/tuning/AttackData.h"

namespace vorlan::sim {

static FixedVector2 Predict(Frame& frame, const AttackController::Flight& flight, const Character& source) {
    const SimRNG drawn = frame.RNG();
    const FixedVector2 velocity = AttackController::CalculateVelocity(frame, flight, source);
    // The real launch then draws the same numbers as if nobody had asked. Without this, a look
    // ahead would change the match.
    frame.RNG() = drawn;
    return velocity;
}

FixedVector2 PredictVelocityFrame(
    Frame& frame, const Attack& attack, const Character& source, bool negotiateVelocityY) {
    FixedVector2 velocity = Predict(frame, AttackController::FlightOf(attack), source);
    const PhysicsAttackData& physics = attack.Fields.AttackData()->Physics;
    if (negotiateVelocityY && physics.Enabled && physics.BounceEnabled) velocity.Y = 0;
    return velocity;
}

BoxCornersResult PredictShortestDistanceToCollideWithOpponent(
    Frame& frame, const AttackData& data, const Character& source, const Character& opponent, FixedVector2 hitboxSize) {
    const FixedVector2 offset = data.Transform.Position.Offset;
    FixedVector2 position =
        source.Transform2D.Position + FixedVector2{offset.X * source.CollisionInfo.faceDir, offset.Y};
    // With a duration of 0 the loop never runs, and the distance stays at the greatest value.
    BoxCornersResult best{.Distance = Fixed::Max(), .PointOne = {0, 0}, .PointTwo = {0, 0}};
    FixedVector2 velocity = FixedVector2::Zero();
    bool initialVelocityDone = false;
    const int32_t duration = data.GetMaximumDuration();
    // Starts on 1, as an attack counts its frame before it looks for its box. A distance of 0
    // cannot be beaten and ends the search.
    for (int32_t framesAlive = 1; framesAlive <= duration && best.Distance > 0; ++framesAlive) {
        const AttackBoxData box = data.GetAttackBoxData(framesAlive);
        velocity = Predict(frame,
            {.Data = data,
                .Box = box,
                .Position = position,
                .Velocity = velocity,
                .FaceDir = source.CollisionInfo.faceDir,
                .InitialVelocityDone = initialVelocityDone,
                .ActiveCharge = false,
                .ChargeMultipliers = {}},
            source);
        // Set after the velocity is asked for, in the same order as in AttackController::Update,
        // or a random launch would be skipped.
        initialVelocityDone |= bool(box.Enabled);
        position += velocity * frame.DeltaTime();
        const BoxCornersResult result = GetDistanceToHitCharacter(opponent, hitboxSize, position);
        if (result.Distance < best.Distance) best = result;
    }
    return best;
}

BoxCornersResult GetDistanceToHitCharacter(
    const Character& character, FixedVector2 shapeExtents, FixedVector2 positionAttack) {
    const FixedVector2 place = character.Transform2D.Position;
    // An inactive body cannot be touched, but its distance is still measured, by the corners.
    const bool touches =
        character.DynamicBody.IsActive() &&
        SimPhysics2D::Overlap(positionAttack, SimShapeConfig::Box(shapeExtents), place, character.DynamicBody.Shape);
    if (touches) return {.Distance = 0, .PointOne = place, .PointTwo = place};
    return CalculateShortestDistance(
        CalculateBorderPoints(positionAttack, shapeExtents, 0), ColliderCorners(character));
}

bool CheckIfHitCharacter(const Character& character, const Attack& attack, FixedVector2 positionAttack) {
    return GetDistanceToHitCharacter(character, attack.DynamicBody.Shape.BoxExtents, positionAttack).Distance <= 0;
}

}  // namespace vorlan::sim
