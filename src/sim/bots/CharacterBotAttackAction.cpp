/*
 * Turns an authored attack into the input that a bot presses, and tells whether the steps around
 * it are done. The GetInput overrides share one path: TowardsOpponent mirrors the authored stick
 * to the opponent's side, then Press adds a single button to an otherwise fresh input. Weights
 * start from 1 and drop to 0 while a special attack cools down, or take a configured multiplier
 * for a grab. Nothing here changes the bot or the frame.
 */
#include "sim/bots/CharacterBotAttackAction.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotTargets.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStatus.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>

namespace vorlan::sim {

// The button comes as a member pointer, so that one function serves all kinds of attack.
static Input Press(SimButton Input::* button, FixedVector2 directional) {
    Input input{};
    input.Directional = directional;
    input.*button = true;
    return input;
}

const CharacterBotAttackAction* CharacterBotCombatDodgeInfo::ActionToBeExecuted() const {
    return ActionToBeExecuted_.Asset();
}
// May be null, since the link can be set to no action; the nodes check for that before they use
// it.
const CharacterBotAttackAction* CharacterBotCombatAttackingInfo::AttackAction() const { return AttackAction_.Asset(); }
const CharacterBotAttackAction* CharacterBotCombatZoningInfo::AttackToExecute() const {
    return AttackToExecute_.Asset();
}

// An authored {1, 0} becomes {-1, 0} for an opponent to the left, and Y stays as it is. Within
// RunStep the bot's own facing decides instead of the side. Without an opponent, the stored target
// position takes his place.
FixedVector2 TowardsOpponent(const Frame& frame, const Character& bot, FixedVector2 directional) {
    const FixedVector2 target = GetTargetPosition(frame, bot, TargetType::Opponent);
    const bool isThere = IsCloseEnoughX(frame, bot.Transform2D.Position, target, RunStep, false);
    const int direction = isThere ? bot.CollisionInfo.faceDir : GetTargetDirection(frame, bot, TargetType::Opponent);
    return {directional.X * direction, directional.Y};
}

// Goes by StateName, so different assets with the same name match. Links that lead to no state are
// passed over, and a character without a current state is in none of them.
bool IsInOneOf(const Character& character, const std::vector<CharacterStateDataLink>& states) {
    const CharacterStateData* current = character.CharacterState.CurrentState();
    return current && std::ranges::any_of(states, [&](const CharacterStateDataLink& link) {
        const CharacterStateData* state = link.Instance();
        return state && state->StateName == current->StateName;
    });
}

bool CharacterBotAttackActionBefore::CanBeExecuted(const Character& bot) const {
    // An empty list has to be asked for separately: IsInOneOf finds nothing in it, and an action
    // that names no states would never count as ready.
    return StatesToBeIn.empty() || IsInOneOf(bot, StatesToBeIn);
}

bool CharacterBotAttackActionAfter::HasBeenExecuted(const Character& bot) const {
    // When the step may begin is a different question, answered from ExecuteWhenInStateTypes by
    // CheckCanExecuteCombatAttackActionAfter.
    return ExecutedWhenInStates.empty() || IsInOneOf(bot, ExecutedWhenInStates);
}

const AttackData* CharacterBotAttackAction::GetAttackData() const {
    // Blow wins when it is set, as the hit then belongs to that state. If it is set but can't be
    // resolved, the result is null; there is no return to State.
    const CharacterStateData* state = Blow.IsNone() ? State.Instance() : Blow.Instance();
    return state ? state->AttackData.Instance() : nullptr;
}

int32_t CharacterBotAttackAction::GetStartupFrames() const {
    const CharacterStateData* state = State.Instance();
    bool isCounter = state && state->StateType == CharacterStateType::SpecialAttackCounter;
    return isCounter ? int(state->Counter.StartFrame) : 0;
}

Input CharacterBotNormalAttackAction::GetInput(const Frame& frame, const Character& bot) const {
    return Press(&Input::NormalAttack, TowardsOpponent(frame, bot, Directional));
}
Input CharacterBotHeavyAttackAction::GetInput(const Frame& frame, const Character& bot) const {
    return Press(&Input::HeavyAttack, TowardsOpponent(frame, bot, Directional));
}
Input CharacterBotSpecialAttackAction::GetInput(const Frame& frame, const Character& bot) const {
    return Press(&Input::SpecialAttack, TowardsOpponent(frame, bot, Directional));
}
Input CharacterBotGrabAttackAction::GetInput(const Frame& frame, const Character& bot) const {
    return Press(&Input::Grab, TowardsOpponent(frame, bot, Directional));
}

Fixed CharacterBotSpecialAttackAction::GetWeightMultiplier(
    const Frame& frame, const Character& bot, const Character*) const {
    const CharacterStateData* state = State.Instance();
    // Without a linked state there is nothing to cool down, so the weight stays 1.
    return state && bot.Fields.CharacterData()->IsCooling(frame, bot, state->General.CooldownExecutionType) ? 0 : 1;
}

Fixed CharacterBotGrabAttackAction::GetWeightMultiplier(
    const Frame& frame, const Character& bot, const Character* opponent) const {
    // An unknown opponent counts as one who doesn't block.
    if (!opponent || !IsBlocking(*opponent)) return 1;
    return GetDifficulty(frame, bot).CombatConfig.AttackConfig.GrabDefensiveEnemyMultiplier;
}

}  // namespace vorlan::sim
