#pragma once

#include "sim/frame/References.h"

// Empty stand-ins for records that are still being written. Each vanishes with the arrival of its header.
#define VORLAN_PENDING(Type)             \
    namespace vorlan::sim {              \
    struct Type {                        \
        int32_t pending;                 \
    };                                   \
    VORLAN_DESCRIBE(Type, (), (pending)) \
    }

#if __has_include("sim/character/CollisionInfo.h")
#include "sim/character/CollisionInfo.h"
#else
VORLAN_PENDING(CollisionInfo)
#endif
#if __has_include("sim/character/ControllerInfo.h")
#include "sim/character/ControllerInfo.h"
#else
VORLAN_PENDING(ControllerInfo)
#endif
#if __has_include("sim/character/CharacterInfo.h")
#include "sim/character/CharacterInfo.h"
#else
VORLAN_PENDING(CharacterInfo)
#endif
#if __has_include("sim/character/ChargeMultipliers.h")
#include "sim/character/ChargeMultipliers.h"
#else
VORLAN_PENDING(ChargeMultipliers)
#endif
#if __has_include("sim/character/CharacterState.h")
#include "sim/character/CharacterState.h"
#else
VORLAN_PENDING(CharacterState)
#endif
#if __has_include("sim/character/CharacterStateChange.h")
#include "sim/character/CharacterStateChange.h"
#else
VORLAN_PENDING(CharacterStateChange)
#endif
#if __has_include("sim/character/CustomAnimator.h")
#include "sim/character/CustomAnimator.h"
#else
VORLAN_PENDING(CustomAnimator)
#endif
#if __has_include("sim/combat/PlayerAttributes.h")
#include "sim/combat/PlayerAttributes.h"
#else
VORLAN_PENDING(PlayerAttributes)
#endif
#if __has_include("sim/combat/AttackInfo.h")
#include "sim/combat/AttackInfo.h"
#else
VORLAN_PENDING(AttackInfo)
VORLAN_PENDING(AttackPhase)
#endif
#if __has_include("sim/combat/AttackBoxData.h")
#include "sim/combat/AttackBoxData.h"
#else
VORLAN_PENDING(AttackBoxData)
#endif
#if __has_include("sim/combat/HittedEntities.h")
#include "sim/combat/HittedEntities.h"
#else
VORLAN_PENDING(HittedEntities)
#endif
#if __has_include("sim/combat/CharacterModifier.h")
#include "sim/combat/CharacterModifier.h"
#else
VORLAN_PENDING(CharacterModifier)
#endif
#if __has_include("sim/combat/CharacterModifierInfo.h")
#include "sim/combat/CharacterModifierInfo.h"
#else
VORLAN_PENDING(CharacterModifierInfo)
#endif
#if __has_include("sim/combat/ItemData.h")
#include "sim/combat/ItemData.h"
#else
VORLAN_PENDING(ItemData)
VORLAN_PENDING(ItemState)
VORLAN_PENDING(ItemDestroyConditions)
VORLAN_PENDING(ItemAttackSpawnData)
VORLAN_PENDING(CharacterItemInfo)
#endif
#if __has_include("sim/rules/GameState.h")
#include "sim/rules/GameState.h"
#else
VORLAN_PENDING(GameState)
VORLAN_PENDING(SimGameEndData)
#endif
#if __has_include("sim/rules/SurvivalWave.h")
#include "sim/rules/SurvivalWave.h"
#else
VORLAN_PENDING(SurvivalWave)
#endif
#if __has_include("sim/rules/TutorialInfo.h")
#include "sim/rules/TutorialInfo.h"
#else
VORLAN_PENDING(TutorialInfo)
#endif
#if __has_include("sim/rules/CreatureInfo.h")
#include "sim/rules/CreatureInfo.h"
#else
VORLAN_PENDING(CreatureInfo)
#endif
#if __has_include("sim/bots/HFSMAgent.h")
#include "sim/bots/HFSMAgent.h"
#else
VORLAN_PENDING(HFSMAgent)
#endif
#if __has_include("sim/bots/AIBlackboardComponent.h")
#include "sim/bots/AIBlackboardComponent.h"
#else
VORLAN_PENDING(AIBlackboardComponent)
#endif

#undef VORLAN_PENDING
