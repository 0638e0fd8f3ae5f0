/*
 * Makes the data types behind fighters, from attacks and states to creatures, edges and knockback,
 * known to SimAssetTypes, each under a text name equal to that of its C++ type.
 */
#include "sim/content/SimulationAssets.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/CreatureData.h"
#include "sim/kernel/SimAssetTypes.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterConfiguration.h"
#include "sim/tuning/CharacterSkinData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/KnockbackConfiguration.h"

namespace vorlan::sim {

void RegisterFighterAssets() {
    // The text is not derived from the type, so the compiler notices neither a misspelt name nor
    // one that is paired with the wrong type.
    SimAssetTypes::Add<AttackData>("AttackData");
    SimAssetTypes::Add<CharacterConfiguration>("CharacterConfiguration");
    SimAssetTypes::Add<CharacterSkinData>("CharacterSkinData");
    SimAssetTypes::Add<CharacterStateData>("CharacterStateData");
    SimAssetTypes::Add<CharacterStateGroupData>("CharacterStateGroupData");
    SimAssetTypes::Add<CharacterStateManager>("CharacterStateManager");
    SimAssetTypes::Add<CreatureData>("CreatureData");
    SimAssetTypes::Add<CustomAnimatorGraph>("CustomAnimatorGraph");
    SimAssetTypes::Add<EdgeConfiguration>("EdgeConfiguration");
    SimAssetTypes::Add<EdgeGrabData>("EdgeGrabData");
    SimAssetTypes::Add<KnockbackConfiguration>("KnockbackConfiguration");
}

}  // namespace vorlan::sim
