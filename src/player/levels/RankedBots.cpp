/*
 * Picks a rating, level, difficulty and game mode for bots from the settings of a ranked bracket.
 * Numbers are drawn from a window around the player's own, and names are matched with the offered
 * assets regardless of case. The functions share no state and can be called in any order.
 */
#include "player/levels/RankedBots.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/objects/Random.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/frame/AbstractGameType.h"

#include <algorithm>
#include <cstdlib>

namespace vorlan {

int GetRandomBotElo(const RankedConfigBotConfig& bracket, int playersElo) {
    // A difference of 0 counts as 50, and the sign is ignored. For a player at 20 the window
    // starts at -30, and draws below 0 become 0.
    const int difference = bracket.BotEloMaxDifference != 0 ? std::abs(bracket.BotEloMaxDifference) : 50;
    return std::max(RandomInt(playersElo - difference, playersElo + difference), 0);
}

int CalculateBotLevel(const RankedConfigBotLevelConfig& rule, int characterLevel) {
    constexpr int HighestLevel = 50;
    const int lowest = std::max(characterLevel - rule.LowerLevelDifference, 0);
    // Level 48 with differences of 5 draws from 43 up to the cap of 50. If the lower bound is
    // already above the cap, it serves as the upper one too, so the bounds can't cross.
    return RandomInt(lowest, std::max(std::min(characterLevel + rule.HigherLevelDifference, HighestLevel), lowest));
}

sim::BotDifficultyConfigurationLink GetDifficulty(const RankedConfigBotConfig& bracket) {
    const VorlanManager& root = *VorlanManager::Instance();
    std::vector<sim::BotDifficultyConfigurationLink> others;
    for (const BotDifficultyMenuConfig& each : root.enabledBotDifficulties) {
        const sim::BotDifficultyConfiguration* difficulty = each.BotDifficulty.Instance();
        if (difficulty && EqualsIgnoreCase(difficulty->Difficulty, bracket.Difficulty)) return each.BotDifficulty;
        // Gathered on the way in case no name matches.
        if (each.BotDifficulty.Guid != root.trainingBotDifficulty.Guid) others.push_back(each.BotDifficulty);
    }
    LogError("Difficulty {0} not found for bracket: {1}-{2}! Please check the server-side ranked configuration!",
        bracket.Difficulty, bracket.MinEloValue, bracket.MaxEloValue);
    return others.empty() ? root.defaultBotDifficulty : GetRandomElement(others);
}

sim::AbstractGameTypeLink GetGameType(
    const RankedConfigBotConfig& bracket, const sim::AbstractGameTypeLink& otherwise) {
    if (bracket.GameType.empty()) return otherwise;
    for (const sim::AbstractGameTypeLink& type : VorlanManager::Instance()->gameModes) {
        const sim::AbstractGameType* asset = type.Instance();
        if (asset && EqualsIgnoreCase(asset->Name, bracket.GameType)) return type;
    }
    return {};
}

}  // namespace vorlan
