#pragma once

#include "sim/frame/Frame.h"

// Characters that hold others: by hand, pulled to an attack, or swallowed. Every hold names both sides, and whatever
// ends it clears both.
namespace vorlan::sim {

void OnHitGrab(const Frame& frame, Character& defender, const Attack& attack, Character& attacker);
void OnHitRemoteGrab(const Frame& frame, Character& defender, const Attack& attack, Character& attacker);
void OnHitAbsorb(Frame& frame, Character& defender, const Attack& attack, Character& attacker);

// Each tick of the held one: it stays in its holder's hands, or gets away when its time is over.
void ExecuteAbsorbLogic(Frame& frame, Character& character);
void ExecuteGrabLogic(Frame& frame, Character& character);

// Frees a grabbed character that is hit. Its grabber lets go as well, unless it is throwing: then the throw goes on.
void ReleaseGrabbed(Frame& frame, Character& defender);

// Lets the absorber of this character and all that it has absorbed itself go their ways.
void ReleaseAbsorbs(Frame& frame, Character& character);

// Ends everything that holds this character or is held by it.
void ReleaseHolds(Frame& frame, Character& character);

}  // namespace vorlan::sim
