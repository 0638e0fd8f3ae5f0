/*
 * Makes the character asset types known to SimAssetTypes, pairing each class with a name in a
 * single call.
 */
#include "sim/character/CharacterAssets.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterConfiguration.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterSkinData.h"
#include "sim/character/CharacterStateData.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/CustomAnimatorGraph.h"
#include "sim/character/EdgeGrabData.h"
#include "sim/combat/AttackData.h"
#include "sim/kernel/SimAssetTypes.h"
#include "sim/rules/CreatureData.h"

namespace vorlan::sim {

// Each string repeats the name of its class but is written out by hand, so renaming a class
// doesn't change the name it is registered under. A new character asset type needs a line of its
// own here.
void RegisterCharacterAssets() {
    SimAssetTypes::Add<CharacterConfiguration>("CharacterConfiguration");
    SimAssetTypes::Add<CharacterSkinData>("CharacterSkinData");
    SimAssetTypes::Add<CharacterStateData>("CharacterStateData");
    SimAssetTypes::Add<CharacterStateGroupData>("CharacterStateGroupData");
    SimAssetTypes::Add<CharacterStateManager>("CharacterStateManager");
    SimAssetTypes::Add<CustomAnimatorGraph>("CustomAnimatorGraph");
    SimAssetTypes::Add<EdgeConfiguration>("EdgeConfiguration");
    SimAssetTypes::Add<EdgeGrabData>("EdgeGrabData");
    SimAssetTypes::Add<EffectConfig>("EffectConfig");
    SimAssetTypes::Add<PlayerData>("PlayerData");
}

}  // namespace vorlan::sim
