/*
 * Turns a bot's combat settings into decisions: which states and content levels are allowed,
 * whether to block or attack in the air, how fast to react, and which attack to use. Chances are
 * drawn from the frame's own generator, so each draw changes the match's state and calls must come
 * in the same order wherever the match is simulated. An attack is chosen by finding the data for a
 * result and then making a weighted draw among its linked actions.
 */
#include "sim/bots/BotCombatConfiguration.h"

#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>

namespace vorlan::sim {

template <class List, class Value>
static bool Contains(const List& list, const Value& value) {
    return std::ranges::find(list, value) != std::ranges::end(list);
}

// A level in the general list is allowed in every state. The state's own list can only add levels,
// not take any away.
bool BotCombatConfiguration::Allows(CharacterBotCombatPrimaryStates state, BotCombatContentLevels level) const {
    if (Contains(ContentLevels, level)) return true;
    auto own = std::ranges::find(PrimaryStateConfig, state, &BotCombatPrimaryStateConfiguration::PrimaryState);
    return own != PrimaryStateConfig.end() && Contains(own->AllowedContentLevels, level);
}

Fixed BotDifficultyCombatPrimaryStatesProbabilities::GetWeight(CharacterBotCombatPrimaryStates state) const {
    switch (state) {
        case CharacterBotCombatPrimaryStates::Idle:
            return IdleWeight;
        case CharacterBotCombatPrimaryStates::Attacking:
            return AttackingWeight;
        case CharacterBotCombatPrimaryStates::Approaching:
            return ApproachingWeight;
        case CharacterBotCombatPrimaryStates::None:
            return 0;
    }
    return 0;
}

bool BotDifficultyCombatAttackAirAttackProbabilities::CanExecuteAirAttack(
    Frame& frame, const Character& bot, const Character& opponent) const {
    // Drawn before the cases part, so each call uses one draw whichever probability applies.
    Fixed roll = frame.RandomFixed(0, 1);
    // An opponent in the air decides alone; the bot's own footing counts only against a grounded
    // opponent.
    if (!opponent.CollisionInfo.below) return roll <= WhenEnemyInAirProbability;
    return roll <= (bot.CollisionInfo.below ? WhenSelfGroundedProbability : WhenSelfInAirProbability);
}

bool BotDifficultyCombatDodgeConfiguration::ShouldBlockIncomingAttack(Frame& frame) const {
    return frame.RandomFixed(0, 1) <= BlockIncomingAttackProbability;
}

int32_t BotDifficultyCombatDodgeConfiguration::GetReactionTimeInFrames(Frame& frame, const Character& bot) const {
    Fixed factor = bot.CharacterInfo.CharacterBotInfo.CombatInfo.DodgeInfo.ReactionTimeMultiplier;
    // A multiplier of 0 counts as not set. With limits of 10 and 20 frames, 0 keeps 10 to 20,
    // while 0.5 gives 5 to 10.
    if (factor == 0) factor = 1;
    return frame.RandomFixed(MinimumReactionFrames * factor, MaximumReactionFrames * factor).ToInt();
}

bool BotDifficultyCombatIdleConfiguration::OpponentWithinRange(const Frame& frame, const Character& bot) const {
    // A distance of 0 switches the check off, even for an opponent at the very same spot.
    if (DistanceNoOpponent == 0) return false;
    for (EntityRefCharacter ref : frame.Global().GameState.Teams[size_t(bot.Fields.TeamId)].Opponents) {
        const Character* opponent = frame.GetCharacter(ref);
        if (!opponent || opponent->CharacterInfo.GeneralInfo.IsDead) continue;
        if (FixedVector2::Distance(bot.Transform2D.Position, opponent->Transform2D.Position) <= DistanceNoOpponent)
            return true;
    }
    return false;
}

// Makes a weighted draw over the ground and air actions together. Returns null if the permitted
// lists are empty or nothing in them has weight; isGroundAttack is written only when an action is
// chosen, so the caller must not rely on it after null.
const CharacterBotAttackAction* CharacterBotCombatAttackingActionData::GetCorrectState(Frame& frame,
    const Character& bot, bool canExecuteAirAttack, CharacterBotCombatAttackActionType forcedType,
    Bool32& isGroundAttack) const {
    using enum CharacterBotCombatAttackActionType;
    // Air permits air actions even when canExecuteAirAttack is false. None permits ground actions
    // and adds air ones if the flag is set; any other type leaves ground only.
    bool takesGround = forcedType != Air, takesAir = forcedType == Air || (forcedType == None && canExecuteAirAttack);
    const Character* opponent = frame.GetCharacter(bot.CharacterInfo.CharacterBotInfo.Targets.Opponent);
    // Both passes below go through this, so they see the same wrappers in the same order.
    auto forEach = [&](auto visit) {
        if (takesGround)
            for (const auto& wrapper : LinkedGroundedStates) visit(wrapper, true);
        if (takesAir)
            for (const auto& wrapper : LinkedAirStates) visit(wrapper, false);
    };
    // Runs twice for each wrapper. GetWeightMultiplier has to answer the same both times, or the
    // running sum no longer fits the total that the roll was drawn from.
    auto weigh = [&](const CharacterBotAttackActionWrapper& wrapper) {
        const CharacterBotAttackAction* action = wrapper.Action.Instance();
        return action ? wrapper.Weight * action->GetWeightMultiplier(frame, bot, opponent) : Fixed(0);
    };

    if ((!takesGround || LinkedGroundedStates.empty()) && (!takesAir || LinkedAirStates.empty())) {
        LogError("No actions defined for {0}, this will cause an error!", frame.GetPlayerConfig(bot).UserName);
        return nullptr;
    }
    Fixed total = 0, sum = 0;
    forEach([&](const auto& wrapper, bool) { total += weigh(wrapper); });
    Fixed roll = frame.RandomFixed(0, total);
    const CharacterBotAttackAction* chosen = nullptr;
    forEach([&](const auto& wrapper, bool isGround) {
        const Fixed weight = weigh(wrapper);
        sum += weight;
        // With weights 2, 0 and 3 the total is 5: a roll of 1.5 stops at the first, and a roll of
        // 4 passes sums 2 and 2 and stops at the third with 5. The test for 0 matters for a roll
        // of 0, which a weightless first action would otherwise win.
        if (chosen || weight == 0 || sum < roll) return;  // nobody presses what rests
        chosen = wrapper.Action.Instance();
        isGroundAttack = isGround;
    });
    return chosen;
}

const CharacterBotAttackAction* CharacterBotCombatAttackingData::GetCorrectResultState(Frame& frame,
    const Character& bot, bool canExecuteAirAttack, CharacterBotCombatAttackingResults result,
    CharacterBotCombatAttackActionType forcedType, Bool32& isGroundAttack) const {
    auto data = std::ranges::find(ResultData, result, &CharacterBotCombatAttackingResultData::Result);
    // Only the first entry for a result is used. A result without one is logged and gives null, so
    // callers have to handle null in either case.
    if (data != ResultData.end())
        return data->GetCorrectState(frame, bot, canExecuteAirAttack, forcedType, isGroundAttack);
    LogError("Result {0} not configured for {1}", EnumName(result), frame.GetPlayerConfig(bot).UserName);
    return nullptr;
}

bool HasContentLevel(const CharacterBotCombatContentLevels& levels, BotCombatContentLevels level) {
    // None is turned away before the search, so it never counts as allowed, even if a used slot
    // holds it.
    return level != BotCombatContentLevels::None &&
           Contains(Used(levels.AllowedContentLevels, levels.AllowedContentLevelsCount), level);
}

void AddContentLevel(CharacterBotCombatContentLevels& levels, BotCombatContentLevels level) {
    Append(levels.AllowedContentLevels, levels.AllowedContentLevelsCount, level);
}

}  // namespace vorlan::sim
