#pragma once

#include "sim/records/References.h"

namespace vorlan::sim {

class Frame;
struct Character;

// Makes the character a bot, or starts its bot anew. Without a difficulty it gets that of the match.
void SetupHFSM(Frame& frame, Character& character, AssetRefBotDifficultyConfiguration difficulty);

}  // namespace vorlan::sim
