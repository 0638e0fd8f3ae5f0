/*
 * Registers the asset types of the bots under the names that content uses, and keeps a table from
 * node type to a function that lists the blackboard entries a node needs. SetEntries fills the
 * table and GetBlackboardEntries reads it.
 */
#include "sim/bots/BotAssets.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"

#include <map>
#include <typeindex>

namespace vorlan::sim {

// A static inside the function is built on first use, so SetEntries works even when called during
// static initialisation.
static auto& EntriesByNode() {
    static std::map<std::type_index, std::function<BotNodes::Entries(const SimAsset&)>> entries;
    return entries;
}

void BotNodes::SetEntries(const std::type_info& node, std::function<Entries(const SimAsset&)> entries) {
    EntriesByNode()[node] = std::move(entries);
}

std::vector<AIBlackboardEntry> GetBlackboardEntries(const SimAsset& node) {
    // typeid gives the node's dynamic type and must match exactly: a class derived from a
    // registered node gets no entries unless it has its own.
    auto found = EntriesByNode().find(typeid(node));
    return found == EntriesByNode().end() ? std::vector<AIBlackboardEntry>{} : found->second(node);
}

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
