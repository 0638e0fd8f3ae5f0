/*
 * Offers small building blocks for bot graphs, from combat flags and dodge timing to edge
 * guarding, logic and blackboard values. The nodes hold nothing but their settings, and what they
 * change lives on the bot or on its blackboard, so one node writes a value that another reads
 * later. Edge guarding shows the pattern: one action stores a move, a second presses its input, a
 * decision sees whether the bot has entered its state, and a third action clears it.
 * RegisterSpareNodes makes the nodes available by name.
 */
#include "sim/bots/AIBlackboard.h"
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/HitPrediction.h"
#include "sim/bots/RecoveryPlan.h"
#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/frame/SimMethods.h"
#include "sim/records/CustomAnimator.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>

// Nodes that bot graphs may name and none does at present.
namespace vorlan::sim {
namespace {

// --- Fighting -------------------------------------------------------------------------------------------------------

void DetermineCombatIdleAfterActionWaitTime(Frame& frame, Character& bot) {
    // Rolls the wait once and stores it, so that CombatIdleAfterActionWaitingTimeFinished measures
    // against a fixed value instead of a new one at each check.
    const BotDifficultyCombatIdleConfiguration& config = GetDifficulty(frame, bot).CombatConfig.IdleConfig;
    Combat(bot).IdleInfo.AfterActionWaitTime =
        frame.RandomFixed(config.MinimumAfterActionWaitTime, config.MaximumAfterActionWaitTime);
}

void DetermineCombatInput(Frame&, Character&) {}

// Clears the attack info as a whole, and with it the flag that CanExecuteAirCombatAttackAction
// reads.
void ResetCombatAttackingVariables(Frame&, Character& bot) { Attacking(bot) = {}; }

// Touches this one field; the other combat info, such as the idle wait, stays.
void ResetCombatPrimaryState(Frame&, Character& bot) {
    Combat(bot).PrimaryState = CharacterBotCombatPrimaryStates::None;
}

struct SetCombatForceLeaveTriggeredState : AIAction {
    // The default lowers the flag. A graph that wants IsCombatForceLeaveTriggeredState to say yes
    // has to set this to true.
    bool Value = false;

    void Update(Frame&, Character& bot) const override { Combat(bot).ForceLeaveTriggeredState = Value; }
};
VORLAN_DESCRIBE(SetCombatForceLeaveTriggeredState, (AIAction), (Value))

bool ChangePrimaryState(Frame&, Character& bot) { return Combat(bot).ChangePrimaryState; }

bool IsCombatForceLeaveTriggeredState(Frame&, Character& bot) { return Combat(bot).ForceLeaveTriggeredState; }

bool CanExecuteAirCombatAttackAction(Frame&, Character& bot) { return Attacking(bot).CanExecuteAirAttack; }

bool CombatIdleAfterActionWaitingTimeFinished(Frame&, Character& bot) {
    // Time and wait are both in seconds. The comparison includes equality, so a wait of 0 is over
    // at once.
    return bot.HFSMAgent.Data.Time >= Combat(bot).IdleInfo.AfterActionWaitTime;
}

// --- Defence --------------------------------------------------------------------------------------------------------

struct HasAirExecutionLeftDecision : HFSMDecision {
    AirStateExecutionType ExecutionType = AirStateExecutionType::None;

    // Asks the data of the bot's own character, so the same node can answer differently for two
    // characters.
    bool Decide(Frame&, Character& bot) const override {
        return bot.Fields.CharacterData()->CanExecuteStateInAir(bot, ExecutionType);
    }
};
VORLAN_DESCRIBE(HasAirExecutionLeftDecision, (HFSMDecision), (ExecutionType))

struct SetCombatDodgeReactionTimeMultiplier : AIAction {
    // A factor, so 1 leaves the reaction time unchanged. The value stays in the bot's dodge info
    // after the node has run, and has to be set back by another write.
    Fixed ReactionTimeMultiplier = 1;

    void Update(Frame&, Character& bot) const override { Dodge(bot).ReactionTimeMultiplier = ReactionTimeMultiplier; }
};
VORLAN_DESCRIBE(SetCombatDodgeReactionTimeMultiplier, (AIAction), (ReactionTimeMultiplier))

bool PassedDodgeWaitingTime(Frame& frame, Character& bot) {
    // Yes when no hit is expected, which 0 stands for, or when the hit comes before a reaction
    // could start up. At frame 100 with a startup of 8, a hit at 105 is past waiting for, while
    // one at 108 is not.
    int32_t hitFrame = Dodge(bot).WillGetHitAtFrame;
    return hitFrame == 0 || hitFrame < frame.Number + GetReactionStartupFrames(bot);
}

struct NeedsExecuteDodgeThisFrameDecision : HFSMDecision {
    // Extra ticks of lead on top of the startup; a larger value makes the bot dodge earlier.
    int32_t Offset = 10;

    bool Decide(Frame& frame, Character& bot) const override {
        int32_t hitFrame = Dodge(bot).WillGetHitAtFrame;
        // At frame 100 with a startup of 8 and an offset of 10, a hit at 118 calls for the dodge
        // now and one at 119 can wait. The test against 0 is needed, as no expected hit would
        // otherwise look long overdue.
        return hitFrame > 0 && frame.Number + GetReactionStartupFrames(bot) + Offset >= hitFrame;
    }
};
VORLAN_DESCRIBE(NeedsExecuteDodgeThisFrameDecision, (HFSMDecision), (Offset))

void ExecuteDodgeTowardsTarget(Frame& frame, Character& bot) {
    // Writes the defend button and the stick together and leaves the rest of the input alone.
    InputOf(bot).Defend = true;
    InputOf(bot).Directional = TowardsThreat(frame, bot);
}

struct ExecuteSpecial : AIAction {
    // The order is the index into Sticks below. A new direction needs its stick at the same place
    // in that table.
    enum class Directions : int32_t { None, Up, Right, Down, Left };

    Directions Direction = Directions::None;

    void Update(Frame&, Character& bot) const override {
        constexpr FixedVector2 Sticks[] = {{0, 0}, {0, 1}, {1, 0}, {0, -1}, {-1, 0}};
        InputOf(bot).SpecialAttack = true;
        // Replaces the stick that an earlier node may have set in this tick; None puts it in the
        // middle.
        InputOf(bot).Directional = Sticks[size_t(Direction)];
    }
};
VORLAN_DESCRIBE_ENUM(ExecuteSpecial::Directions, None, Up, Right, Down, Left)
VORLAN_DESCRIBE(ExecuteSpecial, (AIAction), (Direction))

void CheckAndResetCombatBlockedInfo(Frame& frame, Character& bot) {
    CharacterBotCombatBlockedInfo& blocked = Combat(bot).AttackBlockedInfo;
    // Both conditions must hold: the attacker is open and the recorded end of his attack has been
    // reached. Until then the info is kept for the nodes that still use it.
    if (IsBlockedAttackerOpen(frame, bot) && frame.Number >= blocked.AttackEndFrame) blocked = {};
}

// --- Edges ----------------------------------------------------------------------------------------------------------

void GetFurthestEdgeGrab(Frame& frame, Character& bot) {
    // If no edge is found the old one stays. This is the same field that the recovery nodes read,
    // so a new edge here also changes where a recovery path is measured from.
    if (const EdgeGrab* edge = FindEdge(frame, bot, true)) Info(bot).RecoveryInfo.EdgeGrab = edge->EntityRef();
}

// After this the edge nodes below do nothing or answer no, and PlanRecovery returns without a
// plan.
void ResetEdgeGrab(Frame&, Character& bot) { Info(bot).RecoveryInfo.EdgeGrab = EntityRefEdgeGrab::None(); }

void MoveTowardsEdgeGrab(Frame& frame, Character& bot) {
    // Without a valid edge the input stays as it is.
    if (const EdgeGrab* edge = frame.GetEdgeGrab(Info(bot).RecoveryInfo.EdgeGrab))
        MoveToTarget(frame, bot, edge->Transform2D.Position, 0, 0, 0.5_fp);
}

bool IsMovingTowardsEdgeGrab(Frame& frame, Character& bot) {
    // Compares the sign of the real speed with the side on which the edge lies: at speed -2 with
    // the edge 3 units to the left both are negative and the answer is yes. The stick plays no
    // part, so a bot that is knocked towards the edge counts too.
    const EdgeGrab* edge = frame.GetEdgeGrab(Info(bot).RecoveryInfo.EdgeGrab);
    return edge && FixedMath::ToSign(bot.CharacterInfo.GeneralInfo.Velocity.X) ==
                       FixedMath::ToSign(edge->Transform2D.Position.X - bot.Transform2D.Position.X);
}

struct IsOpponentDistanceToEdgeGrabInRange : HFSMDecision {
    // Limits for X and Y separately.
    FixedVector2 MaxDistancesToEdgeGrab{};

    bool Decide(Frame& frame, Character& bot) const override {
        return IsNearEdgeGrab(frame, GetOpponent(frame, bot), MaxDistancesToEdgeGrab);
    }
};
VORLAN_DESCRIBE(IsOpponentDistanceToEdgeGrabInRange, (HFSMDecision), (MaxDistancesToEdgeGrab))

struct IsOpponentCloserToEdgeGrab : HFSMDecision {
    // The lead in X that the opponent must have. With the bot 3 away and an offset of 0.5, an
    // opponent at 2.5 counts as closer and one at 2.6 does not.
    Fixed Offset = 0.5_fp;

    bool Decide(Frame& frame, Character& bot) const override {
        FixedVector2 own{}, other{};
        // If either distance can't be had, the answer is no. Heights are left out of the
        // comparison.
        return GetDistanceToEdgeGrab(frame, &bot, own) &&
               GetDistanceToEdgeGrab(frame, GetOpponent(frame, bot), other) && own.X - Offset >= other.X;
    }
};
VORLAN_DESCRIBE(IsOpponentCloserToEdgeGrab, (HFSMDecision), (Offset))

struct EdgeGrabReached : HFSMDecision {
    Fixed Offset = 1;

    bool Decide(Frame& frame, Character& bot) const override {
        const EdgeGrab* edge = frame.GetEdgeGrab(Info(bot).RecoveryInfo.EdgeGrab);
        if (!edge) return false;
        FixedVector2 position = bot.Transform2D.Position, target = edge->Transform2D.Position;
        // The offset applies to both axes, so a bot straight below the edge hasn't reached it
        // until it is high enough as well.
        return IsCloseEnoughX(frame, position, target, Offset, true) && IsCloseEnoughY(frame, position, target, Offset);
    }
};
VORLAN_DESCRIBE(EdgeGrabReached, (HFSMDecision), (Offset))

void DetermineEdgeGuardRecoveryAction(Frame& frame, Character& bot) {
    // Chooses the move for the edge guard as the recovery planner does, but in the direction of
    // the opponent and with the air moves the bot really has left.
    int direction = GetTargetDirection(frame, bot, TargetType::Opponent);
    const CharacterBotRecoveryAction* action =
        ChooseRecoveryMove(frame, bot, RecoveryInputActions::Jump, AirStateExecutionsLeft(bot), direction);
    if (!action) {
        LogInfo("Blowing off edge guard because no action could be used at frame {0}", frame.Number);
        // Without a move the whole edge guard is called off, not just this attempt. The Set that
        // follows then stores null, which the nodes below take as no move.
        Info(bot).EdgeGuardInfo = {};
    }
    Info(bot).EdgeGuardInfo.EdgeGuardAction_.Set(action);
}

void ExecuteEdgeGuardRecoveryAction(Frame& frame, Character& bot) {
    // Replaces the complete input, including what earlier nodes wrote in this tick. The direction
    // is asked for again at each call, so the move follows an opponent who changes sides.
    if (const CharacterBotRecoveryAction* action = Info(bot).EdgeGuardInfo.EdgeGuardAction())
        Info(bot).BotInput = action->GetInput(GetTargetDirection(frame, bot, TargetType::Opponent));
}

// Judges by the state the bot is in, not by the input it gave, so it says yes once the move has
// really begun. A missing move, linked state or current state gives no.
bool EdgeGuardRecoveryActionExecuted(Frame&, Character& bot) {
    const CharacterBotRecoveryAction* action = Info(bot).EdgeGuardInfo.EdgeGuardAction();
    const CharacterStateData* state = action ? action->LinkedState.Instance() : nullptr;
    const CharacterStateData* current = bot.CharacterState.CurrentState();
    return state && current && current->StateType == state->StateType;
}

// Forgets the move alone; IsEdgeGuarding and EdgeGuardExecuted keep their values.
void ResetEdgeGuardRecoveryAction(Frame&, Character& bot) { Info(bot).EdgeGuardInfo.EdgeGuardAction_.Set(nullptr); }

// A stored flag that SetEdgeGuardExecuted writes, unlike EdgeGuardRecoveryActionExecuted, which
// looks at the bot's state.
bool EdgeGuardExecuted(Frame&, Character& bot) { return Info(bot).EdgeGuardInfo.EdgeGuardExecuted; }

void ResetEdgeGuardingIfNeeded(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    // Gone means that a target was set and can no longer be found or is dead. A bot that has no
    // target set keeps its edge guard info.
    bool isGone = Info(bot).Targets.HasOpponent() && (!opponent || opponent->CharacterInfo.GeneralInfo.IsDead);
    if (Info(bot).EdgeGuardInfo.IsEdgeGuarding && isGone) Info(bot).EdgeGuardInfo = {};
}

struct SetEdgeGuardExecuted : AIAction {
    bool Value = false;

    void Update(Frame&, Character& bot) const override { Info(bot).EdgeGuardInfo.EdgeGuardExecuted = Value; }
};
VORLAN_DESCRIBE(SetEdgeGuardExecuted, (AIAction), (Value))

// --- Logic and the blackboard ---------------------------------------------------------------------------------------

bool Answer(const HFSMDecisionLink& link, Frame& frame, Character& bot) {
    // A link without a decision answers no. So it makes an And fail, adds nothing to an Or, and
    // turns a Not into yes.
    const HFSMDecision* decision = link.Instance();
    return decision && decision->Decide(frame, bot);
}

struct HFSMAndDecision : HFSMLogicalDecision {  // true when there are none
    bool Decide(Frame& frame, Character& bot) const override {
        // Stops at the first no, so decisions after it are not asked.
        return std::ranges::all_of(Decisions, [&](const HFSMDecisionLink& link) { return Answer(link, frame, bot); });
    }
};
VORLAN_DESCRIBE(HFSMAndDecision, (HFSMLogicalDecision), ())

struct HFSMOrDecision : HFSMLogicalDecision {
    // Stops at the first yes, and says no when the list is empty, the reverse of HFSMAndDecision.
    bool Decide(Frame& frame, Character& bot) const override {
        return std::ranges::any_of(Decisions, [&](const HFSMDecisionLink& link) { return Answer(link, frame, bot); });
    }
};
VORLAN_DESCRIBE(HFSMOrDecision, (HFSMLogicalDecision), ())

struct HFSMNotDecision : HFSMLogicalDecision {  // of the first
    // An empty list gives no rather than yes, so a Not that was left blank doesn't open a
    // transition. Entries after the first are ignored.
    bool Decide(Frame& frame, Character& bot) const override {
        return !Decisions.empty() && !Answer(Decisions[0], frame, bot);
    }
};
VORLAN_DESCRIBE(HFSMNotDecision, (HFSMLogicalDecision), ())

struct TrueDecision : HFSMDecision {
    bool Decide(Frame&, Character&) const override { return true; }
};
VORLAN_DESCRIBE(TrueDecision, (HFSMDecision), ())

struct HFSMFrameTimerDecision : HFSMDecision {
    AIParamInt FramesToTrueState = 60;

    bool Decide(Frame& frame, Character& bot) const override {
        // The agent's time is in seconds and is turned into ticks before the comparison. At 60
        // ticks a second the default of 60 is reached after one second.
        return SecondsToFrames(frame, bot.HFSMAgent.Data.Time) >= FramesToTrueState.Resolve(frame, bot);
    }
};
VORLAN_DESCRIBE(HFSMFrameTimerDecision, (HFSMDecision), (FramesToTrueState))

struct IdleAction : AIAction {
    void Update(Frame&, Character&) const override {}
};
VORLAN_DESCRIBE(IdleAction, (AIAction), ())

struct SetBlackboardBoolean : AIAction {
    AIBlackboardValueKey<bool> Key;
    AIParamBool Value;

    void Update(Frame& frame, Character& bot) const override {
        // The value is resolved when the action runs, for this bot, and the result is what gets
        // stored.
        AIBlackboard::Set(frame, bot, Key, Value.Resolve(frame, bot));
    }
};
VORLAN_DESCRIBE(SetBlackboardBoolean, (AIAction), (Key, Value))

struct SetBlackboardInt : AIAction {
    AIBlackboardValueKey<int32_t> Key;
    AIParamInt Value = 1;

    void Update(Frame& frame, Character& bot) const override {
        AIBlackboard::Set(frame, bot, Key, Value.Resolve(frame, bot));
    }
};
VORLAN_DESCRIBE(SetBlackboardInt, (AIAction), (Key, Value))

struct IncreaseBlackboardInt : AIAction {
    AIBlackboardValueKey<int32_t> Key{"PickupCount"};
    AIParamInt IncrementAmount;

    void Update(Frame& frame, Character& bot) const override {
        // Adds in unsigned numbers, because signed overflow is undefined in C++. The sum wraps
        // instead: 2147483647 plus 1 becomes -2147483648. Negative amounts work as usual, so 5 and
        // -2 give 3.
        auto sum =
            uint32_t(AIBlackboard::Get<int32_t>(frame, bot, Key)) + uint32_t(IncrementAmount.Resolve(frame, bot));
        AIBlackboard::Set(frame, bot, Key, int32_t(sum));
    }
};
VORLAN_DESCRIBE(IncreaseBlackboardInt, (AIAction), (Key, IncrementAmount))

enum class EValueComparison : int32_t { None, LessThan, MoreThan, EqualTo };
VORLAN_DESCRIBE_ENUM(EValueComparison, None, LessThan, MoreThan, EqualTo)

struct CheckBlackboardInt : HFSMDecision {
    AIBlackboardValueKey<int32_t> Key{"PickupCount"};
    // With the defaults the answer is yes from a value of 2 on, since 1 is not more than 1.
    EValueComparison Comparison = EValueComparison::MoreThan;
    AIParamInt DesiredValue = 1;

    bool Decide(Frame& frame, Character& bot) const override {
        int32_t value = AIBlackboard::Get<int32_t>(frame, bot, Key), desired = DesiredValue.Resolve(frame, bot);
        switch (Comparison) {
            case EValueComparison::LessThan:
                return value < desired;
            case EValueComparison::MoreThan:
                return value > desired;
            case EValueComparison::EqualTo:
                return value == desired;
            case EValueComparison::None:
                return false;
        }
        // Reached only by a number outside the enum, which then counts as no.
        return false;
    }
};
VORLAN_DESCRIBE(CheckBlackboardInt, (HFSMDecision), (Key, Comparison, DesiredValue))

// --- Recovery -------------------------------------------------------------------------------------------------------

bool HasRecoveryInputsCalculated(Frame&, Character& bot) { return Recovery(bot).TotalCalculatedInputs > 0; }

// --- Looking around -------------------------------------------------------------------------------------------------

void ResetSpawnedOpponent(Frame&, Character& bot) {
    // Drops the spawned opponent alone; the current opponent in Targets is a separate reference
    // and stays.
    bot.CharacterInfo.CharacterBotInfo.CombatInfo.SpawnedOpponent = EntityRefCharacter::None();
}

bool IsMovingTowardsTarget(Frame&, Character& bot) {
    return bot.CharacterInfo.CharacterBotInfo.Targets.MoveTowardsTarget;
}

bool IsInFlinch(Frame&, Character& bot) { return bot.CharacterInfo.IsInFlinch(); }

bool IsEnemyCritical(Frame&, Character&) { return true; }

struct IsBelowOpponent : HFSMDecision {
    // Least height the opponent must be above the bot, itself included: at 0.5 a difference of 0.5
    // counts and 0.4 does not.
    Fixed Offset = 0.5_fp;

    bool Decide(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        if (!opponent) return false;
        Fixed height = opponent->Transform2D.Position.Y - bot.Transform2D.Position.Y;
        // The first test matters when Offset is 0 or less. Without it an opponent at the same
        // height, or even a lower one, would count as above.
        return height > 0 && height >= Offset;
    }
};
VORLAN_DESCRIBE(IsBelowOpponent, (HFSMDecision), (Offset))

struct RequestedAnimatorStateDecision : HFSMDecision {
    // The member has the same name as its type, so the type must be written with its namespace
    // here.
    sim::RequestAnimState RequestAnimState = sim::RequestAnimState::None;

    bool Decide(Frame&, Character& bot) const override {
        return RequestAnimState == bot.CharacterInfo.RequestAnimState;
    }
};
VORLAN_DESCRIBE(RequestedAnimatorStateDecision, (HFSMDecision), (RequestAnimState))

struct ChangeBotDifficultyLevel : AIAction {
    // False steps the difficulty down, so a node left at its default makes the bot easier.
    bool Increase = false;

    void Update(Frame& frame, Character& bot) const override {
        // Steps from the difficulty this bot has now and stores the result on this bot.
        SetBotDifficulty(bot, GetBotConfiguration(frame).Step(&GetDifficulty(frame, bot), Increase));
    }
};
VORLAN_DESCRIBE(ChangeBotDifficultyLevel, (AIAction), (Increase))

}  // namespace

// Functions go in through AddAction and AddDecision, structs with settings through AddNode. Graphs
// go by the strings, a few of which carry an ending that the function lacks, such as
// PassedDodgeWaitingTimeDecision, so renaming a function must leave its string alone.
void RegisterSpareNodes() {
    AddAction<DetermineCombatIdleAfterActionWaitTime>("DetermineCombatIdleAfterActionWaitTime");
    AddAction<DetermineCombatInput>("DetermineCombatInput");
    AddAction<ResetCombatAttackingVariables>("ResetCombatAttackingVariables");
    AddAction<ResetCombatPrimaryState>("ResetCombatPrimaryState");
    AddNode<SetCombatForceLeaveTriggeredState>("SetCombatForceLeaveTriggeredState");
    AddDecision<ChangePrimaryState>("ChangePrimaryStateDecision");
    AddDecision<IsCombatForceLeaveTriggeredState>("IsCombatForceLeaveTriggeredState");
    AddDecision<CanExecuteAirCombatAttackAction>("CanExecuteAirCombatAttackAction");
    AddDecision<CombatIdleAfterActionWaitingTimeFinished>("CombatIdleAfterActionWaitingTimeFinished");

    AddNode<HasAirExecutionLeftDecision>("HasAirExecutionLeftDecision");
    AddNode<SetCombatDodgeReactionTimeMultiplier>("SetCombatDodgeReactionTimeMultiplier");
    AddDecision<PassedDodgeWaitingTime>("PassedDodgeWaitingTimeDecision");
    AddNode<NeedsExecuteDodgeThisFrameDecision>("NeedsExecuteDodgeThisFrameDecision");
    AddAction<ExecuteDodgeTowardsTarget>("ExecuteDodgeTowardsTarget");
    AddNode<ExecuteSpecial>("ExecuteSpecial");
    AddAction<CheckAndResetCombatBlockedInfo>("CheckAndResetCombatBlockedInfo");

    AddAction<GetFurthestEdgeGrab>("GetFurthestEdgeGrab");
    AddAction<ResetEdgeGrab>("ResetEdgeGrab");
    AddAction<MoveTowardsEdgeGrab>("MoveTowardsEdgeGrab");
    AddDecision<IsMovingTowardsEdgeGrab>("IsMovingTowardsEdgeGrab");
    AddNode<IsOpponentDistanceToEdgeGrabInRange>("IsOpponentDistanceToEdgeGrabInRange");
    AddNode<IsOpponentCloserToEdgeGrab>("IsOpponentCloserToEdgeGrab");
    AddNode<EdgeGrabReached>("EdgeGrabReached");
    AddAction<DetermineEdgeGuardRecoveryAction>("DetermineEdgeGuardRecoveryAction");
    AddAction<ExecuteEdgeGuardRecoveryAction>("ExecuteEdgeGuardRecoveryAction");
    AddDecision<EdgeGuardRecoveryActionExecuted>("EdgeGuardRecoveryActionExecuted");
    AddAction<ResetEdgeGuardRecoveryAction>("ResetEdgeGuardRecoveryAction");
    AddDecision<EdgeGuardExecuted>("EdgeGuardExecuted");
    AddAction<ResetEdgeGuardingIfNeeded>("ResetEdgeGuardingIfNeeded");
    AddNode<SetEdgeGuardExecuted>("SetEdgeGuardExecuted");

    AddNode<HFSMAndDecision>("HFSMAndDecision");
    AddNode<HFSMOrDecision>("HFSMOrDecision");
    AddNode<HFSMNotDecision>("HFSMNotDecision");
    AddNode<TrueDecision>("TrueDecision");
    AddNode<HFSMFrameTimerDecision>("HFSMFrameTimerDecision");
    AddNode<IdleAction>("IdleAction");
    AddNode<SetBlackboardBoolean>("SetBlackboardBoolean");
    AddNode<SetBlackboardInt>("SetBlackboardInt");
    AddNode<IncreaseBlackboardInt>("IncreaseBlackboardInt");
    AddNode<CheckBlackboardInt>("CheckBlackboardInt");

    AddDecision<HasRecoveryInputsCalculated>("HasRecoveryInputsCalculatedDecision");

    AddAction<ResetSpawnedOpponent>("ResetSpawnedOpponent");
    AddDecision<IsMovingTowardsTarget>("IsMovingTowardsTarget");
    AddDecision<IsInFlinch>("IsInFlinch");
    AddDecision<IsEnemyCritical>("IsEnemyCriticalDecision");
    AddNode<IsBelowOpponent>("IsBelowOpponent");
    AddNode<RequestedAnimatorStateDecision>("RequestedAnimatorStateDecision");
    AddNode<ChangeBotDifficultyLevel>("ChangeBotDifficultyLevel");
}

}  // namespace vorlan::sim
