#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"
#include "sim/character/CharacterStatus.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"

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

// Whoever has fallen low rises beside the arena, not under it, and nobody who is back over it dodges out again.
static void MindArenaOnWayBack(Frame& frame, Character& bot) {
    const EdgeGrab* edge = FindEdge(frame, bot, false);
    if (!edge) return;
    constexpr Fixed Foresight = 0.12_fp;  // seconds
    const int outwards = -edge->Fields.FaceDir;
    const Fixed next = bot.Transform2D.Position.X + bot.CharacterInfo.GeneralInfo.Velocity.X * Foresight;
    const Fixed room = (next - edge->Transform2D.Position.X) * outwards;
    const bool isLow = bot.Transform2D.Position.Y < edge->Transform2D.Position.Y - 1.5_fp;
    if (isLow && room < 0.8_fp) InputOf(bot).Directional.X = room < 0.3_fp ? outwards : 0;
    if (!isLow && room < 0) InputOf(bot).Defend = false;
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

// How far a state carries its owner ahead from this tick on.
Fixed WayOf(const Frame& frame, const CharacterStateData& state, int32_t tick) {
    Fixed way = 0;
    for (; tick < state.AnimationData.frameCount; ++tick) way += state.GetMovement(tick).Velocity.X * frame.DeltaTime();
    return way;
}

// The chosen attack is a dash that ends beyond the ground ahead, or begins there once the running blow is over. Or its
// press drops the bot through a platform that hangs outside.
bool LeadsCombatAttackOffArena(Frame& frame, Character& bot) {
    const CharacterBotAttackAction* action = Info(bot).CombatInfo.AttackingInfo.AttackAction();
    if (!action) return false;
    const CharacterStateData* state = action->Blow.IsNone() ? action->State.Instance() : action->Blow.Instance();
    if (!state) return false;
    Fixed way = WayOf(frame, *state, 0);
    const bool isOnDeck = bot.CollisionInfo.below && bot.CollisionInfo.verticalLayer == SimLayer::Ground;
    if (!isOnDeck || IsJumping(bot)) way = way * 2;  // nothing stops him
    const int direction = GetTargetDirection(frame, bot, TargetType::Opponent);
    if (const CharacterStateData* current = bot.CharacterState.CurrentState())
        way += WayOf(frame, *current, bot.CharacterState.FramesAlive) * bot.CollisionInfo.faceDir * direction;
    const bool dropsThrough = action->Directional.Y < 0 && bot.CollisionInfo.verticalLayer == SimLayer::Platform;
    for (const EdgeGrab& edge : frame.GetAllEdgeGrabs()) {
        const Fixed room = (edge.Transform2D.Position.X - bot.Transform2D.Position.X) * -edge.Fields.FaceDir;
        if (dropsThrough && room < 0) return true;
        if (edge.Fields.FaceDir == -direction && way > 0 && way >= room) return true;
    }
    return false;
}

// A jump and the rise bring the bot back from where the opponent is, also when it has fallen so far meanwhile.
struct LeadsWayBackFromOpponent : HFSMDecision {
    Fixed Fall = 1;

    bool Decide(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        const EdgeGrab* edge = FindEdge(frame, bot, false);
        if (!opponent || !edge) return false;
        const CharacterBotRecoveryData& recovery = GetBotData(bot).RecoveryData;
        const int back = edge->Fields.FaceDir;
        FixedVector2 velocity{}, reach{};
        if (const auto* jump = recovery.JumpState.Instance())
            reach += jump->CalculateVelocity(frame, bot, back, velocity);
        if (!recovery.RecoveryStates.empty())
            if (const auto* rise = recovery.RecoveryStates[0].Instance())
                reach += rise->CalculateVelocity(frame, bot, back, velocity);
        const FixedVector2 way = edge->Transform2D.Position - opponent->Transform2D.Position;
        return way.X * back <= reach.X * back && way.Y + Fall <= reach.Y;
    }
};
VORLAN_DESCRIBE(LeadsWayBackFromOpponent, (HFSMDecision), (Fall))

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
    AddAction<MindArenaOnWayBack>("MindArenaOnWayBack");
    AddDecision<IsOnEdgeGrab>("IsOnEdgeGrabDecision");
    AddDecision<IsOpponentOnEdgeGrab>("IsOpponentOnEdgeGrabDecision");
    AddNode<IsEdgeGrabInRange>("IsEdgeGrabInRange");
    AddDecision<IsLeapingToOpponent>("IsLeapingToOpponent");
    AddNode<IsOpponentBeyondEdgeGrab>("IsOpponentBeyondEdgeGrab");
    AddNode<IsDistanceToEdgeGrabInRange>("IsDistanceToEdgeGrabInRange");

    AddDecision<LeadsCombatAttackOffArena>("LeadsCombatAttackOffArena");
    AddNode<LeadsWayBackFromOpponent>("LeadsWayBackFromOpponent");
    AddAction<SetEdgeGuardAction>("SetEdgeGuardAction");
    AddDecision<IsEdgeGuarding>("IsEdgeGuarding");
    AddAction<ResetEdgeGuardingInfo>("ResetEdgeGuardingInfo");
    AddNode<SetIsEdgeGuarding>("SetIsEdgeGuarding");
}

}  // namespace vorlan::sim
