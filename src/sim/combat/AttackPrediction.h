#pragma once

#include "sim/frame/Frame.h"

// What bots foresee of attacks. The match stays as it is, its random numbers included.
namespace vorlan::sim {

struct AttackData;

// The velocity that a running attack would get with this box.
FixedVector2 PredictVelocityFrame(Frame& frame, const Attack& attack, const Character& source, const AttackBoxData& box,
    FixedVector2 velocityLastFrame, bool negotiateVelocityY, bool initialVelocityDone);

// The same for an attack that `source` has yet to make.
FixedVector2 PredictVelocityFrame(Frame& frame, const Character& source, const AttackData& data,
    const AttackBoxData& box, FixedVector2 velocityLastFrame, FixedVector2 attackPosition, bool negotiateVelocityY,
    bool initialVelocityDone);

// How near the attack would come to the opponent if it were made now; 0 when it would hit.
BoxCornersResult PredictShortestDistanceToCollideWithOpponent(
    Frame& frame, const AttackData& data, const Character& source, const Character& opponent, FixedVector2 hitboxSize);

// From a hit box at this place to the character; 0 when they touch.
BoxCornersResult GetDistanceToHitCharacter(
    const Character& character, FixedVector2 shapeExtents, FixedVector2 positionAttack);
bool CheckIfHitCharacter(const Character& character, const Attack& attack, FixedVector2 positionAttack);

}  // namespace vorlan::sim
