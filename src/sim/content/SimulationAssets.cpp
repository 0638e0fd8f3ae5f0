/*
 * Registers the simulation's asset types by name, once for the whole process.
 * RegisterSimulationAssets may be called repeatedly and from several threads; the first call runs
 * AddAll, which adds some types itself and leaves the rest to the functions for fighters, rules
 * and bots.
 */
#include "sim/content/SimulationAssets.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/bots/BotAssets.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/HFSM.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/kernel/SimAssetTypes.h"
#include "sim/kernel/SimCollider.h"
#include "sim/kernel/SimTemplate.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterConfiguration.h"
#include "sim/tuning/CharacterEffectData.h"
#include "sim/tuning/CharacterSkinData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/GameModifierConfiguration.h"
#include "sim/tuning/ItemSpec.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"
#include "sim/tuning/PlayerModifierConfiguration.h"
#include "sim/tuning/PointsData.h"
#include "sim/tuning/SystemLogger.h"

#include <mutex>

namespace vorlan::sim {

static void AddAll() {
    // Each name below is spelled like its type, but it is a plain string and doesn't follow when a
    // type is renamed.
    SimAssetTypes::Add<EffectConfig>("EffectConfig");
    SimAssetTypes::Add<GameData>("GameData");
    SimAssetTypes::Add<GameModifierConfiguration>("GameModifierConfiguration");
    SimAssetTypes::Add<ItemConfiguration>("ItemConfiguration");
    SimAssetTypes::Add<ItemSpec>("ItemSpec");
    SimAssetTypes::Add<MapConfig>("MapConfig");
    SimAssetTypes::Add<PlayerAttributesConfiguration>("PlayerAttributesConfiguration");
    SimAssetTypes::Add<PlayerData>("PlayerData");
    SimAssetTypes::Add<PlayerModifierConfiguration>("PlayerModifierConfiguration");
    SimAssetTypes::Add<PointsData>("PointsData");
    SimAssetTypes::Add<SimMapAsset>("SimMapAsset");
    SimAssetTypes::Add<SimTemplateAsset>("SimTemplateAsset");
    SimAssetTypes::Add<SystemLogger>("SystemLogger");
    RegisterFighterAssets();
    RegisterRuleAssets();
    RegisterBotAssets();
}

void RegisterSimulationAssets() {
    static std::once_flag isDone;
    // Callers that come meanwhile wait until AddAll is done. If it throws, the flag stays unset
    // and the next call tries again. Nothing that AddAll calls may come back here, or it would
    // wait for itself.
    std::call_once(isDone, AddAll);
}

}  // namespace vorlan::sim
