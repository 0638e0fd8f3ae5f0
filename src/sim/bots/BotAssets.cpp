#include "sim/bots/BotAssets.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"

namespace vorlan::sim {

void RegisterBotAssets() {
    SimAssetTypes::Add<HFSMRoot>("HFSMRoot");
    SimAssetTypes::Add<HFSMState>("HFSMState");
    SimAssetTypes::Add<HFSMTransitionSet>("HFSMTransitionSet");
    SimAssetTypes::Add<AIBlackboard>("AIBlackboard");
    SimAssetTypes::Add<AIBlackboardInitializer>("AIBlackboardInitializer");
    SimAssetTypes::Add<AIConfig>("AIConfig");
    SimAssetTypes::Add<BotConfiguration>("BotConfiguration");
    SimAssetTypes::Add<BotDifficultyConfiguration>("BotDifficultyConfiguration");
    SimAssetTypes::Add<CharacterBotData>("CharacterBotData");
    RegisterTargetNodes();
    RegisterCombatNodes();
    RegisterDefenceNodes();
    RegisterPatienceNodes();
    RegisterHabitNodes();
    RegisterRecoveryNodes();
    RegisterEdgeNodes();
    RegisterItemNodes();
    RegisterSpareNodes();
}

}  // namespace vorlan::sim
