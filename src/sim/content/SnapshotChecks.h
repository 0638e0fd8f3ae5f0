#pragma once

namespace vorlan::sim {

struct Entities;
struct Globals;
struct SimFrameContext;

// Whether the match can go on from a state that a peer has sent: everything it names exists here, and what lives has
// what it needs to live.
bool CanContinueFrom(const SimFrameContext& context, const Globals& globals, const Entities& entities);

}  // namespace vorlan::sim
