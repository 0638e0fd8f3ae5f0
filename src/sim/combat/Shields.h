#pragma once

#include "sim/frame/Frame.h"

// Hits that are met by a raised shield or by a counter.
namespace vorlan::sim {

void OnHitBlock(
    Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack, Character& attacker);
void OnHitCounter(
    Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack, Character& attacker);

// The bot withstood the attack: its attacker stays open to a punishment for a while.
void SetAttackBlocked(const Frame& frame, Character& bot, const Attack& attack, const Character& attacker);

// Empties the shield and leaves the character dizzy.
void ShieldBreak(Frame& frame, Character& character);

}  // namespace vorlan::sim
