#pragma once

#include "sim/frame/Frame.h"

// What a hit does to the fighter it reaches: damage, a short freeze, a launch.
namespace vorlan::sim {

// How hard a hit of this damage sends the defender, whose percentage already counts the hit.
Fixed KnockbackPower(const Frame& frame, const AttackInfo& attackInfo, const Character& defender);

// Whether the defender's state bears the hit without being launched.
bool ResistKnockback(const Character& defender, Fixed power, Fixed damage);

// The pause in which a hit is felt: for the defender, and for the attacker too when it hit with its body.
void OnHitCalculateFreezeFrames(
    const Frame& frame, Character& defender, Character& attacker, Fixed damage, const Attack& attack);

void OnHitDamage(
    Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack, Character& attacker);

}  // namespace vorlan::sim
