#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/frame/Frame.h"

// Nodes that know the ledges of the arena: which one to come back to, and how to keep others from theirs.
namespace vorlan::sim {

static void GetClosestEdgeGrab(Frame& frame, Character& bot) {
    if (const EdgeGrab* edge = FindEdge(frame, bot, false)) Info(bot).RecoveryInfo.EdgeGrab = edge->EntityRef();
}

static bool IsOnEdgeGrab(Frame&, Character& bot) { return !bot.Fields.LinkedEdgeGrab.IsNone(); }
static bool IsOpponentOnEdgeGrab(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    return opponent && !opponent->Fields.LinkedEdgeGrab.IsNone();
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

    bool Decide(Frame& frame, Character& bot) const override {
        return IsNearEdgeGrab(frame, &bot, MaxDistancesToEdgeGrab);
    }
};
VORLAN_DESCRIBE(IsDistanceToEdgeGrabInRange, (HFSMDecision), (MaxDistancesToEdgeGrab))

// --- Guarding -------------------------------------------------------------------------------------------------------

void SetEdgeGuardAction(Frame& frame, Character& bot) {
    CharacterBotCombatAttackingInfo& attacking = Info(bot).CombatInfo.AttackingInfo;
    attacking.AttackAction_.Set(GetBotData(bot).CombatData.AttackingData.EdgeGuardActions.GetCorrectState(
        frame, bot, true, CharacterBotCombatAttackActionType::None, attacking.AttackIsGroundAttack));
    attacking.CanExecuteAirAttack = true;
}

bool IsEdgeGuarding(Frame&, Character& bot) { return Info(bot).EdgeGuardInfo.IsEdgeGuarding; }
void ResetEdgeGuardingInfo(Frame&, Character& bot) { Info(bot).EdgeGuardInfo = {}; }

struct SetIsEdgeGuarding : AIAction {
    bool Value = false;

    void Update(Frame&, Character& bot) const override { Info(bot).EdgeGuardInfo.IsEdgeGuarding = Value; }
};
VORLAN_DESCRIBE(SetIsEdgeGuarding, (AIAction), (Value))

}  // namespace

void RegisterEdgeNodes() {
    AddAction<GetClosestEdgeGrab>("GetClosestEdgeGrab");
    AddDecision<IsOnEdgeGrab>("IsOnEdgeGrabDecision");
    AddDecision<IsOpponentOnEdgeGrab>("IsOpponentOnEdgeGrabDecision");
    SimAssetTypes::Add<IsEdgeGrabInRange>("IsEdgeGrabInRange");
    SimAssetTypes::Add<IsDistanceToEdgeGrabInRange>("IsDistanceToEdgeGrabInRange");

    AddAction<SetEdgeGuardAction>("SetEdgeGuardAction");
    AddDecision<IsEdgeGuarding>("IsEdgeGuarding");
    AddAction<ResetEdgeGuardingInfo>("ResetEdgeGuardingInfo");
    SimAssetTypes::Add<SetIsEdgeGuarding>("SetIsEdgeGuarding");
}

}  // namespace vorlan::sim
