#pragma once

#include "services/accounts/EnvironmentConfig.h"

#include <string>
#include <vector>

namespace vorlan {

// How far the level of a bot may lie from that of the player's fighter.
struct RankedConfigBotLevelConfig {
    int32_t LowerLevelDifference = 0;
    int32_t HigherLevelDifference = 0;
};
VORLAN_DESCRIBE(RankedConfigBotLevelConfig, (), (LowerLevelDifference, HigherLevelDifference))

// The bots that players of like rating meet when nobody else comes.
struct RankedConfigBotConfig {
    float TimeToReplaceMin = 0;  // seconds before a room that waits is closed and filled with bots
    float TimeToReplaceMax = 0;
    bool OnlyAgainstOnlineBot = false;  // these players never search for people
    int32_t MinEloValue = 0;            // of the players, both included
    int32_t MaxEloValue = 0;
    int32_t BotEloMaxDifference = 0;
    RankedConfigBotLevelConfig LevelConfig;
    std::string Difficulty;
    std::string GameType;  // the usual one when empty

    bool IsValid(int eloRank) const { return MinEloValue <= eloRank && eloRank <= MaxEloValue; }
    bool ForcedReplaceWithBots() const { return OnlyAgainstOnlineBot; }
    bool HasTimeToReplace() const { return TimeToReplaceMin > 0 || TimeToReplaceMax > 0; }
};
VORLAN_DESCRIBE(RankedConfigBotConfig, (),
    (TimeToReplaceMin, TimeToReplaceMax, OnlyAgainstOnlineBot, MinEloValue, MaxEloValue, BotEloMaxDifference,
        LevelConfig, Difficulty, GameType))

// How ranked matches find their players, and what they do to ratings.
struct RankedConfig : EnvironmentConfig {
    bool Enabled = false;
    int32_t Margin = 0;                      // players look further for each other until they are so far apart
    int32_t MarginIncrement = 0;             // with each step
    float WaitTimeToIncreaseBounderies = 0;  // seconds between the steps
    bool ReplaceWithBotsEnabled = false;
    std::vector<RankedConfigBotConfig> BotConfig;
    int32_t MinEloDelta = 1;  // what a match changes at least and at most
    int32_t MaxEloDelta = 32;
    int32_t EloBaseValue = 32;
    int32_t EloProbabilityRange = 400;  // a lead that makes a win ten times as likely as a loss

    const RankedConfigBotConfig* GetBotConfig(int rankedElo) const;  // none when no bracket has this rating
};
VORLAN_DESCRIBE(RankedConfig, (EnvironmentConfig),
    (Enabled, Margin, MarginIncrement, WaitTimeToIncreaseBounderies, ReplaceWithBotsEnabled, BotConfig, MinEloDelta,
        MaxEloDelta, EloBaseValue, EloProbabilityRange))

// The rating with which a player looks for others. One who is better than his fighter counts for a little more than it.
int CalculateMatchMakingRating(int playerElo, int characterElo);

// That the second of two ratings beats the first.
float EloProbability(float rating1, float rating2, const RankedConfig& config);
int EloReward(int ownRating, int otherRating, const RankedConfig& config);  // what a team gains if it wins
// A player's rating after a match in which his team could have gained this reward.
int RatingAfterMatch(int rankedElo, int reward, bool hasWon, const RankedConfig& config);

}  // namespace vorlan
