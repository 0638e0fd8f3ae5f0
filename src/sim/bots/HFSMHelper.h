#pragma once

namespace vorlan::sim {

class Frame;
struct BotDifficultyConfiguration;
struct Character;

// Makes the character a bot, or starts its bot anew. Without a difficulty it gets that of the match.
void SetupHFSM(Frame& frame, Character& character, const BotDifficultyConfiguration* difficulty);

}  // namespace vorlan::sim
