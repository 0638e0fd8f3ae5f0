#pragma once

#include "services/accounts/RankedConfig.h"
#include "sim/records/References.h"

// The bots that a rating's bracket asks for, drawn anew at each call.
namespace vorlan {

int GetRandomBotElo(const RankedConfigBotConfig& bracket, int playersElo);
int CalculateBotLevel(const RankedConfigBotLevelConfig& rule, int characterLevel);
// The one that the bracket names, else any but the one for training.
sim::BotDifficultyConfigurationLink GetDifficulty(const RankedConfigBotConfig& bracket);
sim::AbstractGameTypeLink GetGameType(const RankedConfigBotConfig& bracket, const sim::AbstractGameTypeLink& otherwise);

}  // namespace vorlan
