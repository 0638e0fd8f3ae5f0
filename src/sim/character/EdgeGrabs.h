#pragma once

#include "sim/tuning/EdgeGrabData.h"

// Ledges: who may hang on one, how it hangs and how it lets go.
namespace vorlan::sim {

class Frame;
struct Character;
struct EdgeGrab;
struct CharacterStateData;

const EdgeGrabInfoData& GetConfig(const Frame& frame, const EdgeGrab& edgeGrab);

// On every tick on which the character touches the ledge. False when it may not grab it now.
bool RequestEdgeGrab(Character& character, EdgeGrab& edgeGrab);

// After every change of state: a character that reached for a ledge hangs on it, one that jumps or is hit lets go.
void HandleEdgegrabState(Frame& frame, Character& character, const CharacterStateData& state);

// Whether the character hangs on a ledge or is about to. A link that leads nowhere any more is dropped.
bool HoldsEdge(Frame& frame, Character& character);
void ReleaseEdge(Frame& frame, Character& character);

// Whether a place lies further out than the arena's ledges: whoever is there falls.
bool IsOverTheEdge(const Frame& frame, FixedVector2 place);

}  // namespace vorlan::sim
