#pragma once

#include "sim/kernel/Fixed.h"

#include <cstdint>

// Characters that hold others: by hand, pulled to an attack, or swallowed. Every hold names both sides, and whatever
// ends it clears both.
namespace vorlan::sim {

class Frame;
struct Attack;
struct Character;

inline constexpr int32_t LongestGrab = 96;  // in ticks

bool IsGrabbing(const Character& character);
bool IsGrabbed(const Character& character);
bool IsAbsorbing(const Character& character);
bool IsAbsorbed(const Character& character);

void OnHitGrab(const Frame& frame, Character& defender, const Attack& attack, Character& attacker);
void OnHitRemoteGrab(const Frame& frame, Character& defender, const Attack& attack, Character& attacker);
void OnHitAbsorb(Frame& frame, Character& defender, const Attack& attack, Character& attacker);

// Each tick of the held one: it stays in its holder's hands, or gets away when its time is over. Then hands push both
// apart.
void ExecuteAbsorbLogic(Frame& frame, Character& character);
void ExecuteGrabLogic(Frame& frame, Character& character);

// Away from where it looks, as far as walls allow.
void PushBack(const Frame& frame, Character& character, Fixed upwards = 0);

void ReleaseGrabBoth(Character& attacker, Character& defender);
void ReleaseAbsorbBoth(Character& defender, Character& attacker);
// One side alone, when the other has let go already or is gone.
void ReleaseGrabDefender(Character& defender);
void ReleaseGrabAttacker(Character& attacker);

// Frees a grabbed character that is hit. Its grabber lets go as well, unless it is throwing: then the throw goes on.
void ReleaseGrabbed(Frame& frame, Character& defender);
// Lets the absorber of this character and all that it has absorbed itself go their ways.
void ReleaseAbsorbs(Frame& frame, Character& character);
// Ends everything that holds this character or is held by it.
void ReleaseHolds(Frame& frame, Character& character);
// Ends holds whose other side has left the match.
void ReleaseLostHolds(const Frame& frame, Character& character);

}  // namespace vorlan::sim
