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

// How far on the arena's side of the nearest edge to the bot a fighter is.
Fixed WayInwards(const Frame& frame, const Character& bot, const Character& fighter) {
    const EdgeGrab* edge = FindEdge(frame, bot, false);
    return edge ? (fighter.Transform2D.Position.X - edge->Transform2D.Position.X) * edge->Fields.FaceDir : 0;
}

// The bot is about to run off the arena on its way to him.
struct IsOpponentBeyondEdgeGrab : HFSMDecision {
    Fixed Range = 1;

    bool Decide(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        if (!opponent || WayInwards(frame, bot, *opponent) >= 0) return false;
        const Fixed room = WayInwards(frame, bot, bot);
        return room >= 0 && room <= Range;
    }
};
VORLAN_DESCRIBE(IsOpponentBeyondEdgeGrab, (HFSMDecision), (Range))

// He stands on a platform beyond the edge, and the bot will come down on it.
bool IsLeapingToOpponent(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    if (!opponent || !opponent->CollisionInfo.below) return false;
    const Fixed his = WayInwards(frame, bot, *opponent);
    return his < 0 && WayInwards(frame, bot, bot) >= his &&
           (bot.CharacterInfo.GeneralInfo.Velocity.Y > 0 ||
               bot.Transform2D.Position.Y >= opponent->Transform2D.Position.Y);
}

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
    AddDecision<IsLeapingToOpponent>("IsLeapingToOpponent");
    SimAssetTypes::Add<IsOpponentBeyondEdgeGrab>("IsOpponentBeyondEdgeGrab");
    SimAssetTypes::Add<IsDistanceToEdgeGrabInRange>("IsDistanceToEdgeGrabInRange");

    AddAction<SetEdgeGuardAction>("SetEdgeGuardAction");
    AddDecision<IsEdgeGuarding>("IsEdgeGuarding");
    AddAction<ResetEdgeGuardingInfo>("ResetEdgeGuardingInfo");
    SimAssetTypes::Add<SetIsEdgeGuarding>("SetIsEdgeGuarding");
}

}  // namespace vorlan::sim
