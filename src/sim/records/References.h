#pragma once

#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/SimTemplate.h"
#include "sim/records/EntityRef.h"

// How the records of a match name entities and assets. Inside the frame an asset is named by its number
// (AssetRefX), inside other assets and match records by its GUID (XLink). Neither needs the asset's header.
namespace vorlan::sim {

#define VORLAN_ASSET_HANDLES(Type)         \
    struct Type;                           \
    using AssetRef##Type = AssetRef<Type>; \
    using Type##Link = AssetLink<Type>;

// Match
VORLAN_ASSET_HANDLES(GameData)
VORLAN_ASSET_HANDLES(PointsData)
VORLAN_ASSET_HANDLES(SystemLogger)

// Characters
VORLAN_ASSET_HANDLES(CharacterConfiguration)
VORLAN_ASSET_HANDLES(CharacterData)
VORLAN_ASSET_HANDLES(CharacterSkinData)
VORLAN_ASSET_HANDLES(CharacterStateData)
VORLAN_ASSET_HANDLES(CharacterStateGroupData)
VORLAN_ASSET_HANDLES(CharacterStateManager)
VORLAN_ASSET_HANDLES(CustomAnimatorGraph)
VORLAN_ASSET_HANDLES(EdgeConfiguration)
VORLAN_ASSET_HANDLES(EdgeGrabData)
VORLAN_ASSET_HANDLES(EffectConfig)
VORLAN_ASSET_HANDLES(PlayerData)

// Combat
VORLAN_ASSET_HANDLES(AttackData)
VORLAN_ASSET_HANDLES(GameModifierConfiguration)
VORLAN_ASSET_HANDLES(ItemConfiguration)
VORLAN_ASSET_HANDLES(ItemSpec)
VORLAN_ASSET_HANDLES(KnockbackConfiguration)
VORLAN_ASSET_HANDLES(PlayerAttributesConfiguration)
VORLAN_ASSET_HANDLES(PlayerModifierConfiguration)

// Rules
VORLAN_ASSET_HANDLES(AbstractGameMode)
VORLAN_ASSET_HANDLES(AbstractGameType)
VORLAN_ASSET_HANDLES(CreatureData)
VORLAN_ASSET_HANDLES(MapConfig)
VORLAN_ASSET_HANDLES(TutorialData)
VORLAN_ASSET_HANDLES(TutorialStepData)

// Bots
VORLAN_ASSET_HANDLES(AIAction)
VORLAN_ASSET_HANDLES(AIBlackboard)
VORLAN_ASSET_HANDLES(AIBlackboardInitializer)
VORLAN_ASSET_HANDLES(AIConfig)
VORLAN_ASSET_HANDLES(BotConfiguration)
VORLAN_ASSET_HANDLES(BotDifficultyConfiguration)
VORLAN_ASSET_HANDLES(CharacterBotAttackAction)
VORLAN_ASSET_HANDLES(CharacterBotData)
VORLAN_ASSET_HANDLES(CharacterBotRecoveryAction)
VORLAN_ASSET_HANDLES(CharacterBotRecoveryActionDodge)
VORLAN_ASSET_HANDLES(CharacterBotRecoveryActionJump)
VORLAN_ASSET_HANDLES(GOAPTask)
VORLAN_ASSET_HANDLES(HFSMDecision)
VORLAN_ASSET_HANDLES(HFSMRoot)
VORLAN_ASSET_HANDLES(HFSMState)
VORLAN_ASSET_HANDLES(HFSMTransitionSet)

#undef VORLAN_ASSET_HANDLES

}  // namespace vorlan::sim
