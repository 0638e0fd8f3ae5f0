#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/CharacterBotRecoveryInfo.h"

#include <boost/container/static_vector.hpp>

#include <vector>

// How bots come back to the arena: for the whole game, for each difficulty and for each character.
namespace vorlan::sim {

class Frame;
struct Character;
struct EdgeGrab;

struct BotRecoveryDirectionConfiguration {
    CharacterBotRecoveryDirection Direction = CharacterBotRecoveryDirection::Low;
    Fixed ThresholdSwitchY = 0;  // half the height of the band around the target
    bool Loopable = false;
    std::vector<BotRecoveryDirectionPattern> Pattern;
};
VORLAN_DESCRIBE(BotRecoveryDirectionConfiguration, (), (Direction, ThresholdSwitchY, Loopable, Pattern))

struct BotRecoveryConfiguration {
    float RaycastDownDistance = 20;
    std::vector<BotRecoveryDirectionConfiguration> DirectionConfiguration;

    const BotRecoveryDirectionConfiguration* GetDirectionConfiguration(CharacterBotRecoveryDirection direction) const;
};
VORLAN_DESCRIBE(BotRecoveryConfiguration, (), (RaycastDownDistance, DirectionConfiguration))

struct BotDifficultyRecoveryContentLevelsConfiguration {
    BotRecoveryContentLevels ContentLevel = BotRecoveryContentLevels::None;
    Fixed Probability = 0;
};
VORLAN_DESCRIBE(BotDifficultyRecoveryContentLevelsConfiguration, (), (ContentLevel, Probability))

struct BotDifficultyRecoveryConfiguration {
    Fixed UseSpecialUpProbability = 0.5_fp;
    Fixed UseDodgeProbability = 0.5_fp;
    // With one of these the bot saves its special climb as long as it can jump.
    std::vector<BotRecoveryContentLevels> KeepSpecialUpWithLevels = {
        BotRecoveryContentLevels::DodgeAttacks, BotRecoveryContentLevels::EdgeGuardDuringRecovery};
    std::vector<BotDifficultyRecoveryContentLevelsConfiguration> ContentLevels;

    bool ExecuteSpecialUp(Frame& frame) const;
    bool CanExecuteDodge(Frame& frame) const;
    bool KeepSpecialUp(const Character& bot) const;
};
VORLAN_DESCRIBE(BotDifficultyRecoveryConfiguration, (),
    (UseSpecialUpProbability, UseDodgeProbability, KeepSpecialUpWithLevels, ContentLevels))

struct CharacterBotRecoveryPathInfoData {
    CharacterBotRecoveryPaths Path = CharacterBotRecoveryPaths::None;
    Fixed Percentage = 0;  // a weight
};
VORLAN_DESCRIBE(CharacterBotRecoveryPathInfoData, (), (Path, Percentage))

struct CharacterBotRecoveryPathData {
    std::vector<CharacterBotRecoveryPathInfoData> Paths = {{CharacterBotRecoveryPaths::Low, Fixed(1) / 3},
        {CharacterBotRecoveryPaths::Middle, Fixed(1) / 3}, {CharacterBotRecoveryPaths::High, Fixed(1) / 3}};

    CharacterBotRecoveryPaths GetRandomPath(Frame& frame, CharacterBotRecoveryPaths pathToExclude) const;
    CharacterBotRecoveryPaths GetSafestPath(
        const Frame& frame, const Character& bot, const EdgeGrab& edge, CharacterBotRecoveryPaths pathToExclude) const;
};
VORLAN_DESCRIBE(CharacterBotRecoveryPathData, (), (Paths))

struct CharacterBotRecoveryData {
    bool RecalculatePath = false;  // plan anew when reality drifts away
    CharacterBotRecoveryPathData PathData;
    CharacterBotRecoveryActionJumpLink JumpState;
    CharacterBotRecoveryActionDodgeLink DodgeState;
    std::vector<CharacterBotRecoveryActionLink> RecoveryStates;  // specials, the preferred first
};
VORLAN_DESCRIBE(CharacterBotRecoveryData, (), (RecalculatePath, PathData, JumpState, DodgeState, RecoveryStates))

// Rolls what a difficulty unlocks for one recovery.
void RollContentLevels(
    Frame& frame, const BotDifficultyRecoveryConfiguration& config, CharacterBotRecoveryContentLevels& levels);
bool HasContentLevel(const CharacterBotRecoveryContentLevels& levels, BotRecoveryContentLevels level);

// The place of an edge's approach point.
FixedVector2 GetPathLocation(const Frame& frame, const EdgeGrab& edge, CharacterBotRecoveryPaths path);

}  // namespace vorlan::sim
