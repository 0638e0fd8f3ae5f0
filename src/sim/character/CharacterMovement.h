#pragma once

#include "sim/kernel/Described.h"

namespace vorlan::sim {

class Frame;
struct Character;
struct Input;

// How a character runs, jumps and falls. Speeds in units per second, accelerations in units per second squared.
struct CharacterMovement {
    Fixed GroundSpeed = 0;
    Fixed GroundFriction = 0;  // kept for content; on the ground speed changes at once
    Fixed AirSpeed = 0;
    Fixed AirFriction = 0;
    Fixed AirAcceleration = 0;
    Fixed Gravity = 0;  // the sign doesn't matter
    Fixed JumpHeight = 0;
    Fixed JumpHopHeight = 0;
    Fixed JumpAirHeight = 0;
    int32_t JumpHopTillFrame = 0;  // a jump let go before this frame of its state becomes a hop
    Fixed FallingSpeed = 0;
};
VORLAN_DESCRIBE(CharacterMovement, (),
    (GroundSpeed, GroundFriction, AirSpeed, AirFriction, AirAcceleration, Gravity, JumpHeight, JumpHopHeight,
        JumpAirHeight, JumpHopTillFrame, FallingSpeed))

// The values above as this character has them now, with its attribute points and modifiers.
Fixed SpeedMultiplier(const Character& character);  // of its modifiers
Fixed GetGroundSpeed(const Frame& frame, const Character& character);
Fixed GetAirSpeed(const Frame& frame, const Character& character);
Fixed GetAirAcceleration(const Frame& frame, const Character& character);
Fixed GetGravity(const Frame& frame, const Character& character);  // never above 0
Fixed GetJumpHeight(const Frame& frame, const Character& character);
Fixed GetJumpAirHeight(const Frame& frame, const Character& character);
Fixed GetFallingSpeed(const Frame& frame, const Character& character);
int CalculateAttackLandLag(const Frame& frame, const Character& character, int lag);  // ticks

// One tick's horizontal speed, towards what the stick asks or towards rest.
Fixed AccelerateX(const Frame& frame, const Character& character, FixedVector2 directional, Fixed velocityX);
Fixed DecelerateX(const Frame& frame, const Character& character, Fixed velocityX);

// The speed at take-off: a hop's when the button is already up.
Fixed GetGroundJumpVelocity(Character& character, const Input& input);
// Turns a rising jump into a hop, once, when the button is let go early.
void MigrateGroundJumpToHop(const Character& character, const Input& input, bool& shortHopDone, Fixed& velocityY);
void CapFallingSpeed(const Frame& frame, const Character& character, Fixed& velocityY);

FixedVector2 DirectionalAirDodge(const Frame& frame, const Input& input, const Character& character);
FixedVector2 DirectionalAirDodgeFriction(const Frame& frame, const Input& input, Character& character);

}  // namespace vorlan::sim
