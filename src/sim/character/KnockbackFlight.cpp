/*
 * Works out how a character flies after a hit. GetVelocity launches it on the first tick and
 * brakes and pulls it down on later ones, with Applied telling the two apart; Reflect then turns
 * the flight when the move has touched something. KnockbackInfo carries the state from tick to
 * tick: Velocity holds the launch speed as drag wears it down, and Gravity the fall gathered so
 * far, kept apart so that drag doesn't slow the fall.
 */
#include "sim/character/KnockbackFlight.h"

#include "sim/frame/Frame.h"
#include "sim/tuning/KnockbackConfiguration.h"

namespace vorlan::sim::KnockbackFlight {

// Units a second. The fastest must not fly past an arena's borders, which are 10 units thick, between two looks at them.
static constexpr Fixed LargestSpeed = 500;

static const KnockbackConfiguration& ConfigOf(const Frame& frame) { return *frame.RuntimeConfig().KnockbackConfig; }

static bool IsBetween(Fixed value, Fixed low, Fixed high) { return value >= low && value <= high; }

static FixedVector2 DirectionOf(Fixed radians) { return {FixedMath::Cos(radians), FixedMath::Sin(radians)}; }

// The change of vertical speed in one tick. A flat flight falls faster.
static Fixed GravityOf(const Frame& frame, Fixed flyingDegree) {
    // The degree is measured from straight up, so 90 is level flight. With a tick of 1/60 s the
    // fall grows by about 0.117 a tick when flat and 0.083 otherwise.
    Fixed gravity = IsBetween(flyingDegree, 70, 110) ? 7 : 5;
    return -gravity * frame.DeltaTime();
}

// The stick turns the launch towards itself, most when it stands square to it.
static FixedVector2 Steered(const Frame& frame, FixedVector2 direction, FixedVector2 stick) {
    // Without a direction there is no angle to turn by.
    if (stick == FixedVector2::Zero()) return direction;
    Fixed along = FixedMath::Abs(FixedVector2::Dot(direction, stick));
    int side = FixedMath::ToSign(FixedVector2::RadiansSigned(direction, stick));
    // With a largest angle of 18, a full stick square to the launch turns it by 18 degrees, one at
    // 45 degrees by (1 - 0.707) * 18 = 5.3, and one along or against it by nothing.
    Fixed turn = (Fixed(1) - along) * (side * ConfigOf(frame).MaximumDIAngle);
    return FixedVector2::Rotate(direction, FixedMath::DegToRad(turn));
}

static FixedVector2 Launch(const Frame& frame, Character& character) {
    CharacterKnockbackInfo& info = character.CharacterInfo.KnockbackInfo;
    FixedVector2 direction = DirectionOf(FixedMath::DegToRad(info.AttackDegree));
    direction.X = direction.X * info.Direction;
    direction = Steered(frame, direction, character.CharacterInfo.RawInput.Directional);
    // Checked after steering, because the stick can turn a flat launch into the ground. On level
    // ground (0.6, -0.8) becomes (0.6, 0.8).
    bool bounces = character.CollisionInfo.below && direction.Y < 0;
    if (bounces) direction = FixedVector2::Reflect(direction, character.CollisionInfo.normal);

    info.Applied = true;
    info.Gravity = 0;
    info.LaunchVector = direction;
    // The limit comes before the loss at the bounce: 600 is cut to 500, and a multiplier of 0.8
    // then leaves 400.
    info.Velocity = direction * FixedMath::Min(info.Power * ConfigOf(frame).VelocityPerPower, LargestSpeed);
    if (bounces) info.Velocity = info.Velocity * ConfigOf(frame).VelocityOnBounceMultiplier;
    return info.Velocity;
}

static FixedVector2 Fly(const Frame& frame, CharacterKnockbackInfo& info) {
    const KnockbackConfiguration& config = ConfigOf(frame);
    Fixed drag = (config.DragBase + info.Velocity.Magnitude() * config.DragPerVelocity) * frame.DeltaTime();
    // Stops at zero, so strong drag can't turn the flight around. With a base of 4 and 0.5 per
    // velocity, a speed of 20 loses 14 / 60 = 0.233 in a tick of 1/60 s.
    info.Velocity = FixedVector2::MoveTowards(info.Velocity, FixedVector2::Zero(), drag);
    // FlyingDegree is still that of the tick before, as GetVelocity renews it after this call.
    info.Gravity += GravityOf(frame, info.FlyingDegree);
    return {info.Velocity.X, info.Velocity.Y + info.Gravity};
}

// A move into a corner slides on when it is steeper than the wall it touches.
static bool Bounces(const CollisionInfo& collision, FixedVector2 moveAmount) {
    FixedVector2 normal = collision.normal;
    bool goesIntoWall = (collision.left && moveAmount.X < 0) || (collision.right && moveAmount.X > 0);
    bool followsNormal = FixedMath::Sign(moveAmount.Y) * FixedMath::Sign(normal.Y) > 0;
    if (moveAmount.Y == 0 || !goesIntoWall || !followsNormal) return true;

    FixedVector2 vertical = moveAmount.Y > 0 ? FixedVector2::Up() : FixedVector2::Down();
    FixedVector2 side = collision.left ? FixedVector2::Left() : FixedVector2::Right();
    // The wall's slope as a direction. For a wall on the right with normal (-0.8, 0.6) the angle
    // is 143.1, and 53.1 gives (0.6, 0.8), which leans 36.9 degrees from up. A rising move that
    // leans 16 degrees slides on; one that leans 53 bounces.
    FixedVector2 wall = DirectionOf(FixedMath::DegToRad(FixedVector2::Angle(normal, side) - 90));
    return FixedVector2::Angle(moveAmount.Normalized(), vertical) >= FixedVector2::Angle(wall, vertical);
}

FixedVector2 GetVelocity(const Frame& frame, Character& character) {
    CharacterKnockbackInfo& info = character.CharacterInfo.KnockbackInfo;
    FixedVector2 velocity = info.Applied ? Fly(frame, info) : Launch(frame, character);
    info.FlyingDegree = FixedVector2::Angle(velocity, FixedVector2::Up());
    return velocity;
}

void Reflect(const Frame& frame, Character& character, FixedVector2& moveAmount, FixedVector2& velocity) {
    const CollisionInfo& collision = character.CollisionInfo;
    if (!collision.horizontal() && !collision.vertical()) return;
    if (!Bounces(collision, moveAmount)) return;

    CharacterKnockbackInfo& info = character.CharacterInfo.KnockbackInfo;
    // The fall gathered so far led into the surface or along it, so it starts anew. The velocity
    // passed in already contains it and is turned as a whole.
    info.Gravity = 0;
    velocity = FixedVector2::Reflect(velocity, collision.normal);
    moveAmount = FixedVector2::Reflect(moveAmount, collision.normal);
    info.Velocity = FixedVector2::Reflect(info.Velocity, collision.normal);

    // Within 10 degrees of the surface itself the character keeps its speed. Otherwise both
    // velocities are slowed, so that the next tick's drag starts from the lower one.
    bool grazes = IsBetween(FixedVector2::Angle(velocity, collision.normal), 80, 100);
    if (grazes) return;
    velocity = velocity * ConfigOf(frame).VelocityOnBounceMultiplier;
    info.Velocity = info.Velocity * ConfigOf(frame).VelocityOnBounceMultiplier;
}

}  // namespace vorlan::sim::KnockbackFlight
