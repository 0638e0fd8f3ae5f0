#pragma once

#include "sim/frame/Frame.h"

// What bots foresee of attacks. The match stays as it is, its random numbers included.
namespace vorlan::sim {

struct AttackData;

// The velocity that a running attack is about to get. What bounces may be taken to fly level, as nobody can tell where it
// will touch the ground.
FixedVector2 PredictVelocityFrame(Frame& frame, const Attack& attack, const Character& source, bool negotiateVelocityY);

// How near the attack would come to the opponent if it were made now; 0 when it would hit.
BoxCornersResult PredictShortestDistanceToCollideWithOpponent(
    Frame& frame, const AttackData& data, const Character& source, const Character& opponent, FixedVector2 hitboxSize);

// From a hit box at this place to the character; 0 when they touch.
BoxCornersResult GetDistanceToHitCharacter(
    const Character& character, FixedVector2 shapeExtents, FixedVector2 positionAttack);
bool CheckIfHitCharacter(const Character& character, const Attack& attack, FixedVector2 positionAttack);

}  // namespace vorlan::sim
