#pragma once

#include "sim/frame/EntityRef.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/SimTemplate.h"

// How the records of a match name entities and assets. Inside the frame an asset is named by its number
// (AssetRefX), inside other assets and match records by its GUID (XLink). Neither needs the asset's header.
namespace vorlan::sim {

#define VORLAN_ASSET(Type)                 \
    struct Type;                           \
    using AssetRef##Type = AssetRef<Type>; \
    using Type##Link = AssetLink<Type>;

// Match
VORLAN_ASSET(GameData)
VORLAN_ASSET(PointsData)
VORLAN_ASSET(SystemLogger)

// Characters
VORLAN_ASSET(CharacterConfiguration)
VORLAN_ASSET(CharacterData)
VORLAN_ASSET(CharacterSkinData)
VORLAN_ASSET(CharacterStateData)
VORLAN_ASSET(CharacterStateGroupData)
VORLAN_ASSET(CharacterStateManager)
VORLAN_ASSET(CustomAnimatorGraph)
VORLAN_ASSET(EdgeConfiguration)
VORLAN_ASSET(EdgeGrabData)
VORLAN_ASSET(EffectConfig)
VORLAN_ASSET(PlayerData)

// Combat
VORLAN_ASSET(AttackData)
VORLAN_ASSET(GameModifierConfiguration)
VORLAN_ASSET(ItemConfiguration)
VORLAN_ASSET(ItemSpec)
VORLAN_ASSET(KnockbackConfiguration)
VORLAN_ASSET(PlayerAttributesConfiguration)
VORLAN_ASSET(PlayerModifierConfiguration)

// Rules
VORLAN_ASSET(AbstractGameMode)
VORLAN_ASSET(AbstractGameType)
VORLAN_ASSET(CreatureData)
VORLAN_ASSET(MapConfig)
VORLAN_ASSET(TutorialData)
VORLAN_ASSET(TutorialStepData)

// Bots
VORLAN_ASSET(AIAction)
VORLAN_ASSET(AIBlackboard)
VORLAN_ASSET(AIBlackboardInitializer)
VORLAN_ASSET(AIConfig)
VORLAN_ASSET(BotConfiguration)
VORLAN_ASSET(BotDifficultyConfiguration)
VORLAN_ASSET(CharacterBotAttackAction)
VORLAN_ASSET(CharacterBotData)
VORLAN_ASSET(CharacterBotRecoveryAction)
VORLAN_ASSET(CharacterBotRecoveryActionDodge)
VORLAN_ASSET(CharacterBotRecoveryActionJump)
VORLAN_ASSET(GOAPTask)
VORLAN_ASSET(HFSMDecision)
VORLAN_ASSET(HFSMRoot)
VORLAN_ASSET(HFSMState)
VORLAN_ASSET(HFSMTransitionSet)

#undef VORLAN_ASSET

}  // namespace vorlan::sim
