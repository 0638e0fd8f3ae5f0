/*
 * Defines one asset that keeps the match timings by value and reaches the rest, such as bots,
 * ledges and attributes, through links.
 */
#pragma once

#include "sim/kernel/Described.h"
#include "sim/records/References.h"

namespace vorlan::sim {

struct GeneralGameData {
    Fixed CountdownTime = 0;    // seconds before the match begins
    Fixed EndgameWaitTime = 0;  // seconds from its end to the victory scene
    // Counted in frames from here on, not in seconds as above.
    int32_t InitialSpawnDelayInFrames = 0;
    int32_t FramesWithoutInputReplace = 0;
    int32_t InvurnableFramesWhenRespawning = 0;
};
VORLAN_DESCRIBE(GeneralGameData, (),
    (CountdownTime, EndgameWaitTime, InitialSpawnDelayInFrames, FramesWithoutInputReplace,
        InvurnableFramesWhenRespawning))

// The settings that hold for every match.
struct GameData : SimAsset {
    // The type needs its sim:: because the member of the same name hides it inside this struct.
    sim::GeneralGameData GeneralGameData;
    HFSMRootLink BotHFSM;
    AIBlackboardInitializerLink BlackboardInitializer;
    BotConfigurationLink BotConfiguration;
    EdgeConfigurationLink EdgeConfiguration;
    CharacterConfigurationLink CharacterConfiguration;
    PlayerAttributesConfigurationLink AttributesConfiguration;
    GameModifierConfigurationLink ModifierConfiguration;
};
VORLAN_DESCRIBE(GameData, (SimAsset),
    (GeneralGameData, BotHFSM, BlackboardInitializer, BotConfiguration, EdgeConfiguration, CharacterConfiguration,
        AttributesConfiguration, ModifierConfiguration))

}  // namespace vorlan::sim
