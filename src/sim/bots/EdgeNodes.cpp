#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/RecoveryPlan.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"

// Nodes that know the ledges of the arena: which one to come back to, and how to keep others from theirs.
namespace vorlan::sim {

static CharacterBotInfo& Info(Character& bot) { return bot.CharacterInfo.CharacterBotInfo; }

// The first of the edges to which no other is nearer, or farther.
static const EdgeGrab* FindEdge(const Frame& frame, const Character& character, bool farthest) {
    const EdgeGrab* best = nullptr;
    Fixed bestDistance = 0;
    for (const EdgeGrab& edge : frame.GetAllEdgeGrabs()) {
        Fixed distance = FixedVector2::Distance(edge.Transform2D.Position, character.Transform2D.Position);
        if (best && (farthest ? distance <= bestDistance : distance >= bestDistance)) continue;
        best = &edge;
        bestDistance = distance;
    }
    return best;
}

static void SetEdge(Character& bot, const EdgeGrab* edge) {
    if (edge) Info(bot).RecoveryInfo.EdgeGrab = edge->EntityRef();
}
static void GetClosestEdgeGrab(Frame& frame, Character& bot) { SetEdge(bot, FindEdge(frame, bot, false)); }
static void GetFurthestEdgeGrab(Frame& frame, Character& bot) { SetEdge(bot, FindEdge(frame, bot, true)); }
static void ResetEdgeGrab(Frame&, Character& bot) { Info(bot).RecoveryInfo.EdgeGrab = EntityRefEdgeGrab::None(); }

static void MoveTowardsEdgeGrab(Frame& frame, Character& bot) {
    if (const EdgeGrab* edge = frame.GetEdgeGrab(Info(bot).RecoveryInfo.EdgeGrab))
        MoveToTarget(frame, bot, edge->Transform2D.Position, 0, 0, 0.5_fp);
}
static bool IsMovingTowardsEdgeGrab(Frame& frame, Character& bot) {
    const EdgeGrab* edge = frame.GetEdgeGrab(Info(bot).RecoveryInfo.EdgeGrab);
    return edge && FixedMath::ToSign(bot.CharacterInfo.GeneralInfo.Velocity.X) ==
                       FixedMath::ToSign(edge->Transform2D.Position.X - bot.Transform2D.Position.X);
}
static bool IsOnEdgeGrab(Frame&, Character& bot) { return !bot.Fields.LinkedEdgeGrab.IsNone(); }
static bool IsOpponentOnEdgeGrab(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    return opponent && !opponent->Fields.LinkedEdgeGrab.IsNone();
}

// From the nearest edge to the character; false when there is no edge.
static bool GetDistanceToEdgeGrab(const Frame& frame, const Character* character, FixedVector2& distance) {
    const EdgeGrab* edge = character ? FindEdge(frame, *character, false) : nullptr;
    if (edge) distance = character->Transform2D.Position - edge->Transform2D.Position;
    return edge;
}
static bool IsWithin(const Frame& frame, const Character* character, FixedVector2 maxDistances) {
    FixedVector2 distance{};
    return GetDistanceToEdgeGrab(frame, character, distance) &&
           (FixedMath::Abs(distance.X) <= maxDistances.X || distance.Y <= maxDistances.Y);
}

namespace {

struct IsEdgeGrabInRange : HFSMDecision {
    Fixed MaxRadius = 2;

    bool Decide(Frame& frame, Character& bot) const override {
        FixedVector2 distance{};
        return GetDistanceToEdgeGrab(frame, &bot, distance) && distance.Magnitude() <= MaxRadius;
    }
};
VORLAN_DESCRIBE(IsEdgeGrabInRange, (HFSMDecision), (MaxRadius))

struct IsDistanceToEdgeGrabInRange : HFSMDecision {
    FixedVector2 MaxDistancesToEdgeGrab{};

    bool Decide(Frame& frame, Character& bot) const override { return IsWithin(frame, &bot, MaxDistancesToEdgeGrab); }
};
VORLAN_DESCRIBE(IsDistanceToEdgeGrabInRange, (HFSMDecision), (MaxDistancesToEdgeGrab))

struct IsOpponentDistanceToEdgeGrabInRange : HFSMDecision {
    FixedVector2 MaxDistancesToEdgeGrab{};

    bool Decide(Frame& frame, Character& bot) const override {
        return IsWithin(frame, GetOpponent(frame, bot), MaxDistancesToEdgeGrab);
    }
};
VORLAN_DESCRIBE(IsOpponentDistanceToEdgeGrabInRange, (HFSMDecision), (MaxDistancesToEdgeGrab))

struct IsOpponentCloserToEdgeGrab : HFSMDecision {
    Fixed Offset = 0.5_fp;

    bool Decide(Frame& frame, Character& bot) const override {
        FixedVector2 own{}, other{};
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
        return IsCloseEnoughX(frame, position, target, Offset, true) && IsCloseEnoughY(frame, position, target, Offset);
    }
};
VORLAN_DESCRIBE(EdgeGrabReached, (HFSMDecision), (Offset))

// --- Guarding -------------------------------------------------------------------------------------------------------

void DetermineEdgeGuardRecoveryAction(Frame& frame, Character& bot) {
    int direction = GetTargetDirection(frame, bot, TargetType::Opponent);
    const CharacterBotRecoveryAction* action =
        ChooseRecoveryMove(frame, bot, RecoveryInputActions::Jump, AirStateExecutionsLeft(bot), direction);
    if (!action) {
        LogInfo("Blowing off edge guard because no action could be used at frame {0}", frame.Number);
        Info(bot).EdgeGuardInfo = {};
    }
    Info(bot).EdgeGuardInfo.EdgeGuardAction_.Set(action);
}
void ExecuteEdgeGuardRecoveryAction(Frame& frame, Character& bot) {
    if (const CharacterBotRecoveryAction* action = Info(bot).EdgeGuardInfo.EdgeGuardAction())
        Info(bot).BotInput = action->GetInput(GetTargetDirection(frame, bot, TargetType::Opponent));
}
bool EdgeGuardRecoveryActionExecuted(Frame&, Character& bot) {
    const CharacterBotRecoveryAction* action = Info(bot).EdgeGuardInfo.EdgeGuardAction();
    const CharacterStateData* state = action ? action->LinkedState.Instance() : nullptr;
    const CharacterStateData* current = bot.CharacterState.CurrentState();
    return state && current && current->StateType == state->StateType;
}
void ResetEdgeGuardRecoveryAction(Frame&, Character& bot) { Info(bot).EdgeGuardInfo.EdgeGuardAction_.Set(nullptr); }

void SetEdgeGuardAction(Frame& frame, Character& bot) {
    CharacterBotCombatAttackingInfo& attacking = Info(bot).CombatInfo.AttackingInfo;
    attacking.AttackAction_.Set(GetBotData(bot).CombatData.AttackingData.EdgeGuardActions.GetCorrectState(
        frame, bot, true, CharacterBotCombatAttackActionType::None, attacking.AttackIsGroundAttack));
    attacking.CanExecuteAirAttack = true;
}

bool IsEdgeGuarding(Frame&, Character& bot) { return Info(bot).EdgeGuardInfo.IsEdgeGuarding; }
bool EdgeGuardExecuted(Frame&, Character& bot) { return Info(bot).EdgeGuardInfo.EdgeGuardExecuted; }
void ResetEdgeGuardingInfo(Frame&, Character& bot) { Info(bot).EdgeGuardInfo = {}; }
void ResetEdgeGuardingIfNeeded(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    bool isGone = Info(bot).Targets.HasOpponent() && (!opponent || opponent->CharacterInfo.GeneralInfo.IsDead);
    if (Info(bot).EdgeGuardInfo.IsEdgeGuarding && isGone) Info(bot).EdgeGuardInfo = {};
}

struct SetIsEdgeGuarding : AIAction {
    bool Value = false;

    void Update(Frame&, Character& bot) const override { Info(bot).EdgeGuardInfo.IsEdgeGuarding = Value; }
};
VORLAN_DESCRIBE(SetIsEdgeGuarding, (AIAction), (Value))

struct SetEdgeGuardExecuted : AIAction {
    bool Value = false;

    void Update(Frame&, Character& bot) const override { Info(bot).EdgeGuardInfo.EdgeGuardExecuted = Value; }
};
VORLAN_DESCRIBE(SetEdgeGuardExecuted, (AIAction), (Value))

}  // namespace

void RegisterEdgeNodes() {
    AddAction<GetClosestEdgeGrab>("GetClosestEdgeGrab");
    AddAction<GetFurthestEdgeGrab>("GetFurthestEdgeGrab");
    AddAction<ResetEdgeGrab>("ResetEdgeGrab");
    AddAction<MoveTowardsEdgeGrab>("MoveTowardsEdgeGrab");
    AddDecision<IsMovingTowardsEdgeGrab>("IsMovingTowardsEdgeGrab");
    AddDecision<IsOnEdgeGrab>("IsOnEdgeGrabDecision");
    AddDecision<IsOpponentOnEdgeGrab>("IsOpponentOnEdgeGrabDecision");
    SimAssetTypes::Add<IsEdgeGrabInRange>("IsEdgeGrabInRange");
    SimAssetTypes::Add<IsDistanceToEdgeGrabInRange>("IsDistanceToEdgeGrabInRange");
    SimAssetTypes::Add<IsOpponentDistanceToEdgeGrabInRange>("IsOpponentDistanceToEdgeGrabInRange");
    SimAssetTypes::Add<IsOpponentCloserToEdgeGrab>("IsOpponentCloserToEdgeGrab");
    SimAssetTypes::Add<EdgeGrabReached>("EdgeGrabReached");

    AddAction<DetermineEdgeGuardRecoveryAction>("DetermineEdgeGuardRecoveryAction");
    AddAction<ExecuteEdgeGuardRecoveryAction>("ExecuteEdgeGuardRecoveryAction");
    AddDecision<EdgeGuardRecoveryActionExecuted>("EdgeGuardRecoveryActionExecuted");
    AddAction<ResetEdgeGuardRecoveryAction>("ResetEdgeGuardRecoveryAction");
    AddAction<SetEdgeGuardAction>("SetEdgeGuardAction");
    AddDecision<IsEdgeGuarding>("IsEdgeGuarding");
    AddDecision<EdgeGuardExecuted>("EdgeGuardExecuted");
    AddAction<ResetEdgeGuardingInfo>("ResetEdgeGuardingInfo");
    AddAction<ResetEdgeGuardingIfNeeded>("ResetEdgeGuardingIfNeeded");
    SimAssetTypes::Add<SetIsEdgeGuarding>("SetIsEdgeGuarding");
    SimAssetTypes::Add<SetEdgeGuardExecuted>("SetEdgeGuardExecuted");
}

}  // namespace vorlan::sim
