#pragma once

#include "sim/bots/BotCombatConfiguration.h"
#include "sim/bots/BotRecoveryConfiguration.h"

namespace vorlan::sim {

struct CharacterBotInfo;

// How far bots have brought their fighters: each pair is the lowest value and the first one beyond the highest.
struct BotRpgLevelConfiguration {
    std::array<int32_t, 2> CharacterLevel{};
    std::array<int32_t, 2> MinMaxEmpowerments{};
};
VORLAN_DESCRIBE(BotRpgLevelConfiguration, (), (CharacterLevel, MinMaxEmpowerments))

struct BotDifficultyConfiguration : SimAsset {
    std::string Difficulty;
    AIConfigLink DifficultyConfig;
    BotDifficultyRecoveryConfiguration RecoveryConfig;
    BotDifficultyCombatConfiguration CombatConfig;
    BotRpgLevelConfiguration RpgLevel;
};
VORLAN_DESCRIBE(
    BotDifficultyConfiguration, (SimAsset), (Difficulty, DifficultyConfig, RecoveryConfig, CombatConfig, RpgLevel))

// What all bots of the game have in common.
struct BotConfiguration : SimAsset {
    Fixed XAxisDistanceSensitivity = 0.5_fp;  // how far off still counts as there
    Fixed YAxisDistanceSensitivity = 0.5_fp;
    std::vector<BotDifficultyConfigurationLink> BotDynamicDifficulties;  // from the easiest up
    BotRecoveryConfiguration Recovery;
    BotCombatConfiguration Combat;

    // One step up or down from the current one, which stays when there is none.
    const BotDifficultyConfiguration* Step(const BotDifficultyConfiguration* current, bool harder) const;
};
VORLAN_DESCRIBE(BotConfiguration, (SimAsset),
    (XAxisDistanceSensitivity, YAxisDistanceSensitivity, BotDynamicDifficulties, Recovery, Combat))

// What a bot knows of the character that it steers.
struct CharacterBotData : SimAsset {
    CharacterBotRecoveryData RecoveryData;
    CharacterBotCombatData CombatData;
};
VORLAN_DESCRIBE(CharacterBotData, (SimAsset), (RecoveryData, CombatData))

const BotConfiguration& GetBotConfiguration(const Frame& frame);
// The bot's own, else that of the match, else the easiest.
const BotDifficultyConfiguration& GetDifficulty(const Frame& frame, const Character& bot);
void SetBotDifficulty(Character& character, const BotDifficultyConfiguration* difficulty);
// Empty for a character that no bot knows how to steer.
const CharacterBotData& GetBotData(const Character& bot);

// What it remembers and presses.
CharacterBotInfo& Info(Character& bot);
CharacterBotCombatInfo& Combat(Character& bot);
CharacterBotCombatAttackingInfo& Attacking(Character& bot);
CharacterBotCombatDodgeInfo& Dodge(Character& bot);
CharacterBotRecoveryInfo& Recovery(Character& bot);
Input& InputOf(Character& bot);

}  // namespace vorlan::sim
