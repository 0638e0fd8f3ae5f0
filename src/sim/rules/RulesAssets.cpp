/*
 * Makes the asset types of the rules known to SimAssetTypes under their names: game types, game
 * modes, creatures, maps and the tutorial with its steps. It keeps no state of its own, and the
 * work is one registration for each concrete type.
 */
#include "sim/rules/RulesAssets.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterSkinData.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/CustomAnimatorGraph.h"
#include "sim/character/EdgeGrabData.h"
#include "sim/combat/PlayerModifierConfiguration.h"
#include "sim/kernel/SimAssetTypes.h"
#include "sim/rules/CreatureData.h"
#include "sim/rules/MapConfig.h"
#include "sim/rules/SurvivalGameMode.h"
#include "sim/rules/TutorialStepData.h"

namespace vorlan::sim {

// The names are plain strings that the compiler doesn't compare with the types: renaming a class
// leaves its string as it was.
void RegisterRulesAssets() {
    SimAssetTypes::Add<LifeGameType>("LifeGameType");
    SimAssetTypes::Add<TimeGameType>("TimeGameType");
    SimAssetTypes::Add<VersusGameMode>("VersusGameMode");
    SimAssetTypes::Add<SurvivalGameMode>("SurvivalGameMode");
    SimAssetTypes::Add<CreatureData>("CreatureData");
    SimAssetTypes::Add<MapConfig>("MapConfig");
    SimAssetTypes::Add<TutorialData>("TutorialData");
    // Each kind of tutorial step is a type of its own and so has its own entry; a new kind needs
    // another line here.
    SimAssetTypes::Add<TutorialStepWaypointData>("TutorialStepWaypointData");
    SimAssetTypes::Add<TutorialStepSpawnBotData>("TutorialStepSpawnBotData");
    SimAssetTypes::Add<TutorialStepChooseCharacterData>("TutorialStepChooseCharacterData");
    SimAssetTypes::Add<TutorialStepReadMessageData>("TutorialStepReadMessageData");
    SimAssetTypes::Add<TutorialStepExecuteActionData>("TutorialStepExecuteActionData");
    SimAssetTypes::Add<TutorialStepKnockoutBordersData>("TutorialStepKnockoutBordersData");
    SimAssetTypes::Add<TutorialStepSetBotDamageData>("TutorialStepSetBotDamageData");
    SimAssetTypes::Add<TutorialStepWaitTimeData>("TutorialStepWaitTimeData");
    SimAssetTypes::Add<TutorialStepSetBotDifficultyData>("TutorialStepSetBotDifficultyData");
    SimAssetTypes::Add<TutorialStepKnockoutBotData>("TutorialStepKnockoutBotData");
}

}  // namespace vorlan::sim
