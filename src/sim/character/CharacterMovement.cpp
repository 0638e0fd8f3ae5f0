/*
 * Turns the movement values of a character's asset into the speeds, heights and velocities of this
 * tick. A value passes from the asset through the character's agility points, and for speeds and
 * air acceleration also through the merged speed modifier. The functions for jumps, falling,
 * steering and air dodges build on these values and on ground contact, the input and the age of
 * the state. Most hand the new velocity back, and it is for the caller to store it.
 */
#include "sim/character/CharacterMovement.h"

#include "sim/character/CharacterController.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStatus.h"
#include "sim/frame/Frame.h"
#include "sim/frame/SimMethods.h"
#include "sim/tuning/CharacterConfiguration.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

namespace vorlan::sim {

namespace {

using Curves = PlayerAttributesAgilityConfiguration;
using Points = PlayerAgilityAttributes;

}  // namespace

// The values as the asset has them, before points and modifiers. They are shared by all characters
// of the kind.
static const CharacterMovement& MovementOf(const Character& character) {
    return character.Fields.CharacterData()->Movement;
}

// What the character's attribute points make of a value of its asset.
static Fixed Scaled(const Frame& frame, const Character& character, Fixed base,
    PlayerAttributeConfiguration Curves::* curve, Fixed Points::* points) {
    // The curve and the points come as two separate members, so a caller has to name a pair that
    // belongs together; nothing here compares them.
    const PlayerAttributesConfiguration& config = *frame.RuntimeConfig().AttributesConfiguration();
    Fixed invested = character.CharacterInfo.Attributes.Agility.*points;
    return (config.Agility.*curve).Calculate(base, invested, config.MaxPoints);
}

// Comes from the merged modifier, so a new one counts only after the next merge. Gravity, jump
// heights and falling speed don't use it.
Fixed SpeedMultiplier(const Character& character) {
    return character.CharacterModifierInfo.ActiveModifier.Speed.GetValue();
}

// A jump off a ledge is always a whole one, or a stick that points to the arena would never bring anybody up.
static bool IsLetGoEarly(const Character& character, const Input& input) {
    if (character.CharacterInfo.LastState == CharacterStateType::Hang) return false;
    // With a JumpHopTillFrame of 5, letting go at a FramesAlive of 4 makes a hop, and at 5 the
    // jump stays whole.
    return !input.Jump.IsDown() && character.CharacterState.FramesAlive < MovementOf(character).JumpHopTillFrame;
}

static const CharacterAirDodgeConfiguration& AirDodgeOf(const Frame& frame) {
    return frame.RuntimeConfig().GameData->CharacterConfiguration->AirDodgeConfiguration;
}

Fixed GetGroundSpeed(const Frame& frame, const Character& character) {
    Fixed base = MovementOf(character).GroundSpeed;
    return Scaled(frame, character, base, &Curves::GroundSpeed, &Points::GroundSpeed) * SpeedMultiplier(character);
}

Fixed GetAirSpeed(const Frame& frame, const Character& character) {
    Fixed base = MovementOf(character).AirSpeed;
    return Scaled(frame, character, base, &Curves::AirSpeed, &Points::AirSpeed) * SpeedMultiplier(character);
}

// Grows with the same modifier as the air speed, so a character made twice as fast still needs the
// same time to reach its top speed.
Fixed GetAirAcceleration(const Frame& frame, const Character& character) {
    Fixed base = MovementOf(character).AirAcceleration;
    return Scaled(frame, character, base, &Curves::AirAcceleration, &Points::AirAcceleration) *
           SpeedMultiplier(character);
}

Fixed GetGravity(const Frame& frame, const Character& character) {
    Fixed base = MovementOf(character).Gravity;
    // Never above zero, whichever sign the asset uses, so it can be added to an upward velocity as
    // it is.
    return -FixedMath::Abs(Scaled(frame, character, base, &Curves::Gravity, &Points::Gravity));
}

Fixed GetJumpHeight(const Frame& frame, const Character& character) {
    Fixed base = MovementOf(character).JumpHeight;
    return Scaled(frame, character, base, &Curves::JumpHeight, &Points::JumpHeight);
}

Fixed GetJumpAirHeight(const Frame& frame, const Character& character) {
    Fixed base = MovementOf(character).JumpAirHeight;
    return Scaled(frame, character, base, &Curves::JumpAirHeight, &Points::JumpAirHeight);
}

Fixed GetFallingSpeed(const Frame& frame, const Character& character) {
    Fixed base = MovementOf(character).FallingSpeed;
    return Scaled(frame, character, base, &Curves::MaxFallingSpeed, &Points::MaxFallingSpeed);
}

// The lag itself is the base value here, and the result is cut to whole ticks.
int CalculateAttackLandLag(const Frame& frame, const Character& character, int lag) {
    return Scaled(frame, character, Fixed(lag), &Curves::LandLagReduction, &Points::LandLagReduction).ToInt();
}

Fixed AccelerateX(const Frame& frame, const Character& character, FixedVector2 directional, Fixed velocityX) {
    // On the ground the stick sets the speed at once and the old velocity doesn't matter.
    if (character.CollisionInfo.below) return GetGroundSpeed(frame, character) * directional.X;
    Fixed target = GetAirSpeed(frame, character) * directional.X;
    // In the air the velocity only moves towards its target. With an acceleration of 30 and a tick
    // of 0.02 the step is 0.6: from 5 towards 8 it becomes 5.6, and with the stick at half,
    // towards 4, it becomes 4.4.
    return MoveTowards(velocityX, target, GetAirAcceleration(frame, character) * frame.DeltaTime());
}

Fixed DecelerateX(const Frame& frame, const Character& character, Fixed velocityX) {
    if (character.CollisionInfo.below) return 0;
    // AirFriction is taken straight from the asset, so neither points nor modifiers change how a
    // character drifts to a halt.
    return MoveTowards(velocityX, 0, MovementOf(character).AirFriction * frame.DeltaTime());
}

// Picks between two velocities that must already stand in ControllerInfo. The flag notes that the
// hop has been given.
Fixed GetGroundJumpVelocity(Character& character, const Input& input) {
    const ControllerInfo& info = character.CharacterInfo.ControllerInfo;
    if (!IsLetGoEarly(character, input)) return info.MaxGroundJumpVelocity;
    character.CharacterState.ShortHopDone = true;
    return info.MinGroundJumpVelocity;
}

void MigrateGroundJumpToHop(const Character& character, const Input& input, bool& shortHopDone, Fixed& velocityY) {
    // Catches a jump that began whole and whose button is let go while the hop is still allowed.
    if (shortHopDone || !character.CharacterState.StateTypeDone || !IsLetGoEarly(character, input)) return;
    if (!CheckCharacterState(character, CharacterStateType::Jump)) return;
    // Without this the velocity would be set anew on each further tick of the window, and the
    // character would rise too far.
    shortHopDone = true;
    // Replaces the velocity and doesn't subtract: a character rising at 12 with a minimum of 7
    // goes on at 7.
    velocityY = character.CharacterInfo.ControllerInfo.MinGroundJumpVelocity;
}

void CapFallingSpeed(const Frame& frame, const Character& character, Fixed& velocityY) {
    // A rise is never capped. With a falling speed of 10, -14 becomes -10 and -6 stays.
    if (velocityY >= 0) return;
    velocityY = FixedMath::Max(velocityY, -FixedMath::Abs(GetFallingSpeed(frame, character)));
}

FixedVector2 DirectionalAirDodge(const Frame& frame, const Input& input, const Character& character) {
    const CharacterAirDodgeConfiguration& config = AirDodgeOf(frame);
    FixedVector2 direction = input.Directional;
    // Just one of the factors applies, so a diagonal upwards isn't weakened twice. Straight
    // sideways or down keeps its full strength.
    if (direction.X != 0 && direction.Y != 0) direction = direction * config.DiagonalStrength;
    else if (direction.Y > 0) direction = direction * config.UpStrength;
    Fixed speed = Scaled(frame, character, config.Speed, &Curves::AirDodgeSpeed, &Points::AirDodgeSpeed);
    // With the stick at rest this is zero, and the dodge stays on the spot.
    return direction * (speed * SpeedMultiplier(character));
}

FixedVector2 DirectionalAirDodgeFriction(const Frame& frame, const Input& input, Character& character) {
    // Raising this number keeps gravity away longer and also brakes the sideways motion harder. At
    // 12 and a tick of 0.02, X loses 0.24 per tick, from the first tick on, while Y is left as it
    // is until FramesAlive reaches 12.
    int32_t gravityAfter = AirDodgeOf(frame).GravityAfterFrames;
    FixedVector2 velocity = character.CharacterInfo.GeneralInfo.Velocity;
    if (character.CharacterState.FramesAlive >= gravityAfter)
        velocity.Y = CharacterController::GetCharacterYVelocity(frame, input, character, velocity.Y);
    // The one number says when gravity comes back and how fast the dodge slows down.
    velocity.X = MoveTowards(velocity.X, 0, Fixed(gravityAfter) * frame.DeltaTime());
    return velocity;
}

}  // namespace vorlan::sim
