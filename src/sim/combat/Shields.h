#pragma once

#include "sim/frame/Frame.h"

// Hits that are met by a raised shield or by a counter.
namespace vorlan::sim {

void OnHitBlock(
    Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack, Character& attacker);
void OnHitCounter(
    Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack, Character& attacker);

// Empties the shield and leaves the character dizzy.
void ShieldBreak(Frame& frame, Character& character);

}  // namespace vorlan::sim
