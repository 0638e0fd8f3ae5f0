/*
 * Enters the asset types of the rules, from game modes and game types to growth, matchmaking and
 * the tutorial, each under a name given as a string.
 */
#include "sim/content/SimulationAssets.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CreatureData.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/frame/FighterGrowth.h"
#include "sim/kernel/SimAssetTypes.h"
#include "sim/rules/LifeGameType.h"
#include "sim/rules/Matchmaking.h"
#include "sim/rules/SurvivalGameMode.h"
#include "sim/rules/TimeGameType.h"
#include "sim/rules/TutorialStepData.h"
#include "sim/rules/VersusGameMode.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/ItemSpec.h"
#include "sim/tuning/KnockbackConfiguration.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"
#include "sim/tuning/PlayerModifierConfiguration.h"
#include "sim/tuning/PointsData.h"
#include "sim/tuning/SystemLogger.h"

namespace vorlan::sim {

// The compiler doesn't compare the string with the type. A renamed class keeps its old name here
// until the string is changed too, and two strings that changed places would still compile.
void RegisterRuleAssets() {
    SimAssetTypes::Add<FighterGrowth>("FighterGrowth");
    SimAssetTypes::Add<LifeGameType>("LifeGameType");
    SimAssetTypes::Add<Matchmaking>("Matchmaking");
    SimAssetTypes::Add<SurvivalGameMode>("SurvivalGameMode");
    SimAssetTypes::Add<TimeGameType>("TimeGameType");
    // The tutorial holds a list of steps, and each kind of step has a line of its own below. A new
    // kind needs one as well, since nothing in this function derives the steps from the tutorial.
    SimAssetTypes::Add<TutorialData>("TutorialData");
    SimAssetTypes::Add<TutorialStepChooseCharacterData>("TutorialStepChooseCharacterData");
    SimAssetTypes::Add<TutorialStepExecuteActionData>("TutorialStepExecuteActionData");
    SimAssetTypes::Add<TutorialStepKnockoutBordersData>("TutorialStepKnockoutBordersData");
    SimAssetTypes::Add<TutorialStepKnockoutBotData>("TutorialStepKnockoutBotData");
    SimAssetTypes::Add<TutorialStepReadMessageData>("TutorialStepReadMessageData");
    SimAssetTypes::Add<TutorialStepSetBotDamageData>("TutorialStepSetBotDamageData");
    SimAssetTypes::Add<TutorialStepSetBotDifficultyData>("TutorialStepSetBotDifficultyData");
    SimAssetTypes::Add<TutorialStepSpawnBotData>("TutorialStepSpawnBotData");
    SimAssetTypes::Add<TutorialStepWaitTimeData>("TutorialStepWaitTimeData");
    SimAssetTypes::Add<TutorialStepWaypointData>("TutorialStepWaypointData");
    SimAssetTypes::Add<VersusGameMode>("VersusGameMode");
}

}  // namespace vorlan::sim
