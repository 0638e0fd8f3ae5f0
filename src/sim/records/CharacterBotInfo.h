#pragma once

#include "sim/records/CharacterBotCombatInfo.h"
#include "sim/records/CharacterBotRecoveryInfo.h"

namespace vorlan::sim {

// What the bot is busy with. Nothing depends on it.
enum class CharacterBotState : int32_t { Idle, Patrolling, Knockback, Recovering, Attacking, Defending };
VORLAN_DESCRIBE_ENUM(CharacterBotState, Idle, Patrolling, Knockback, Recovering, Attacking, Defending)

struct CharacterBotTargetInfo {
    FixedVector2 Position;
    EntityRefCharacter Opponent;
    Bool32 MoveTowardsTarget;  // still on its way

    static constexpr int32_t HashSeed = 131;
    bool HasOpponent() const { return !Opponent.IsNone(); }
};
VORLAN_DESCRIBE(CharacterBotTargetInfo, (), (Position, Opponent, MoveTowardsTarget))

// The bot that steers a character. Every character has one, as a bot stands in for an absent player.
struct CharacterBotInfo {
    Bool32 IsBot;
    CharacterBotState BotState;
    Bool32 ExecuteHFSM;   // off without bot data, and once the player has given up
    Bool32 UseBotsArray;  // comes from the match's list of bots
    int32_t BotIndex;     // its place there
    Input BotInput;       // of this tick
    EntityRefCharacter ClosestOpponent;
    CharacterBotTargetInfo Targets;
    CharacterBotRecoveryInfo RecoveryInfo;
    CharacterBotCombatInfo CombatInfo;
    CharacterEdgeGuardingInfo EdgeGuardInfo;
    AssetRefBotDifficultyConfiguration Difficulty_;

    static constexpr int32_t HashSeed = 127;
    const BotDifficultyConfiguration* Difficulty() const;
};
VORLAN_DESCRIBE(CharacterBotInfo, (),
    (IsBot, BotState, ExecuteHFSM, UseBotsArray, BotIndex, BotInput, ClosestOpponent, Targets, RecoveryInfo, CombatInfo,
        EdgeGuardInfo, Difficulty_))
static_assert(std::has_unique_object_representations_v<CharacterBotInfo>);

}  // namespace vorlan::sim
