#pragma once

namespace vorlan::sim {

struct Entities;
struct Globals;
struct PlayerConfig;
struct SimFrameContext;

// What other players send is judged here, and nowhere else.

// Whether somebody may fight with this record. The room has already written his place and his team into it.
bool AcceptsPlayer(const PlayerConfig& config);

// Whether the match can go on from a state that a peer has sent: everything it names exists here, and what lives has
// what it needs to live.
bool CanContinueFrom(const SimFrameContext& context, const Globals& globals, const Entities& entities);

}  // namespace vorlan::sim
