#include "sim/bots/AIBlackboard.h"
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/HitPrediction.h"
#include "sim/character/CharacterMovement.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>
#include <array>

// Nodes that get used to an opponent: whoever always strikes alike is waited for, just out of his reach.
namespace vorlan::sim {
namespace {

// One of the opponent's usual blows.
struct UsualBlow {
    int32_t State;
    int32_t Times;  // that it was seen lately
};
// Two of them, since whoever uses two in turn is no harder to see through.
using UsualBlows = std::array<UsualBlow, 2>;

constexpr struct {
    const char *State, *Times;
} Remembered[] = {{"UsualBlow", "UsualTimes"}, {"OtherBlow", "OtherTimes"}};

constexpr const char* LastBlow = "LastBlow";      // the tick in which it was seen
constexpr const char* StrikesFar = "StrikesFar";  // has done so, and so can do it again whatever else he does

UsualBlows Recall(const Frame& frame, const Character& bot) {
    UsualBlows blows;
    for (size_t i = 0; i < blows.size(); ++i)
        blows[i] = {AIBlackboard::Get<int32_t>(frame, bot, Remembered[i].State),
            AIBlackboard::Get<int32_t>(frame, bot, Remembered[i].Times)};
    return blows;
}

void Remember(Frame& frame, Character& bot, const UsualBlows& blows) {
    for (size_t i = 0; i < blows.size(); ++i) {
        AIBlackboard::Set(frame, bot, Remembered[i].State, blows[i].State);
        AIBlackboard::Set(frame, bot, Remembered[i].Times, blows[i].Times);
    }
}

bool Flies(const CharacterStateData& blow) {
    const AttackData* attack = blow.AttackData.Instance();
    return attack && attack->IsProjectile();
}

// What a blow covers ahead of its owner, and the ticks of the state between which it strikes.
struct BlowShape {
    Fixed Reach = 0;
    Fixed Way = 0;  // its owner's, until it begins
    int32_t Begins = 0;
    int32_t Ends = 0;
};

BlowShape ShapeOf(const Frame& frame, const CharacterStateData& state) {
    const AttackData* attack = state.AttackData.Instance();
    if (!attack) return {};
    const int32_t created = attack->General.CreateOnFrame;
    const Fixed ahead = attack->Transform.Position.Offset.X + attack->Transform.ShapeConfig.BoxExtents.X;
    // Of what flies only its beginning counts: whoever shoots wants others to keep their distance.
    BlowShape shape{.Ends = created + (attack->IsProjectile() ? 1 : attack->GetLastBoxFrame())};
    Fixed way = 0;
    for (int32_t tick = 1; tick <= shape.Ends; ++tick) {
        way += state.GetMovement(tick).Velocity.X * frame.DeltaTime();
        const AttackBoxData box = attack->GetAttackBoxData(tick - created);
        if (!box.Enabled) continue;
        if (shape.Begins == 0) {
            shape.Begins = tick;
            shape.Way = way;
        }
        way += box.Velocity.X * frame.DeltaTime();
        shape.Reach = FixedMath::Max(shape.Reach, way + ahead);
    }
    return shape;
}

Fixed GapBetween(const Character& bot, const Character& opponent) {
    return FixedMath::Abs(opponent.Transform2D.Position.X - bot.Transform2D.Position.X) -
           bot.DynamicBody.Shape.BoxExtents.X;
}

Fixed StepOf(const Frame& frame, const Character& bot) { return GetGroundSpeed(frame, bot) * frame.DeltaTime(); }

// --- What he usually does -------------------------------------------------------------------------------------------

void WatchBlows(Frame& frame, Character& bot) {
    constexpr int32_t Seen = 4;  // ticks
    constexpr int32_t MostTimes = 12;
    constexpr int32_t Doubt = 5;  // times, after anything else: whoever varies isn't seen through
    constexpr Fixed Far = 2;
    const Character* opponent = GetOpponent(frame, bot);
    const CharacterStateData* state = opponent ? opponent->CharacterState.CurrentState() : nullptr;
    if (IsBlow(state)) AIBlackboard::Set(frame, bot, LastBlow, frame.Number);
    if (!opponent || opponent->CharacterState.FramesAlive != Seen || opponent->CharacterState.Chained > 0) return;
    const bool waits = state && state->StateType == CharacterStateType::SpecialAttackCounter;
    if (!waits && (!IsBlow(state) || state->AttackData.IsNone())) return;  // whoever gathers shows it soon
    if (state->StateType == CharacterStateType::Throw) return;             // that began as a grab

    if (ShapeOf(frame, *state).Reach > Far) AIBlackboard::Set(frame, bot, StrikesFar, true);
    UsualBlows blows = Recall(frame, bot);
    auto usual =
        std::ranges::find_if(blows, [&](const UsualBlow& blow) { return blow.Times > 0 && blow.State == state->Id; });
    if (usual == blows.end()) usual = std::ranges::find(blows, 0, &UsualBlow::Times);
    if (usual != blows.end()) *usual = {state->Id, std::min(usual->Times + 1, MostTimes)};
    else
        for (UsualBlow& blow : blows) blow.Times = std::max(blow.Times - Doubt, 0);
    Remember(frame, bot, blows);
}

// Fights him from then on as if he had never seen him.
void ForgetBlows(Frame& frame, Character& bot) {
    Remember(frame, bot, {});
    AIBlackboard::Set(frame, bot, StrikesFar, false);
}

// He has struck at nobody for a while.
struct IsOpponentQuiet : HFSMDecision {
    AIParamFP Seconds = Fixed(1);

    bool Decide(Frame& frame, Character& bot) const override {
        const int32_t ticks = frame.Number - AIBlackboard::Get<int32_t>(frame, bot, LastBlow);
        return ticks * frame.DeltaTime() >= Seconds.Resolve(frame, bot);
    }
};
VORLAN_DESCRIBE(IsOpponentQuiet, (HFSMDecision), (Seconds))

// Of several the one that reaches farthest, since either may come; but first of all what flies, as it hits whoever keeps
// his distance.
const CharacterStateData* FindUsualBlow(const Frame& frame, const Character& bot) {
    const CharacterStateData* farthest = nullptr;
    for (const UsualBlow& blow : Recall(frame, bot)) {
        const auto* state = blow.Times > 1 ? SimAssetDB::Find<CharacterStateData>(blow.State) : nullptr;
        if (state && Flies(*state)) return state;
        if (state && (!farthest || ShapeOf(frame, *state).Reach > ShapeOf(frame, *farthest).Reach)) farthest = state;
    }
    return farthest;
}

struct KnowsBlows : HFSMDecision {
    AIParamInt Times;  // 0: never

    bool Decide(Frame& frame, Character& bot) const override {
        const int32_t needed = Times.Resolve(frame, bot);
        const auto [one, other] = Recall(frame, bot);
        const bool isOneEnough = std::abs(one.Times - other.Times) >= needed;
        return needed > 0 && (isOneEnough || one.Times + other.Times >= 2 * needed) && FindUsualBlow(frame, bot);
    }
};
VORLAN_DESCRIBE(KnowsBlows, (HFSMDecision), (Times))

// No shield helps against him.
bool ExpectsGrab(Frame& frame, Character& bot) {
    const CharacterStateData* state = FindUsualBlow(frame, bot);
    return state && state->StateType == CharacterStateType::Grab;
}

// --- Being there when he has missed ---------------------------------------------------------------------------------

// Gathers for a blow, and nothing comes of it for a while.
bool IsKindling(const Frame& frame, const Character& fighter) {
    constexpr int32_t Long = 12;  // ticks
    const CharacterStateData* state = fighter.CharacterState.CurrentState();
    return state && state->StateType == CharacterStateType::SpecialAttackCharge && !state->Charge.ActiveCharge &&
           TicksLeft(frame, fighter) >= Long;
}

struct IsBlowComing : HFSMDecision {
    int32_t NoticedAfter = 6;  // ticks
    Fixed Margin = 0.3_fp;

    bool Decide(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        const CharacterStateData* state = opponent ? opponent->CharacterState.CurrentState() : nullptr;
        if (!IsBlow(state) || opponent->CharacterState.FramesAlive < NoticedAfter) return false;
        if (IsKindling(frame, *opponent)) return false;
        const bool gathers = state->AttackData.IsNone();
        const CharacterStateData* usual = gathers ? FindUsualBlow(frame, bot) : nullptr;
        const BlowShape blow = ShapeOf(frame, usual ? *usual : *state);
        if (!gathers && opponent->CharacterState.FramesAlive > blow.Ends) return false;
        const Fixed height = FixedMath::Abs(opponent->Transform2D.Position.Y - bot.Transform2D.Position.Y);
        return height < 2.5_fp && GapBetween(bot, *opponent) <= FixedMath::Max(blow.Reach, 1) + Margin;
    }
};
VORLAN_DESCRIBE(IsBlowComing, (HFSMDecision), (NoticedAfter, Margin))

// He has struck or is far from it, and the bot can be there before he does anything else.
bool IsOpponentOpen(Frame& frame, Character& bot) {
    constexpr Fixed Rush = 4, Arm = 1;
    constexpr int32_t Noticed = 5, Jab = 6, NextBlow = 6;  // ticks
    const Character* opponent = GetOpponent(frame, bot);
    if (!opponent || FixedMath::Abs(opponent->CharacterInfo.GeneralInfo.Velocity.X) > Rush) return false;
    const bool kindles = IsKindling(frame, *opponent) && opponent->CharacterState.FramesAlive >= Noticed;
    if (!kindles && PhaseOf(*opponent) != BlowPhase::Spent) return false;
    if (FixedMath::Abs(opponent->Transform2D.Position.Y - bot.Transform2D.Position.Y) > 1.5_fp) return false;
    const Fixed way = FixedMath::Max(GapBetween(bot, *opponent) - Arm, 0);
    return way / StepOf(frame, bot) + Jab <= TicksLeft(frame, *opponent) + (kindles ? 0 : NextBlow);
}

// As near as the usual blow allows.
struct StayBeforeBlows : AIAction {
    Fixed Margin = 0.5_fp;

    void Update(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        const CharacterStateData* state = FindUsualBlow(frame, bot);
        if (!opponent || !state) return;
        const Fixed goal = ShapeOf(frame, *state).Reach + Margin, gap = GapBetween(bot, *opponent);
        const int towards = GetTargetDirection(frame, bot, TargetType::Opponent);
        const bool stepsBack = bot.CollisionInfo.faceDir != towards;
        constexpr Fixed Room = 0.4_fp;  // or he would turn round all the time
        Input& input = bot.CharacterInfo.CharacterBotInfo.BotInput;
        const bool isNear = gap < (stepsBack ? goal + Room : goal - Room);
        const bool isAbove = bot.Transform2D.Position.Y - opponent->Transform2D.Position.Y > 1.5_fp;
        if (isAbove && gap > goal - Room && bot.CollisionInfo.verticalLayer == SimLayer::Platform)
            input.Directional.Y = -1;
        if (isNear && !EndsGroundAhead(frame, bot, -towards, stepsBack ? 1.6_fp : 2.4_fp))
            input.Directional.X = -towards;
        else if (stepsBack || gap > goal + Room) input.Directional.X = towards;
    }
};
VORLAN_DESCRIBE(StayBeforeBlows, (AIAction), (Margin))

// The hardest of the blows that will land before the opponent can do anything, or the quickest.
void SetCombatPunishAction(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    if (!opponent) return;
    const int32_t left = TicksLeft(frame, *opponent);
    const Fixed step = StepOf(frame, bot), gap = GapBetween(bot, *opponent);
    const CharacterBotAttackAction* best = nullptr;
    Fixed bestValue = -1000;
    for (const CharacterBotCombatAttackingResultData& data : GetBotData(bot).CombatData.AttackingData.ResultData) {
        if (data.Result == CharacterBotCombatAttackingResults::Zoning) continue;
        for (const CharacterBotAttackActionWrapper& wrapper : data.LinkedGroundedStates) {
            const CharacterBotAttackAction* action = wrapper.Action.Instance();
            const AttackData* attack = action ? action->GetAttackData() : nullptr;
            const CharacterStateData* state = action ? action->State.Instance() : nullptr;
            if (!attack || !state || !action->Blow.IsNone()) continue;
            if (action->GetWeightMultiplier(frame, bot, opponent) == 0) continue;
            const BlowShape blow = ShapeOf(frame, *state);
            if (blow.Way + RunStep > gap && blow.Way > 0) continue;  // leads past him
            const Fixed way = FixedMath::Max(gap - blow.Reach, 0);
            const Fixed needed = way / step + blow.Begins + 2;
            const Fixed value = needed <= left ? 1 + attack->Force.Value : -needed;
            if (value <= bestValue) continue;
            best = action;
            bestValue = value;
        }
    }
    if (!best) return;
    Attacking(bot).AttackAction_.Set(best);
    Attacking(bot).AttackIsGroundAttack = true;
    Attacking(bot).IsFaulty = false;
}

// The chosen blow reaches him from where the bot stands: whoever runs stops to strike.
bool IsOpponentInReach(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    const CharacterBotAttackAction* action = Attacking(bot).AttackAction();
    const CharacterStateData* state = action ? action->State.Instance() : nullptr;
    return opponent && state && GapBetween(bot, *opponent) <= ShapeOf(frame, *state).Reach;
}

}  // namespace

void RegisterHabitNodes() {
    using enum AIBlackboardValueType;
    AddAction<WatchBlows>("WatchBlows", {{Integer, "UsualBlow"}, {Integer, "UsualTimes"}, {Integer, "OtherBlow"},
                                            {Integer, "OtherTimes"}, {Integer, "LastBlow"}, {Boolean, "StrikesFar"}});
    AddAction<ForgetBlows>("ForgetBlows");
    AddNode<KnowsBlows>("KnowsBlows");
    AddDecision<ExpectsGrab>("ExpectsGrab");
    AddNode<IsOpponentQuiet>("IsOpponentQuiet");
    AddNode<IsBlowComing>("IsBlowComing");
    AddDecision<IsOpponentOpen>("IsOpponentOpen");
    AddNode<StayBeforeBlows>("StayBeforeBlows");
    AddDecision<IsOpponentInReach>("IsOpponentInReach");
    AddAction<SetCombatPunishAction>("SetCombatPunishAction");
}

}  // namespace vorlan::sim
