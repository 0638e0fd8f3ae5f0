/*
 * Works out how fast an attack flies on each tick, and moves those with physics through the arena.
 * Update takes a Flight from the attack, CalculateVelocity turns it into a velocity, and the
 * result is stored in the attack, where the next tick starts from it. An attack without physics
 * only hands its velocity to its body; one with physics is swept pass by pass, and its contacts
 * stop it, bounce it or destroy it.
 */
#include "sim/combat/AttackController.h"

#include "sim/character/RayCastController.h"
#include "sim/frame/SimMethods.h"
#include "sim/tuning/AttackData.h"

namespace vorlan::sim::AttackController {

static bool MovesWithOwner(AttackType type) {
    return type != AttackType::Projectile && type != AttackType::HealArea && type != AttackType::RemoteGrab;
}

static FixedVector2 RandomLaunch(Frame& frame, const AttackBoxRandomData& random, const Character& owner) {
    const Fixed degree = frame.RandomInt(random.FromDegree, random.ToDegree);
    const Fixed speed = RandomBiasedLowerRange(frame, random.FromSpeed, random.ToSpeed);
    const FixedVector2 direction = DegreeToVector2(degree);
    // A faceDir of -1 mirrors the launch, so that 30 degrees become 150.
    return FixedVector2{direction.X * owner.CollisionInfo.faceDir, direction.Y} * speed;
}

// Turns towards the owner, by so much a tick.
static FixedVector2 HomingVelocity(const Frame& frame, const Flight& flight, FixedVector2 target) {
    const AttackBoxAdvancedData& homing = flight.Box.Advanced;
    FixedVector2 direction = (target + homing.HomingTargetOffset - flight.Position).Normalized();
    if (flight.Velocity != FixedVector2::Zero()) {
        const FixedVector2 flying = flight.Velocity.Normalized();
        // HomingTurnSpeed is in radians a second: 6 at 60 ticks a second allow 0.1 a tick.
        const Fixed mostTurn = homing.HomingTurnSpeed / frame.SimulationRate();
        const Fixed turn = FixedMath::Clamp(FixedVector2::RadiansSigned(flying, direction), -mostTurn, mostTurn);
        direction = FixedVector2::Rotate(flying, turn);
    }
    // The length comes from the box and not from the last velocity, which has charge and size in
    // it already and would grow on every tick.
    return direction * flight.Box.Velocity.Magnitude();
}

static FixedVector2 OwnVelocity(Frame& frame, const Flight& flight, const Character& owner) {
    const AttackBoxData& box = flight.Box;
    // After the first velocity, gravity adds up on the last one, and a random launch keeps what it
    // has drawn. Both come before homing, so such attacks do not steer any more.
    if (flight.InitialVelocityDone && (flight.Data.Physics.Enabled || box.Random.Enabled)) {
        FixedVector2 velocity = flight.Velocity;
        if (flight.Data.Physics.Enabled) velocity.Y += flight.Data.Physics.Gravity * frame.DeltaTime();
        return velocity;
    }
    if (box.Random.Enabled) return RandomLaunch(frame, box.Random, owner);
    if (box.Advanced.HomingTarget == HomingTarget::Owner)
        return HomingVelocity(frame, flight, owner.Transform2D.Position);
    return {box.Velocity.X * flight.FaceDir, box.Velocity.Y};
}

void FindAttackBoxData(Attack& attack) {
    const AttackData& data = *attack.Fields.AttackData();
    const AttackBoxData& current = attack.AttackBoxData;
    // With windows of 5 to 8 and 1 to 10 in the list, a current second box stays on frame 6,
    // though GetAttackBoxData would give the first.
    if (data.AttackBox.empty() || !current.Enabled || !current.FrameData.Execute(attack.Fields.FramesAlive))
        attack.AttackBoxData = data.GetAttackBoxData(attack.Fields.FramesAlive);
}

Fixed GetKnockbackDegree(const Attack& attack) {
    const AttackData& data = *attack.Fields.AttackData();
    if (data.Force.DynamicDegreeEnabled && !data.AttackBox.empty()) {
        int32_t first = data.AttackBox.front().FrameData.StartFrame;
        for (const AttackBoxData& box : data.AttackBox) first = std::min(first, int32_t(box.FrameData.StartFrame));
        // With a first start on 4 and a last end on 14, frame 9 reads the curve at 0.5. A length
        // of 0 would divide by zero, so the cases below decide then.
        const int32_t length = data.GetLastBoxFrame() - first;
        if (length > 0)
            return data.Force.KnockBackDegreeDynamic.Evaluate(
                Fixed::FromFloat(float(attack.Fields.FramesAlive - first) / float(length)));
    }
    if (attack.AttackBoxData.Random.Enabled) {
        // An angle of 35 becomes 45. Only angles below 80 are raised, so the result stays under
        // 90; level flight stays level.
        const Fixed angle = FixedVector2::Angle(attack.Fields.Velocity, {attack.Fields.faceDir, 0});
        return angle > 0 && angle < 80 ? angle + 10 : angle;  // a little above its own flight
    }
    return attack.Fields.AttackInfo.KnockBackDegree;
}

FixedVector2 CalculateVelocity(Frame& frame, const Flight& flight, const Character& owner) {
    const FixedVector2 base =
        MovesWithOwner(flight.Data.General.HitType) ? owner.CharacterInfo.GeneralInfo.Velocity : FixedVector2::Zero();
    // With its box closed, a melee attack still follows its owner and a projectile stands still.
    if (!flight.Box.Enabled) return base;
    FixedVector2 velocity = OwnVelocity(frame, flight, owner);
    if (flight.ActiveCharge) velocity *= flight.ChargeMultipliers.velocityMultiplier;
    velocity *= owner.CharacterModifierInfo.ActiveModifier.Size.GetValue();
    // Added last, so that charge and size scale only the attack's own part: 10 with a charge of
    // 1.5 and a size of 2 is 30, plus 3 from the owner is 33.
    velocity += base;
    // Where the last velocity goes into the next, charge and size count again on every tick.
    constexpr int fastest = 1000;
    return {FixedMath::Clamp(velocity.X, -fastest, fastest), FixedMath::Clamp(velocity.Y, -fastest, fastest)};
}

static void HandleCollisions(
    Frame& frame, Attack& attack, const AttackData& data, FixedVector2& moveAmount, FixedVector2& velocity) {
    const CollisionInfo& contact = attack.CollisionInfo;
    if (!contact.horizontal() && !contact.vertical()) return;
    if (data.Event.DestroyOnCollision) {
        frame.DestroyAttack(&attack);
    } else if (!data.Physics.BounceEnabled) {
        velocity = moveAmount = FixedVector2::Zero();
    } else {
        if (contact.horizontal()) {
            velocity.X = -velocity.X;
            moveAmount.X = -moveAmount.X;
        }
        if (contact.vertical()) {
            const Fixed speed =
                FixedMath::Abs(data.Physics.BounceVelocityY != 0 ? data.Physics.BounceVelocityY : velocity.Y);
            velocity.Y = contact.below ? speed : -speed;
            moveAmount.Y = velocity.Y * frame.DeltaTime();
        }
    }
}

// The way of one tick, in as many passes as it has bounces.
static void MoveThroughArena(Frame& frame, Attack& attack, const AttackData& data, FixedVector2& velocity) {
    constexpr int mostPasses = 8;
    constexpr Fixed smallMove = 0.01_fp;
    constexpr bool slopesAreWalls = true;
    FixedVector2 moveAmount = velocity * frame.DeltaTime();
    Fixed travelled = 0;
    for (int pass = 0; pass < mostPasses; ++pass) {
        const Fixed length = moveAmount.Magnitude();
        if (pass > 0 && travelled + smallMove >= length) return;
        attack.CollisionInfo.Reset();
        attack.CollisionInfo.moveDir = FixedMath::ToSign(velocity.X);
        RayCastController::PlaceRays(
            attack.Transform2D.Position, attack.DynamicBody.Shape.BoxExtents, attack.ControllerInfo);
        // moveAmount is the way of the whole tick, so the part already covered comes off: 0.2 of
        // 0.5 leaves 0.6 of it, which is 0.3. A length of 0 is not divided by.
        RayCastController::Sweep sweep{frame, attack.ControllerInfo, attack.CollisionInfo,
            length > 0 ? moveAmount * (Fixed(1) - travelled / length) : moveAmount, attack.CollisionInfo.moveDir,
            slopesAreWalls};
        sweep.HorizontalCollisions(data.Physics.CollisionMaskHorizontal);
        sweep.VerticalCollisions(data.Physics.CollisionMaskVertical, FixedVector2::Zero());
        attack.Transform2D.Position += sweep.moveAmount;
        const Fixed progress = sweep.moveAmount.Magnitude();
        travelled += progress;
        HandleCollisions(frame, attack, data, moveAmount, velocity);
        // Blocked on the spot, it waits for the next tick with its new velocity, instead of
        // turning back and forth in the passes left.
        if (progress == 0) return;
    }
}

Flight FlightOf(const Attack& attack) {
    const AttackFields& fields = attack.Fields;
    return {.Data = *fields.AttackData(),
        .Box = attack.AttackBoxData,
        .Position = attack.Transform2D.Position,
        .Velocity = fields.Velocity,
        .FaceDir = fields.faceDir,
        .InitialVelocityDone = fields.InitialVelocityDone,
        .ActiveCharge = fields.ActiveCharge,
        .ChargeMultipliers = fields.ChargeMultipliers};
}

void Update(Frame& frame, Attack& attack, const Character& owner) {
    AttackFields& fields = attack.Fields;
    const AttackData& data = *fields.AttackData();
    FixedVector2 velocity = CalculateVelocity(frame, FlightOf(attack), owner);
    // Only now, as CalculateVelocity must still see the flag unset on the first tick of an open
    // box.
    if (attack.AttackBoxData.Enabled) fields.InitialVelocityDone = true;
    if (data.Physics.Enabled) MoveThroughArena(frame, attack, data, velocity);
    else attack.DynamicBody.Velocity = velocity;
    fields.Velocity = velocity;
}

}  // namespace vorlan::sim::AttackController
