/*
 * Supplies the actions and decisions that the bot's state machine looks up by name during a fight.
 * The nodes don't call each other much but hand results on in the bot's combat info: the primary
 * state decides which content levels are rolled, the result to reach leads to an attack action,
 * and that action becomes the input. Each step therefore needs the one before it to have run.
 * Random choices come from the frame's generator, so adding, dropping or reordering a draw changes
 * what is drawn afterwards.
 */
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/character/CharacterStatus.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <boost/container/static_vector.hpp>

#include <algorithm>

// Nodes that decide what a bot wants in a fight, choose its attack and press the buttons.
namespace vorlan::sim {
namespace {

using PrimaryStates = CharacterBotCombatPrimaryStates;
using Results = CharacterBotCombatAttackingResults;

const CharacterBotCombatAttackingData& Attacks(const Character& bot) {
    return GetBotData(bot).CombatData.AttackingData;
}

// --- What the bot wants ---------------------------------------------------------------------------------------------

bool MayStrike(Frame& frame, const Character& bot) {
    // 0 lifts the restriction. Otherwise the bot holds back until the opponent's blocking state
    // has lasted that long: with 30, a guard of 29 frames is left alone and one of 30 is struck.
    // Without an opponent the answer is then no.
    const int32_t patience = GetDifficulty(frame, bot).CombatConfig.AttackConfig.OnlyAtShieldsAfter;
    if (patience == 0) return true;
    const Character* opponent = GetOpponent(frame, bot);
    return opponent && IsBlocking(*opponent) && opponent->CharacterState.FramesAlive >= patience;
}

// Others only walk about, or want to be struck.
bool IsOutForBlows(Frame& frame, Character& bot) {
    // A weight of 0 settles it before anybody looks at the opponent.
    return GetDifficulty(frame, bot).CombatConfig.CombatStyle.AttackingWeight > 0 && MayStrike(frame, bot);
}

// Draws by weight among the states that suit the moment. Attacking needs MayStrike; Idle and
// Approaching need the opponent to be outside the range of the idle configuration. If nothing is
// left the result is None, and no random number is used up.
PrimaryStates RollPrimaryState(Frame& frame, const Character& bot) {
    const BotDifficultyCombatConfiguration& config = GetDifficulty(frame, bot).CombatConfig;
    // Room for the three calls of `add` below; another candidate needs a larger capacity.
    boost::container::static_vector<PrimaryStates, 3> candidates;
    auto add = [&](PrimaryStates state) {
        const auto& disabled = Attacks(bot).DisabledPrimaryStates;
        bool isDisabled = std::ranges::find(disabled, state) != disabled.end();
        // As weights of 0 stay out, the total is above 0 as soon as there is one candidate.
        if (config.CombatStyle.GetWeight(state) > 0 && !isDisabled) candidates.push_back(state);
    };
    if (MayStrike(frame, bot)) add(PrimaryStates::Attacking);
    if (!config.IdleConfig.OpponentWithinRange(frame, bot)) {
        add(PrimaryStates::Idle);
        add(PrimaryStates::Approaching);
    }
    if (candidates.empty()) return PrimaryStates::None;

    // The roll is found along a running sum. With weights 5, 3 and 2 for Attacking, Idle and
    // Approaching, a roll of 6 passes 5 and stops at 8, which is Idle. Both loops have to go over
    // the same candidates with the same weights, so that the last sum equals the total and even
    // the highest roll finds a state.
    Fixed total = 0, sum = 0;
    for (PrimaryStates state : candidates) total += config.CombatStyle.GetWeight(state);
    Fixed roll = frame.RandomFixed(0, total);
    for (PrimaryStates state : candidates)
        if ((sum += config.CombatStyle.GetWeight(state)) >= roll) return state;
    return PrimaryStates::None;
}

// A forced state goes before the roll, past weights and disabled states, and without a draw. It
// works once: it is cleared here, together with the request for a change.
void DetermineCombatPrimaryState(Frame& frame, Character& bot) {
    CharacterBotCombatInfo& info = Combat(bot);
    info.PrimaryState =
        info.ForcePrimaryState != PrimaryStates::None ? info.ForcePrimaryState : RollPrimaryState(frame, bot);
    info.ChangePrimaryState = false;
    info.ForcePrimaryState = PrimaryStates::None;
}

// Depends on the primary state, so it has to run after DetermineCombatPrimaryState. The levels
// from before are dropped first, even if the state is None and nothing takes their place.
void GetCombatContentLevels(Frame& frame, Character& bot) {
    CharacterBotCombatInfo& info = Combat(bot);
    info.ContentLevels = {};
    if (info.PrimaryState == PrimaryStates::None) return;
    for (const auto& entry : GetDifficulty(frame, bot).CombatConfig.ContentLevels) {
        bool isAllowed = GetBotConfiguration(frame).Combat.Allows(info.PrimaryState, entry.ContentLevel);
        // Each level has a draw of its own, so the bot may win several or none. A probability of 0
        // has to be sorted out before the draw: a roll of exactly 0 isn't greater than it and
        // would let the level through.
        if (!isAllowed || entry.Probability == 0) continue;
        if (frame.RandomFixed(0, 1) > entry.Probability) continue;
        AddContentLevel(info.ContentLevels, entry.ContentLevel);
        if (bot.CharacterInfo.GeneralInfo.Debug) LogInfo("Character can use {0}", EnumName(entry.ContentLevel));
    }
}

// --- What the next attack is for ------------------------------------------------------------------------------------

struct DetermineCombatAttackingResult : AIAction {
    // At this distance or nearer, Zoning makes no sense.
    AIParamFP ZoningMinimumDistance = Fixed(3);

    void Update(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        // The earlier result stays when there is nobody to judge.
        if (!opponent) return;
        const BotDifficultyCombatAttackConfiguration& config = GetDifficulty(frame, bot).CombatConfig.AttackConfig;
        // Rolled before Choose makes its own draw, and the roll for IsFaulty comes after both. The
        // two faults are independent: this one can lead to an unsuitable result, the other only
        // marks the attack as faulty.
        Fixed faultRoll = frame.RandomFixed(0, 1);
        Attacking(bot).ResultToReach = Choose(frame, bot, *opponent, config, faultRoll);
        Attacking(bot).IsFaulty = frame.RandomFixed(0, 1) <= config.AttackFaultyProbability;
    }

private:
    bool MakesSense(Results result, const Frame& frame, const Character& bot, const Character& opponent,
        const BotDifficultyCombatAttackConfiguration& config) const {
        // Against somebody dizzy a knockout is the one sensible result, whatever his damage.
        const CharacterStateData* state = opponent.CharacterState.CurrentState();
        if (state && state->StateType == CharacterStateType::Dizzy) return result == Results::Knockout;
        // The two damage limits are configured separately, so their ranges may overlap or leave a
        // gap. If damage were dealt up to 80 and knockouts tried from 100, neither would make
        // sense at 90.
        Fixed damage = opponent.CharacterInfo.GeneralInfo.TotalDamage;
        switch (result) {
            case Results::DealDamage:
                return damage <= config.DealDamageOpponentMaxDamageValue;
            case Results::Knockout:
                return damage >= config.KnockoutOpponentMinDamageValue;
            case Results::Zoning: {
                // Either a little damaged opponent or a badly damaged bot is reason enough, but
                // the distance has to be right in both cases.
                bool isTime = damage <= config.ZoningOpponentMaxDamage ||
                              bot.CharacterInfo.GeneralInfo.TotalDamage >= config.ZoningSelfMinDamage;
                Fixed distance = FixedVector2::Distance(bot.Transform2D.Position, opponent.Transform2D.Position);
                return isTime && distance > ZoningMinimumDistance.Resolve(frame, bot);
            }
        }
        return false;
    }

    Results Choose(Frame& frame, const Character& bot, const Character& opponent,
        const BotDifficultyCombatAttackConfiguration& config, Fixed faultRoll) const {
        // Each result lands in exactly one of the lists, and the choice within a list is even.
        boost::container::static_vector<Results, 3> sensible, others;
        for (Results result : {Results::DealDamage, Results::Knockout, Results::Zoning})
            (MakesSense(result, frame, bot, opponent, config) ? sensible : others).push_back(result);
        // The chosen list can't be empty. If nothing is sensible, all three results are in
        // `others`; if everything is sensible, a fault has nothing wrong to pick and `sensible` is
        // used after all.
        bool isWrong = sensible.empty() || (faultRoll <= config.ResultFaultyCalculation && !others.empty());
        const auto& choices = isWrong ? others : sensible;
        return choices[size_t(frame.RandomInt(0, int32_t(choices.size())))];
    }
};
VORLAN_DESCRIBE(DetermineCombatAttackingResult, (AIAction), (ZoningMinimumDistance))

// --- Which attack ---------------------------------------------------------------------------------------------------

struct SetCombatAttackAction : AIAction {
    CharacterBotCombatAttackActionType ForcedAction = CharacterBotCombatAttackActionType::None;

    void Update(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        if (!opponent) return;
        CharacterBotCombatAttackingInfo& info = Attacking(bot);
        // Has to be settled before the next statement passes it on. ResultToReach goes along with
        // it, so DetermineCombatAttackingResult should have run for this opponent.
        info.CanExecuteAirAttack =
            GetDifficulty(frame, bot)
                .CombatConfig.AttackConfig.AirAttackProbabilities.CanExecuteAirAttack(frame, bot, *opponent);
        info.AttackAction_.Set(Attacks(bot).GetCorrectResultState(
            frame, bot, info.CanExecuteAirAttack, info.ResultToReach, ForcedAction, info.AttackIsGroundAttack));
    }
};
VORLAN_DESCRIBE(SetCombatAttackAction, (AIAction), (ForcedAction))

void DetermineCombatAttackActionToOpponentOnEdge(Frame& frame, Character& bot) {
    // Picks from a list of its own and pays no heed to ResultToReach. Air attacks are allowed here
    // without a roll, and CanExecuteAirAttack is set to agree with that.
    CharacterBotCombatAttackingInfo& info = Attacking(bot);
    info.AttackAction_.Set(Attacks(bot).AttacksWhenOpponentOnEdge.GetCorrectState(
        frame, bot, true, CharacterBotCombatAttackActionType::None, info.AttackIsGroundAttack));
    info.CanExecuteAirAttack = true;
}

// For somebody who stands one jump or two above: whoever comes up beside him is struck first.
void SetCombatUpwardAttackAction(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    if (!opponent) return;
    const Fixed height = opponent->Transform2D.Position.Y - bot.Transform2D.Position.Y;
    // From 1 to 5 above the bot, both included. Outside of that, the action chosen earlier stays.
    if (height < 1 || height > 5) return;
    // The first match in authored order wins, without weights or a draw. A Y above 0 means that
    // the attack is pressed with the stick up. As it comes from the air states, it is marked as no
    // ground attack, which CombatAttackStateIsInCorrectGroundedState relies on.
    for (const CharacterBotCombatAttackingResultData& data : Attacks(bot).ResultData)
        for (const CharacterBotAttackActionWrapper& wrapper : data.LinkedAirStates) {
            const CharacterBotAttackAction* action = wrapper.Action.Instance();
            if (!action || action->Directional.Y <= 0) continue;
            Attacking(bot).AttackAction_.Set(action);
            Attacking(bot).AttackIsGroundAttack = false;
            return;
        }
}

struct DetermineCombatZoningAttack : AIAction {
    AIParamInt MaxZoningAttackDelay = 120;

    void Update(Frame& frame, Character& bot) const override {
        CharacterBotCombatZoningInfo& zoning = Combat(bot).IdleInfo.ZoningInfo;
        // A planned attack stays planned, so that calling this in every tick doesn't keep pushing
        // it back. ResetCombatZoningAttack makes room for the next one.
        if (!zoning.AttackToExecute_.IsNone() && zoning.ExecuteAtFrame > 0) return;
        const CharacterBotAttackAction* action = Attacks(bot).GetCorrectResultState(
            frame, bot, true, Results::Zoning, CharacterBotCombatAttackActionType::None, zoning.AttackIsGroundAttack);
        // At least 1, or the upper bound would fall below the lower one. At frame 600 with a delay
        // of 120 the bounds are 601 and 720.
        int32_t delay = std::max(MaxZoningAttackDelay.Resolve(frame, bot), 1);
        zoning.ExecuteAtFrame = frame.RandomInt(frame.Number + 1, frame.Number + delay);
        zoning.AttackToExecute_.Set(action);
    }
};
VORLAN_DESCRIBE(DetermineCombatZoningAttack, (AIAction), (MaxZoningAttackDelay))

void SetCombatAttackingChainedAction(Frame&, Character& bot) {
    // Moves on to the follow-up. At the end of a chain, or with nothing chosen, the action is
    // cleared, which the other nodes take as none. Ask HasCombatAttackingChainedState first, as it
    // looks at the current action.
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    Attacking(bot).AttackAction_.Set(action ? action->ChainedState.Instance() : nullptr);
}

// --- Waiting --------------------------------------------------------------------------------------------------------

void SetCombatAttackingAfterWaitTime(Frame& frame, Character& bot) {
    // Drawn once and kept, because a new draw for each comparison would make the pause end at
    // random.
    const BotDifficultyCombatAttackConfiguration& config = GetDifficulty(frame, bot).CombatConfig.AttackConfig;
    Attacking(bot).AfterAttackingWaitTime =
        frame.RandomFixed(config.AfterAttackWaitTimeMin, config.AfterAttackWaitTimeMax);
}
void DetermineCombatIdleWaitTime(Frame& frame, Character& bot) {
    const BotDifficultyCombatIdleConfiguration& config = GetDifficulty(frame, bot).CombatConfig.IdleConfig;
    Combat(bot).IdleInfo.WaitingTime = frame.RandomFixed(config.MinimumIdleWaitTime, config.MaximumIdleWaitTime);
}
bool CombatAttackAfterWaitingTimeFinished(Frame&, Character& bot) {
    // Measured on the state machine's clock against the pause drawn by
    // SetCombatAttackingAfterWaitTime, which has to come first. A pause of 0 is over at once.
    return bot.HFSMAgent.Data.Time >= Attacking(bot).AfterAttackingWaitTime;
}
bool CombatIdleWaitingTimeFinished(Frame&, Character& bot) {
    return bot.HFSMAgent.Data.Time >= Combat(bot).IdleInfo.WaitingTime;
}

// --- Pressing buttons -----------------------------------------------------------------------------------------------

void ExecuteCombatAction(Frame& frame, Character& bot) {
    // Asked again at the moment of the press, since the opponent may have lowered his guard after
    // the attack was chosen. The input then stays as it was.
    if (!MayStrike(frame, bot)) return;  // any more
    // Replaces the whole input, including any stick direction set before in this tick.
    if (const CharacterBotAttackAction* action = Attacking(bot).AttackAction())
        InputOf(bot) = action->GetInput(frame, bot);
}
void ExecuteCombatZoningAttack(Frame& frame, Character& bot) {
    if (const CharacterBotAttackAction* action = Combat(bot).IdleInfo.ZoningInfo.AttackToExecute())
        InputOf(bot) = action->GetInput(frame, bot);
}

// --- Before and after a blow that asks for it -----------------------------------------------------------------------

void SetCombatAttackActionBeforeDirection(Frame& frame, Character& bot) {
    // The direction is settled once and stored, so the bot holds its course during the step even
    // if the opponent changes sides.
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    if (action)
        Attacking(bot).AttackActionBeforeDirection = TowardsOpponent(frame, bot, action->ExecuteBefore.Directional);
}

void ExecuteCombatAttackingBeforeState(Frame&, Character& bot) {
    // Lets go of all buttons, so that the stick alone leads to the wanted state.
    InputOf(bot) = {};
    InputOf(bot).Directional = Attacking(bot).AttackActionBeforeDirection;
}

void ExecuteCombatAttackingAfterState(Frame& frame, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    if (!action) return;
    InputOf(bot) = {};
    // Worked out anew in each call, unlike the stored direction of the step before the attack, so
    // it follows the opponent.
    InputOf(bot).Directional = TowardsOpponent(frame, bot, action->ExecuteAfter.Directional);
}

bool HasExecutedCombatAttackActionBefore(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    // Without an action there is nothing to wait for, so this says yes, as does its counterpart
    // for the step after. The Check decisions say no in that case.
    return !action || action->ExecuteBefore.CanBeExecuted(bot);
}

bool HasExecutedCombatAttackActionAfter(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    return !action || action->ExecuteAfter.HasBeenExecuted(bot);
}

bool CheckCanExecuteCombatAttackAction(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    // Asks whether the action has such a step at all; whether the bot is through with it is up to
    // HasExecutedCombatAttackActionBefore.
    return action && !action->ExecuteBefore.StatesToBeIn.empty();
}

bool CheckHasCombatAttackActionAfter(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    return action && !action->ExecuteAfter.ExecutedWhenInStates.empty();
}

bool CheckCanExecuteCombatAttackActionAfter(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    const CharacterStateData* current = bot.CharacterState.CurrentState();
    if (!action || !current) return false;
    // The step begins by the type of the current state but ends by its name, through
    // ExecutedWhenInStates. An empty list of types matches nothing, so the step wouldn't begin.
    const auto& types = action->ExecuteAfter.ExecuteWhenInStateTypes;
    return std::ranges::find(types, current->StateType) != types.end();
}

bool CannotExecuteAttackActionAfter(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    const CharacterStateData* state = action ? action->State.Instance() : nullptr;
    // True when there is no step to wait for, or when the bot's last state has the type of the
    // attack's own state, so that the attack already lies behind it. An action whose state can't
    // be resolved is judged by the list alone.
    return !action || action->ExecuteAfter.ExecutedWhenInStates.empty() ||
           (state && bot.CharacterInfo.LastState == state->StateType);
}

// --- Forgetting -----------------------------------------------------------------------------------------------------

void ResetCombatVariables(Frame&, Character& bot) { Combat(bot) = {}; }
void ResetCombatDodgeVariables(Frame&, Character& bot) { Combat(bot).DodgeInfo = {}; }
void ResetCombatZoningAttack(Frame&, Character& bot) { Combat(bot).IdleInfo.ZoningInfo = {}; }
// The opponent is kept among the targets and not in the combat info, so ResetCombatVariables
// doesn't touch it and it needs a reset of its own.
void ResetCombatOpponent(Frame&, Character& bot) {
    bot.CharacterInfo.CharacterBotInfo.Targets.Opponent = EntityRefCharacter::None();
}
void ResetCombatOpponentIfRequired(Frame& frame, Character& bot) {
    // IsValidOpponent accepts none, so an opponent who is gone needs no check of his own.
    if (!IsValidOpponent(GetOpponent(frame, bot), &bot)) ResetCombatOpponent(frame, bot);
}

// --- How far it has come --------------------------------------------------------------------------------------------

bool HasCombatOpponent(Frame& frame, Character& bot) { return GetOpponent(frame, bot); }
bool CombatAttackStateIsGroundedState(Frame&, Character& bot) { return Attacking(bot).AttackIsGroundAttack; }
bool CombatAttackStateIsInCorrectGroundedState(Frame&, Character& bot) {
    // A ground attack wants the bot on the ground, an air attack wants it in the air. Both sides
    // become bool first, so that truth is compared and not the stored values.
    return bool(Attacking(bot).AttackIsGroundAttack) == bool(bot.CollisionInfo.below);
}

bool NeedsExecuteZoneAttack(Frame& frame, Character& bot) {
    // True from the planned frame onwards, so a tick in which nobody asks doesn't lose the attack.
    // Only the time is looked at; the attack has to be planned before.
    return frame.Number >= Combat(bot).IdleInfo.ZoningInfo.ExecuteAtFrame;
}
bool HasExecutedZoneAttack(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Combat(bot).IdleInfo.ZoningInfo.AttackToExecute();
    const CharacterStateData* state = action ? action->State.Instance() : nullptr;
    const CharacterStateData* current = bot.CharacterState.CurrentState();
    // With no state to wait for, this counts as done and the bot can move on.
    // HasExecutedCombatAction answers no in the same case.
    return !state || (current && current->StateType == state->StateType);
}
bool HasExecutedCombatAction(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    const CharacterStateData* state = action ? action->State.Instance() : nullptr;
    const CharacterStateData* current = bot.CharacterState.CurrentState();
    if (!state || !current) return false;
    if (current->AnimationData.clipName == state->AnimationData.clipName) return true;  // a variant of it is it, too
    // With another clip the type alone is enough, but only while the bot's footing disagrees with
    // the kind of attack, such as a ground attack with the bot in the air. While they agree, the
    // clip decides.
    return bot.CharacterInfo.ActiveState == state->StateType &&
           bool(bot.CollisionInfo.below) != bool(Attacking(bot).AttackIsGroundAttack);
}

bool HasCombatAttackingChainedState(Frame&, Character& bot) {
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    const CharacterBotAttackAction* next = action ? action->ChainedState.Instance() : nullptr;
    // An action chained to itself counts as the end of the chain, or the bot would find a
    // follow-up for ever.
    if (!next || next == action) return false;
    const CharacterStateData* current = bot.CharacterState.CurrentState();
    const AttackData* attack = current ? current->AttackData.Instance() : nullptr;
    // A current state without attack data doesn't stand in the way; one that has it must allow
    // chaining.
    return !attack || attack->Chain.ChainEnabled();
}

struct SetCombatPrimaryState : AIAction {
    PrimaryStates PrimaryState = PrimaryStates::None;

    // Merely leaves a wish. PrimaryState changes with the next DetermineCombatPrimaryState, which
    // also uses the wish up.
    void Update(Frame&, Character& bot) const override { Combat(bot).ForcePrimaryState = PrimaryState; }
};
VORLAN_DESCRIBE(SetCombatPrimaryState, (AIAction), (PrimaryState))

struct HasCombatPrimaryStateDecision : HFSMDecision {
    PrimaryStates PrimaryState = PrimaryStates::None;

    bool Decide(Frame&, Character& bot) const override { return Combat(bot).PrimaryState == PrimaryState; }
};
VORLAN_DESCRIBE(HasCombatPrimaryStateDecision, (HFSMDecision), (PrimaryState))

struct HasCombatContentLevelDecision : HFSMDecision {
    BotCombatContentLevels ContentLevel = BotCombatContentLevels::None;

    bool Decide(Frame&, Character& bot) const override {
        // Reads what GetCombatContentLevels rolled last, so the answer holds until the next roll
        // or reset.
        return HasContentLevel(Combat(bot).ContentLevels, ContentLevel);
    }
};
VORLAN_DESCRIBE(HasCombatContentLevelDecision, (HFSMDecision), (ContentLevel))

}  // namespace

// Ties names to code. Plain functions go through AddAction and AddDecision; nodes with parameters
// of their own are types and go through AddNode. Nodes are looked up by these strings, as the
// tests do, so changing one breaks whoever asks for it, even though the code still compiles.
void RegisterCombatNodes() {
    AddDecision<IsOutForBlows>("IsOutForBlows");
    AddAction<DetermineCombatPrimaryState>("DetermineCombatPrimaryState");
    AddAction<GetCombatContentLevels>("GetCombatContentLevels");
    AddAction<DetermineCombatAttackActionToOpponentOnEdge>("DetermineCombatAttackActionToOpponentOnEdge");
    AddAction<SetCombatUpwardAttackAction>("SetCombatUpwardAttackAction");
    AddAction<SetCombatAttackingChainedAction>("SetCombatAttackingChainedAction");
    AddAction<SetCombatAttackingAfterWaitTime>("SetCombatAttackingAfterWaitTime");
    AddAction<DetermineCombatIdleWaitTime>("DetermineCombatIdleWaitTime");
    AddAction<ExecuteCombatAction>("ExecuteCombatAction");
    AddAction<ExecuteCombatZoningAttack>("ExecuteCombatZoningAttack");
    AddAction<ResetCombatVariables>("ResetCombatVariables");
    AddAction<ResetCombatDodgeVariables>("ResetCombatDodgeVariables");
    AddAction<ResetCombatZoningAttack>("ResetCombatZoningAttack");
    AddAction<ResetCombatOpponent>("ResetCombatOpponent");
    AddAction<ResetCombatOpponentIfRequired>("ResetCombatOpponentIfRequired");
    AddNode<DetermineCombatAttackingResult>("DetermineCombatAttackingResult");
    AddNode<SetCombatAttackAction>("SetCombatAttackAction");
    AddNode<DetermineCombatZoningAttack>("DetermineCombatZoningAttack");
    AddNode<SetCombatPrimaryState>("SetCombatPrimaryState");

    AddAction<SetCombatAttackActionBeforeDirection>("SetCombatAttackActionBeforeDirection");
    AddAction<ExecuteCombatAttackingBeforeState>("ExecuteCombatAttackingBeforeState");
    AddAction<ExecuteCombatAttackingAfterState>("ExecuteCombatAttackingAfterState");
    AddDecision<HasExecutedCombatAttackActionBefore>("HasExecutedCombatAttackActionBefore");
    AddDecision<HasExecutedCombatAttackActionAfter>("HasExecutedCombatAttackActionAfter");
    AddDecision<CheckCanExecuteCombatAttackAction>("CheckCanExecuteCombatAttackAction");
    AddDecision<CheckHasCombatAttackActionAfter>("CheckHasCombatAttackActionAfter");
    AddDecision<CheckCanExecuteCombatAttackActionAfter>("CheckCanExecuteCombatAttackActionAfter");
    AddDecision<CannotExecuteAttackActionAfter>("CannotExecuteAttackActionAfter");

    AddDecision<HasCombatOpponent>("HasCombatOpponent");
    AddDecision<CombatAttackStateIsGroundedState>("CombatAttackStateIsGroundedState");
    AddDecision<CombatAttackStateIsInCorrectGroundedState>("CombatAttackStateIsInCorrectGroundedState");
    AddDecision<CombatAttackAfterWaitingTimeFinished>("CombatAttackAfterWaitingTimeFinished");
    AddDecision<CombatIdleWaitingTimeFinished>("CombatIdleWaitingTimeFinished");
    AddDecision<NeedsExecuteZoneAttack>("NeedsExecuteZoneAttack");
    AddDecision<HasExecutedZoneAttack>("HasExecutedZoneAttack");
    AddDecision<HasExecutedCombatAction>("HasExecutedCombatAction");
    // The registered name is longer than that of the function; lookups need the longer one.
    AddDecision<HasCombatAttackingChainedState>("HasCombatAttackingChainedStateDecision");
    AddNode<HasCombatPrimaryStateDecision>("HasCombatPrimaryStateDecision");
    AddNode<HasCombatContentLevelDecision>("HasCombatContentLevelDecision");

    // These are assets and not nodes. CharacterBotAttackAction is abstract, so each concrete type
    // needs a name of its own by which it can be created.
    SimAssetTypes::Add<CharacterBotNormalAttackAction>("CharacterBotNormalAttackAction");
    SimAssetTypes::Add<CharacterBotHeavyAttackAction>("CharacterBotHeavyAttackAction");
    SimAssetTypes::Add<CharacterBotSpecialAttackAction>("CharacterBotSpecialAttackAction");
    SimAssetTypes::Add<CharacterBotGrabAttackAction>("CharacterBotGrabAttackAction");
}

}  // namespace vorlan::sim
