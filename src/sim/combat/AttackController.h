#pragma once

#include "sim/frame/Frame.h"

// What attacks do by themselves: they open and close their boxes, and move with their owner, on their own way, or
// falling and bouncing through the arena.
namespace vorlan::sim {

struct AttackData;

namespace AttackController {

// What an attack's speed depends on. Those that are not in the match yet can be asked for theirs too.
struct Flight {
    const AttackData& Data;
    const AttackBoxData& Box;  // the current one
    FixedVector2 Position;
    FixedVector2 Velocity;  // of the last tick
    int32_t FaceDir;
    bool InitialVelocityDone;  // the first velocity may be drawn at random
    bool ActiveCharge;
    sim::ChargeMultipliers ChargeMultipliers;
};
Flight FlightOf(const Attack& attack);

// Keeps the attack's current box to the end of its window, then looks for the next.
void FindAttackBoxData(Attack& attack);

// Where a hit of the attack sends its target now, in degrees.
Fixed GetKnockbackDegree(const Attack& attack);

FixedVector2 CalculateVelocity(Frame& frame, const Flight& flight, const Character& owner);

// Works out the attack's velocity for this tick, and moves it when it has physics of its own.
void Update(Frame& frame, Attack& attack, const Character& owner);

}  // namespace AttackController
}  // namespace vorlan::sim
