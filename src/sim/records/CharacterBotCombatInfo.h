/*
 * These plain records hold a bot's fighting plan from one tick to the next: the primary state, the
 * unlocked content, and one part each for dodging, attacking, idling and a blocked attack.
 * CharacterBotCombatInfo nests them by value, and each record's description lists its fields in
 * the order of declaration, so a new field belongs in both places. The assertion at the end covers
 * the nested parts too: padding in one of them would make equal plans differ in their bytes, and
 * the build stops.
 */
#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/records/CharacterBotRecoveryInfo.h"

// What a bot has in mind while it fights.
namespace vorlan::sim {

enum class CharacterBotCombatPrimaryStates : int32_t { None, Idle, Attacking, Approaching };
VORLAN_DESCRIBE_ENUM(CharacterBotCombatPrimaryStates, None, Idle, Attacking, Approaching)

enum class CharacterBotCombatAttackingResults : int32_t { DealDamage, Knockout, Zoning };
VORLAN_DESCRIBE_ENUM(CharacterBotCombatAttackingResults, DealDamage, Knockout, Zoning)

// What a difficulty unlocks for each primary state.
enum class BotCombatContentLevels : int32_t {
    // Being zero, this is what a cleared slot of the list of allowed levels holds.
    None,
    Edgeguarding,
    Knockout,
    Punish,
    FakeApproaching,
    FollowUp,
    Zoning,
    FakeEdgeGuarding,
    IgnoreDefend,
    AirDodgeCancelling,
};
VORLAN_DESCRIBE_ENUM(BotCombatContentLevels, None, Edgeguarding, Knockout, Punish, FakeApproaching, FollowUp, Zoning,
    FakeEdgeGuarding, IgnoreDefend, AirDodgeCancelling)

enum class CharacterBotCombatDodgeActionType : int32_t { None, Block, Dodge, Counter };
VORLAN_DESCRIBE_ENUM(CharacterBotCombatDodgeActionType, None, Block, Dodge, Counter)

enum class CharacterBotCombatAttackActionType : int32_t { None, Grounded, Air };
VORLAN_DESCRIBE_ENUM(CharacterBotCombatAttackActionType, None, Grounded, Air)

struct CharacterBotCombatContentLevels {
    int32_t AllowedContentLevelsCount;
    // Nine slots match the nine levels besides None, so every level fits once. A tenth level needs
    // a larger array if all of them may be unlocked together.
    std::array<BotCombatContentLevels, 9> AllowedContentLevels;

    // The count is stored apart from the array, so the two can disagree. With a count of 10, a
    // loop up to it would read past the ninth slot.
    bool IsSound() const { return IsCountOf(AllowedContentLevels, AllowedContentLevelsCount); }
};
VORLAN_DESCRIBE(CharacterBotCombatContentLevels, (), (AllowedContentLevelsCount, AllowedContentLevels))

// The hit that is coming, and what the bot means to do about it.
struct CharacterBotCombatDodgeInfo {
    CharacterBotCombatDodgeActionType ExecutionType;
    Bool32 WillTryToBlockNextAttack;
    // As 0 is taken for no hit, a hit at tick 0 can't be expressed.
    int32_t WillGetHitAtFrame;  // 0: none expected
    EntityRefAttack AttackThatWillHit;
    EntityRefCharacter CharacterThatWillHit;
    // Because 0 stands for 1, a zeroed record leaves the reaction time unscaled.
    Fixed ReactionTimeMultiplier;                          // 0 counts as 1
    AssetRefCharacterBotAttackAction ActionToBeExecuted_;  // the counter attack; none: dodge
    int32_t CalculateReactionTimeAtFrame;
    int32_t CalculatedReactionTimeInFrames;

    // The record keeps only the reference and hands out the asset on request. A stored pointer
    // would differ from one process to the next, and with it the bytes of otherwise equal records.
    const CharacterBotAttackAction* ActionToBeExecuted() const;
};
VORLAN_DESCRIBE(CharacterBotCombatDodgeInfo, (),
    (ExecutionType, WillTryToBlockNextAttack, WillGetHitAtFrame, AttackThatWillHit, CharacterThatWillHit,
        ReactionTimeMultiplier, ActionToBeExecuted_, CalculateReactionTimeAtFrame, CalculatedReactionTimeInFrames))

// The attack that is being prepared or carried out.
struct CharacterBotCombatAttackingInfo {
    // This enum has no None: a zeroed record reads as DealDamage, so the field alone can't tell
    // whether an attack is planned.
    CharacterBotCombatAttackingResults ResultToReach;
    Fixed AfterAttackingWaitTime;  // seconds
    Bool32 IsFaulty;               // misjudges the attack's reach
    AssetRefCharacterBotAttackAction AttackAction_;
    FixedVector2 AttackActionBeforeDirection;  // the stick during the preparation
    Bool32 CanExecuteAirAttack;
    Bool32 AttackIsGroundAttack;

    const CharacterBotAttackAction* AttackAction() const;
};
VORLAN_DESCRIBE(CharacterBotCombatAttackingInfo, (),
    (ResultToReach, AfterAttackingWaitTime, IsFaulty, AttackAction_, AttackActionBeforeDirection, CanExecuteAirAttack,
        AttackIsGroundAttack))

struct CharacterBotCombatZoningInfo {
    int32_t ExecuteAtFrame;  // 0: none
    AssetRefCharacterBotAttackAction AttackToExecute_;
    Bool32 AttackIsGroundAttack;

    const CharacterBotAttackAction* AttackToExecute() const;
};
VORLAN_DESCRIBE(CharacterBotCombatZoningInfo, (), (ExecuteAtFrame, AttackToExecute_, AttackIsGroundAttack))

struct CharacterBotCombatIdleInfo {
    // Both waits are in seconds, while the dodge and evading times are counted in ticks, so
    // convert before comparing them.
    Fixed WaitingTime;          // seconds
    Fixed AfterActionWaitTime;  // seconds
    // A zoning attack waits here with its own tick and action, apart from AttackingInfo. Clearing
    // one of the two leaves the other in place.
    CharacterBotCombatZoningInfo ZoningInfo;
};
VORLAN_DESCRIBE(CharacterBotCombatIdleInfo, (), (WaitingTime, AfterActionWaitTime, ZoningInfo))

// The last attack that the bot blocked, while its attacker can still be punished.
struct CharacterBotCombatBlockedInfo {
    int32_t BlockedAtFrame;  // 0: none
    int32_t AttackEndFrame;
    Bool32 AttackIsLastAttack;
    EntityRefAttack BlockedAttack;
    EntityRefCharacter BlockedAttacker;
};
VORLAN_DESCRIBE(CharacterBotCombatBlockedInfo, (),
    (BlockedAtFrame, AttackEndFrame, AttackIsLastAttack, BlockedAttack, BlockedAttacker))

struct CharacterBotCombatInfo {
    CharacterBotCombatPrimaryStates PrimaryState;
    // A zeroed record holds None here, which names no state to force.
    CharacterBotCombatPrimaryStates ForcePrimaryState;  // the next one, instead of a roll
    Bool32 ChangePrimaryState;
    Bool32 ForceLeaveTriggeredState;
    EntityRefCharacter SpawnedOpponent;  // the last to have spawned; evaded
    int32_t EvadingWaitTimeFrames;
    int32_t CurrentEvadingWaitTimeFrames;
    // This part and the four after it lie inside the record, so copying or clearing the record
    // takes the whole plan along.
    CharacterBotCombatContentLevels ContentLevels;
    CharacterBotCombatDodgeInfo DodgeInfo;
    CharacterBotCombatAttackingInfo AttackingInfo;
    CharacterBotCombatIdleInfo IdleInfo;
    CharacterBotCombatBlockedInfo AttackBlockedInfo;
};
VORLAN_DESCRIBE(CharacterBotCombatInfo, (),
    (PrimaryState, ForcePrimaryState, ChangePrimaryState, ForceLeaveTriggeredState, SpawnedOpponent,
        EvadingWaitTimeFrames, CurrentEvadingWaitTimeFrames, ContentLevels, DodgeInfo, AttackingInfo, IdleInfo,
        AttackBlockedInfo))
static_assert(std::has_unique_object_representations_v<CharacterBotCombatInfo>);

}  // namespace vorlan::sim
