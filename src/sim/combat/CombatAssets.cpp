/*
 * Registers seven combat configuration types with SimAssetTypes, each under a string equal to its
 * C++ type name. RegisterCombatAssets is the single entry point and keeps no state of its own.
 * Renaming a class leaves its string as it was, so the registered name changes only when the
 * literal is edited.
 */
#include "sim/combat/CombatAssets.h"

#include "sim/character/CharacterEffectData.h"
#include "sim/combat/AttackData.h"
#include "sim/combat/GameModifierConfiguration.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/combat/ItemSpec.h"
#include "sim/combat/KnockbackConfiguration.h"
#include "sim/combat/PlayerAttributesConfiguration.h"
#include "sim/combat/PlayerModifierConfiguration.h"
#include "sim/kernel/SimAssetTypes.h"

namespace vorlan::sim {

void RegisterCombatAssets() {
    SimAssetTypes::Add<AttackData>("AttackData");
    SimAssetTypes::Add<GameModifierConfiguration>("GameModifierConfiguration");
    SimAssetTypes::Add<ItemConfiguration>("ItemConfiguration");
    SimAssetTypes::Add<ItemSpec>("ItemSpec");
    SimAssetTypes::Add<KnockbackConfiguration>("KnockbackConfiguration");
    SimAssetTypes::Add<PlayerAttributesConfiguration>("PlayerAttributesConfiguration");
    SimAssetTypes::Add<PlayerModifierConfiguration>("PlayerModifierConfiguration");
}

}  // namespace vorlan::sim
