#include "sim/bots/AIConfig.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/HitPrediction.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

// Nodes that wait: for a time, and for another's blow, to stay out of it and to come in once it is spent.
namespace vorlan::sim {
namespace {

const Character* OpponentWithin(Frame& frame, const Character& bot, Fixed range) {
    const Character* opponent = GetOpponent(frame, bot);
    if (!opponent || opponent->CharacterInfo.GeneralInfo.IsDead) return nullptr;
    const Fixed distance = FixedVector2::Distance(opponent->Transform2D.Position, bot.Transform2D.Position);
    return distance <= range ? opponent : nullptr;
}

struct IsOpponentStriking : HFSMDecision {
    Fixed Range = 3;
    int32_t NoticedAfter = 0;  // ticks

    bool Decide(Frame& frame, Character& bot) const override {
        const Character* opponent = OpponentWithin(frame, bot, Range);
        return opponent && PhaseOf(*opponent) == BlowPhase::Coming &&
               opponent->CharacterState.FramesAlive >= NoticedAfter;
    }
};
VORLAN_DESCRIBE(IsOpponentStriking, (HFSMDecision), (Range, NoticedAfter))

// He has struck, and can't do anything else yet.
struct IsOpponentSpent : HFSMDecision {
    Fixed Range = 3;

    bool Decide(Frame& frame, Character& bot) const override {
        const Character* opponent = OpponentWithin(frame, bot, Range);
        return opponent && PhaseOf(*opponent) == BlowPhase::Spent;
    }
};
VORLAN_DESCRIBE(IsOpponentSpent, (HFSMDecision), (Range))

// He has struck, and can't strike again before the bot is up there.
bool IsOpponentOpenAbove(Frame& frame, Character& bot) {
    constexpr Fixed Arm = 1.5_fp, TicksToRise = 5;  // for each unit
    constexpr int32_t TicksToStrike = 6, NextBlow = 6;
    const Character* opponent = GetOpponent(frame, bot);
    if (!opponent || PhaseOf(*opponent) != BlowPhase::Spent) return false;
    const Fixed height = opponent->Transform2D.Position.Y - bot.Transform2D.Position.Y;
    const Fixed needed = FixedMath::Max(height - Arm, 0) * TicksToRise + TicksToStrike;
    return height > 0 && needed <= TicksLeft(frame, *opponent) + NextBlow;
}

// Backwards, or behind the shield where there is no more room.
struct KeepOutOfReach : AIAction {
    Fixed Distance = 2;
    bool GoesPast = false;  // there, since a shield makes no room

    void Update(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        if (!opponent) return;
        const Fixed way = bot.Transform2D.Position.X - opponent->Transform2D.Position.X;
        if (FixedMath::Abs(way) >= Distance) return;
        const int away = FixedMath::ToSign(way);
        Input& input = bot.CharacterInfo.CharacterBotInfo.BotInput;
        const bool hasTurned = GoesPast && bot.CollisionInfo.faceDir != away;  // and would turn round in every tick
        if (!EndsGroundAhead(frame, bot, away, hasTurned ? 2.4_fp : 1.6_fp)) input.Directional.X = away;
        else if (GoesPast) input.Directional.X = -away;
        else if (bot.CollisionInfo.below) input.Defend = true;
    }
};
VORLAN_DESCRIBE(KeepOutOfReach, (AIAction), (Distance, GoesPast))

// The state has lasted that long.
struct TimerDecision : HFSMDecision {
    AIParamFP TimeToTrueState = Fixed(3);  // seconds

    bool Decide(Frame& frame, Character& bot) const override {
        return bot.HFSMAgent.Data.Time >= TimeToTrueState.Resolve(frame, bot);
    }
};
VORLAN_DESCRIBE(TimerDecision, (HFSMDecision), (TimeToTrueState))

struct ChanceDecision : HFSMDecision {
    Fixed Probability = 0.5_fp;

    bool Decide(Frame& frame, Character&) const override { return frame.RandomFixed(0, 1) < Probability; }
};
VORLAN_DESCRIBE(ChanceDecision, (HFSMDecision), (Probability))

// Whether such bots do something at all
struct BooleanParameterDecision : HFSMDecision {
    AIParamBool Parameter;

    bool Decide(Frame& frame, Character& bot) const override { return Parameter.Resolve(frame, bot); }
};
VORLAN_DESCRIBE(BooleanParameterDecision, (HFSMDecision), (Parameter))

}  // namespace

void RegisterPatienceNodes() {
    AddNode<TimerDecision>("TimerDecision");
    AddNode<ChanceDecision>("ChanceDecision");
    AddNode<BooleanParameterDecision>("BooleanParameterDecision");
    AddNode<IsOpponentStriking>("IsOpponentStriking");
    AddNode<IsOpponentSpent>("IsOpponentSpent");
    AddDecision<IsOpponentOpenAbove>("IsOpponentOpenAbove");
    AddNode<KeepOutOfReach>("KeepOutOfReach");
}

}  // namespace vorlan::sim
