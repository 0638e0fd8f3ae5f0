/*
 * Tuning records for fighting at three levels, with the queries that read them. BotConfiguration
 * holds the part for the whole game, BotDifficultyConfiguration the part for a difficulty and
 * CharacterBotData the attacks and reactions of a character. The queries are const, so a call
 * leaves the settings as they are, and what one bot rolls or remembers goes into its own combat
 * record. Attacks flow from weighted lists through GetCorrectState or GetCorrectResultState to a
 * pointer that the caller has to test.
 */
#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/CharacterBotCombatInfo.h"

#include <vector>

// How bots fight: for the whole game, for each difficulty and for each character.
namespace vorlan::sim {

// Declaring these is enough as long as the header uses them only by reference; a member held by
// value would need the full type.
class Frame;
struct Character;

// --- Game -----------------------------------------------------------------------------------------------------------

struct BotCombatPrimaryStateConfiguration {
    CharacterBotCombatPrimaryStates PrimaryState = CharacterBotCombatPrimaryStates::None;
    // Tied to the one state above, while BotCombatConfiguration::ContentLevels holds whatever the
    // state.
    std::vector<BotCombatContentLevels> AllowedContentLevels;
};
// The macro gets the type, its bases and its fields, and it sees only the names it is given. A
// field added to a struct has to be added to its list too.
VORLAN_DESCRIBE(BotCombatPrimaryStateConfiguration, (), (PrimaryState, AllowedContentLevels))

struct BotCombatConfiguration {
    std::vector<BotCombatContentLevels> ContentLevels;  // allowed in every state
    std::vector<BotCombatPrimaryStateConfiguration> PrimaryStateConfig;

    bool Allows(CharacterBotCombatPrimaryStates state, BotCombatContentLevels level) const;
};
VORLAN_DESCRIBE(BotCombatConfiguration, (), (ContentLevels, PrimaryStateConfig))

// --- Difficulty. Probabilities from 0 to 1, times in seconds --------------------------------------------------------

struct BotDifficultyCombatPrimaryStatesProbabilities {
    // Shares against each other and no probabilities, in spite of the heading: the three defaults
    // add up to 3.
    Fixed AttackingWeight = 1;
    Fixed ApproachingWeight = 1;
    Fixed IdleWeight = 1;

    // None has no field of its own here, so callers should think of a state without a weight.
    Fixed GetWeight(CharacterBotCombatPrimaryStates state) const;
};
VORLAN_DESCRIBE(BotDifficultyCombatPrimaryStatesProbabilities, (), (AttackingWeight, ApproachingWeight, IdleWeight))

struct BotDifficultyCombatAttackAirAttackProbabilities {
    // Covers an opponent in the air wherever the bot is. The two below split the case of a
    // standing opponent by where the bot is, so the three don't overlap.
    Fixed WhenEnemyInAirProbability = 0.5_fp;
    Fixed WhenSelfGroundedProbability = 0.5_fp;  // both stand
    Fixed WhenSelfInAirProbability = 0.5_fp;     // the opponent stands

    bool CanExecuteAirAttack(Frame& frame, const Character& bot, const Character& opponent) const;
};
VORLAN_DESCRIBE(BotDifficultyCombatAttackAirAttackProbabilities, (),
    (WhenEnemyInAirProbability, WhenSelfGroundedProbability, WhenSelfInAirProbability))

struct BotDifficultyCombatAttackConfiguration {
    // Counted in ticks, unlike the waits further down, which are in seconds.
    int32_t OnlyAtShieldsAfter = 0;  // strikes nobody before he has held his up for so many ticks
    BotDifficultyCombatAttackAirAttackProbabilities AirAttackProbabilities;
    // The two ends of one range. Keep the minimum at or below the maximum when changing either.
    Fixed AfterAttackWaitTimeMin = 0.5_fp;
    Fixed AfterAttackWaitTimeMax = 1;
    Fixed AttackFaultyProbability = 0.5_fp;
    Fixed AttackBoxIncrement = 1;  // how much too large a faulty attack is judged
    Fixed GrabDefensiveEnemyMultiplier = 1;
    Fixed ResultFaultyCalculation = 0.1_fp;
    // This upper limit and the lower one below overlap at their defaults: an opponent with 100
    // damage is under 120 and also over 80, so damage alone doesn't settle which result to go for.
    Fixed DealDamageOpponentMaxDamageValue = 120;
    Fixed KnockoutOpponentMinDamageValue = 80;
    Fixed ZoningSelfMinDamage = 0;
    Fixed ZoningOpponentMaxDamage = 120;
};
VORLAN_DESCRIBE(BotDifficultyCombatAttackConfiguration, (),
    (OnlyAtShieldsAfter, AirAttackProbabilities, AfterAttackWaitTimeMin, AfterAttackWaitTimeMax,
        AttackFaultyProbability, AttackBoxIncrement, GrabDefensiveEnemyMultiplier, ResultFaultyCalculation,
        DealDamageOpponentMaxDamageValue, KnockoutOpponentMinDamageValue, ZoningSelfMinDamage, ZoningOpponentMaxDamage))

struct BotDifficultyCombatDodgeConfiguration {
    Fixed BlockIncomingAttackProbability = 0.5_fp;
    // Frames and not seconds. The bounds are Fixed while GetReactionTimeInFrames returns a whole
    // number, so a fraction in them can't survive into the result.
    Fixed MinimumReactionFrames = 10;
    Fixed MaximumReactionFrames = 30;
    Fixed CounterActionProbability = 0.5_fp;

    bool ShouldBlockIncomingAttack(Frame& frame) const;
    int32_t GetReactionTimeInFrames(Frame& frame, const Character& bot) const;
};
VORLAN_DESCRIBE(BotDifficultyCombatDodgeConfiguration, (),
    (BlockIncomingAttackProbability, MinimumReactionFrames, MaximumReactionFrames, CounterActionProbability))

struct BotDifficultyCombatIdleConfiguration {
    Fixed DistanceNoOpponent = 1;  // an opponent this near is fought; 0 switches it off
    // Two separate ranges follow, one for idling as such and one for the pause after an action.
    // Each needs its minimum at or below its maximum.
    Fixed MinimumIdleWaitTime = 0.5_fp;
    Fixed MaximumIdleWaitTime = 3;
    Fixed MinimumAfterActionWaitTime = 0.5_fp;
    Fixed MaximumAfterActionWaitTime = 3;

    // The frame is const here, unlike in the air attack, block and reaction queries, so asking
    // can't change the simulation through it.
    bool OpponentWithinRange(const Frame& frame, const Character& bot) const;
};
VORLAN_DESCRIBE(BotDifficultyCombatIdleConfiguration, (),
    (DistanceNoOpponent, MinimumIdleWaitTime, MaximumIdleWaitTime, MinimumAfterActionWaitTime,
        MaximumAfterActionWaitTime))

struct BotDifficultyCombatContentLevelsConfiguration {
    // An entry left at its defaults names no level and gives it no chance, so both fields have to
    // be filled in.
    BotCombatContentLevels ContentLevel = BotCombatContentLevels::None;
    Fixed Probability = 0;
};
VORLAN_DESCRIBE(BotDifficultyCombatContentLevelsConfiguration, (), (ContentLevel, Probability))

struct BotDifficultyCombatConfiguration {
    BotDifficultyCombatPrimaryStatesProbabilities CombatStyle;
    BotDifficultyCombatAttackConfiguration AttackConfig;
    BotDifficultyCombatDodgeConfiguration DodgeConfig;
    BotDifficultyCombatIdleConfiguration IdleConfig;
    // Holds how likely a level is at this difficulty. Whether a state permits the level at all is
    // a matter of BotCombatConfiguration::Allows.
    std::vector<BotDifficultyCombatContentLevelsConfiguration> ContentLevels;
};
VORLAN_DESCRIBE(
    BotDifficultyCombatConfiguration, (), (CombatStyle, AttackConfig, DodgeConfig, IdleConfig, ContentLevels))

// --- Character ------------------------------------------------------------------------------------------------------

struct CharacterBotAttackActionWrapper {
    // Counts only in relation to the other entries of the same list: with weights 1 and 3 the
    // second is due three times out of four.
    Fixed Weight = 1;
    CharacterBotAttackActionLink Action;
};
VORLAN_DESCRIBE(CharacterBotAttackActionWrapper, (), (Weight, Action))

struct CharacterBotCombatAttackingActionData {
    std::vector<CharacterBotAttackActionWrapper> LinkedGroundedStates;
    std::vector<CharacterBotAttackActionWrapper> LinkedAirStates;

    // One of the attacks, by weight. None when there is none of the kind.
    const CharacterBotAttackAction* GetCorrectState(Frame& frame, const Character& bot, bool canExecuteAirAttack,
        CharacterBotCombatAttackActionType forcedType, Bool32& isGroundAttack) const;
};
VORLAN_DESCRIBE(CharacterBotCombatAttackingActionData, (), (LinkedGroundedStates, LinkedAirStates))

struct CharacterBotCombatAttackingResultData : CharacterBotCombatAttackingActionData {
    CharacterBotCombatAttackingResults Result = CharacterBotCombatAttackingResults::DealDamage;
};
// The base is named in the second argument, which is why the two inherited lists aren't repeated
// in the third.
VORLAN_DESCRIBE(CharacterBotCombatAttackingResultData, (CharacterBotCombatAttackingActionData), (Result))

struct CharacterBotCombatAttackingData {
    // This pool and the next are bound to a situation at the edge and carry no result, unlike the
    // entries of ResultData.
    CharacterBotCombatAttackingActionData EdgeGuardActions;
    CharacterBotCombatAttackingActionData AttacksWhenOpponentOnEdge;
    std::vector<CharacterBotCombatAttackingResultData> ResultData;
    std::vector<CharacterBotCombatPrimaryStates> DisabledPrimaryStates;

    // Takes the wanted result on top of what GetCorrectState takes, and can come back null in the
    // same way.
    const CharacterBotAttackAction* GetCorrectResultState(Frame& frame, const Character& bot, bool canExecuteAirAttack,
        CharacterBotCombatAttackingResults result, CharacterBotCombatAttackActionType forcedType,
        Bool32& isGroundAttack) const;
};
VORLAN_DESCRIBE(CharacterBotCombatAttackingData, (),
    (EdgeGuardActions, AttacksWhenOpponentOnEdge, ResultData, DisabledPrimaryStates))

struct CharacterBotCombatBlockData {
    Fixed Weight = 1;
};
VORLAN_DESCRIBE(CharacterBotCombatBlockData, (), (Weight))

struct CharacterBotCombatDodgeData {
    Fixed Weight = 1;
    CharacterBotRecoveryActionDodgeLink DodgeConfig;
    CharacterBotRecoveryActionDodgeLink AirDodgeConfig;

    // The link for the ground and the one for the air are set separately, so a character may have
    // one without the other. Test the pointer before use.
    const CharacterBotRecoveryActionDodge* GetCorrectConfig(bool grounded) const;
};
VORLAN_DESCRIBE(CharacterBotCombatDodgeData, (), (Weight, DodgeConfig, AirDodgeConfig))

struct CharacterBotCombatCounterData {
    Fixed Weight = 1;
    // Bare links without weights, unlike the attack lists above. The only weight is the one for
    // countering as a whole.
    std::vector<CharacterBotAttackActionLink> CounterGroundedConfig;
    std::vector<CharacterBotAttackActionLink> CounterAirConfig;
};
VORLAN_DESCRIBE(CharacterBotCombatCounterData, (), (Weight, CounterGroundedConfig, CounterAirConfig))

struct CharacterBotCombatTriggeredData {
    // Each of the three reactions carries its own Weight, and at the defaults of 1 they stand
    // equal.
    CharacterBotCombatBlockData BlockConfig;
    CharacterBotCombatDodgeData DodgeConfig;
    CharacterBotCombatCounterData CounterData;
};
VORLAN_DESCRIBE(CharacterBotCombatTriggeredData, (), (BlockConfig, DodgeConfig, CounterData))

struct CharacterBotCombatData {
    CharacterBotCombatAttackingData AttackingData;
    CharacterBotCombatTriggeredData TriggeredData;
};
VORLAN_DESCRIBE(CharacterBotCombatData, (), (AttackingData, TriggeredData))

// --- A bot's memory -------------------------------------------------------------------------------------------------

bool HasContentLevel(const CharacterBotCombatContentLevels& levels, BotCombatContentLevels level);
// Changes the record that is passed in. Recovery has its own HasContentLevel, told apart from the
// combat one by the types of the arguments.
void AddContentLevel(CharacterBotCombatContentLevels& levels, BotCombatContentLevels level);

}  // namespace vorlan::sim
