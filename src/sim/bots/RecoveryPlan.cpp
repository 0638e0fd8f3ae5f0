/*
 * Works out the way back to the arena in advance and stores it as a list of timed inputs in the
 * bot's recovery info. PlanRecovery starts a Route at the bot's real position and adds steps until
 * the route arrives or the slots run out. For each step MustClimb settles up or down, ChooseKind
 * picks the kind of move and ChooseRecoveryMove the move itself, with a plain drift when there is
 * none. Appending a step moves the Route on, so the next one is chosen from where the last should
 * end; the bot itself is not moved.
 */
#include "sim/bots/RecoveryPlan.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotTargets.h"
#include "sim/character/CharacterController.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/frame/Frame.h"
#include "sim/frame/SimMethods.h"

namespace vorlan::sim {
namespace {

using Kinds = RecoveryInputActions;

// Where the plan has brought the character so far.
struct Route {
    FixedVector2 Target;
    int Direction;       // towards the target
    Fixed BottomBorder;  // below it there is no way back but up
    FixedVector2 Position;
    FixedVector2 Velocity;
    // Tick at which the next step starts.
    int32_t Frame;
    // The plan's own count, taken from the bot and used up step by step, so that a later step
    // can't rely on an air move that an earlier one has spent.
    AirStateExecutionsLeft AirExecutions;
};

// The heights at which a plan turns from sinking to climbing and back.
struct Band {
    Fixed ClimbBelow;
    Fixed SinkAbove;
};

}  // namespace

static Band GetBand(const Frame& frame, CharacterBotRecoveryDirection direction, const Route& route) {
    const auto* config = GetBotConfiguration(frame).Recovery.GetDirectionConfiguration(direction);
    // A direction without a configuration gets a threshold of 1.
    Fixed threshold = config ? config->ThresholdSwitchY : Fixed(1);
    Fixed low = FixedMath::Max(route.Target.Y - threshold, route.BottomBorder), high = route.Target.Y + threshold;
    switch (direction) {
        case CharacterBotRecoveryDirection::Low:
            return {low, low};
        case CharacterBotRecoveryDirection::Middle:
            return {low, high};
        case CharacterBotRecoveryDirection::High:
            return {high, high};
    }
    return {low, high};
}

// The pattern is kept on the bot, not in the Route, so it carries over from step to step and into
// the next plan. Between the two heights of the band it stays as it was, which keeps a plan in the
// Middle direction from turning at each step.
static bool MustClimb(const Frame& frame, Character& bot, const Route& route) {
    BotRecoveryDirectionPattern& pattern = Recovery(bot).CurrentDirectionPattern;
    using enum BotRecoveryDirectionPattern;
    if (pattern == None) {
        // The first call has no pattern to continue and looks at the border alone: at or below it
        // the bot climbs, above it the bot may sink first.
        pattern = route.Position.Y <= route.BottomBorder ? Up : Down;
    } else {
        Band band = GetBand(frame, Recovery(bot).Direction, route);
        if (pattern == Down && route.Position.Y <= band.ClimbBelow) pattern = Up;
        else if (pattern == Up && route.Position.Y >= band.SinkAbove) pattern = Down;
    }
    return pattern == Up;
}

static Kinds ChooseKind(Frame& frame, const Character& bot, const Route& route, bool climb, Fixed threshold) {
    constexpr int32_t DriftPercent = 70;
    if (!climb) {
        // Already nearly in line with the target, a sideways move would carry the bot past it.
        if (FixedMath::Abs(route.Target.X - route.Position.X) <= threshold) return Kinds::Movement;
        return frame.RandomInt(0, 100) < DriftPercent ? Kinds::Movement : Kinds::StateXRecovery;
    }
    const BotDifficultyRecoveryConfiguration& config = GetDifficulty(frame, bot).RecoveryConfig;
    const CharacterBotRecoveryContentLevels& levels = bot.CharacterInfo.CharacterBotInfo.RecoveryInfo.ContentLevels;
    bool canJump = route.AirExecutions.Left(AirStateExecutionType::JumpAir) > 0;
    if (levels.CanExecuteAttacks) {
        // KeepSpecialUp can hold the special back even when the roll asks for it. Holding back
        // needs a jump to use instead: with no air jump left the climb falls to the special after
        // all.
        bool wantsSpecial = config.ExecuteSpecialUp(frame) && !config.KeepSpecialUp(bot);
        return !wantsSpecial && canJump ? Kinds::Jump : Kinds::StateYRecovery;
    }
    // The coin is tossed only if a jump is left. As the draw comes from the frame, swapping the
    // two conditions would change the random numbers that follow.
    if (canJump && frame.RandomBoolean()) return Kinds::Jump;
    return levels.CanExecuteDodge ? Kinds::Dodge : Kinds::Falling;
}

static void LogInput(const CharacterBotRecoveryInputInfo& input) {
    const CharacterBotRecoveryInputPositionInfo& way = input.CalculatedPositions;
    LogInfo(
        "Action: {0}, FinishedState: {1}, Character velocity: {2}, \nFrame {3}, StartPosition: {4}, EndPosition: {5}",
        EnumName(input.LinkedAction), EnumName(input.FinishedState), ToText(input.Velocity), input.StartFrame,
        ToText(way.StartPosition), ToText(way.EndPosition));
}

// Needs a free slot, which the loop in PlanRecovery checks before each step. The input is stored
// by copy at the end, so all its fields must be set before that.
static void Append(Character& bot, Route& route, CharacterBotRecoveryInputInfo& input, FixedVector2 way) {
    CharacterBotRecoveryInfo& plan = Recovery(bot);
    input.CalculatedPositions.StartPosition = route.Position;
    route.Position += way;
    input.CalculatedPositions.EndPosition = route.Position;
    input.Velocity = way;
    input.VelocityLastFrame = route.Velocity;
    plan.Inputs[size_t(plan.TotalCalculatedInputs++)] = input;
    if (bot.CharacterInfo.GeneralInfo.Debug) LogInput(input);
}

static void AppendMove(Frame& frame, Character& bot, Route& route, const CharacterBotRecoveryAction& move, Kinds kind) {
    CharacterBotRecoveryInputInfo input{};
    // StartFrame is taken before route.Frame moves on, and the air move is counted off here so
    // that the next ChooseRecoveryMove sees one less.
    input.StartFrame = route.Frame;
    input.LinkedAction = kind;
    input.FinishedState = move.GetFinishedState();
    input.DurationInFrames = move.GetDurationInFrames();
    input.InputToExecute = move.GetPlannedInput(route.Direction);
    route.Frame += input.DurationInFrames;
    route.AirExecutions.Use(move.GetAirStateExecutionType());
    FixedVector2 way = move.CalculateVelocity(frame, bot, route.Direction, route.Velocity);
    Append(bot, route, input, way);
}

// Sideways with the stick, or straight down without it.
static void AppendDrift(Frame& frame, Character& bot, Route& route, Kinds kind, int32_t duration) {
    CharacterBotRecoveryInputInfo input{};
    input.StartFrame = route.Frame;
    input.LinkedAction = kind;
    input.DurationInFrames = duration;
    if (kind == Kinds::Movement) input.InputToExecute.Directional.X = route.Direction;
    route.Frame += duration;
    // Passed to the prediction to receive the speed at the end of the drift. It becomes the
    // route's speed before Append, which records it as VelocityLastFrame and from which the next
    // step sets out.
    FixedVector2 last = route.Velocity;
    FixedVector2 way = CharacterController::PredictVelocity(
        frame, bot, input.InputToExecute, input.InputToExecute.Directional, route.Velocity, false, duration, last);
    route.Velocity = last;
    Append(bot, route, input, way);
}

static void PlanStep(Frame& frame, Character& bot, Route& route, const RecoveryPlanSettings& settings) {
    Kinds kind = ChooseKind(frame, bot, route, MustClimb(frame, bot, route), settings.Threshold);
    if (kind != Kinds::Movement && kind != Kinds::Falling) {
        if (const auto* move = ChooseRecoveryMove(frame, bot, kind, route.AirExecutions, route.Direction))
            return AppendMove(frame, bot, route, *move, kind);
        // No move of this kind is to be had, so the step becomes a drift. This way a call adds
        // exactly one step, and the loop in PlanRecovery comes to an end.
        kind = Kinds::Movement;
    }
    AppendDrift(frame, bot, route, kind, settings.DriftDurationInFrames);
}

static Route BeginRoute(const Frame& frame, const Character& bot, const EdgeGrab& edge) {
    Route route{.Target = GetTargetPosition(frame, bot, TargetType::Position),
        .Direction = GetTargetDirection(frame, bot, TargetType::Position),
        .BottomBorder = GetConfig(frame, edge).BottomBorderPosition.Y,
        .Position = bot.Transform2D.Position,
        .Velocity = bot.CharacterInfo.GeneralInfo.Velocity,
        .Frame = frame.Number,
        .AirExecutions = AirStateExecutionsLeft(bot)};
    // Speed away from the target is dropped: at X speed -3 and direction 1 the product is negative
    // and the plan starts from 0. Vertical speed is kept.
    if (route.Velocity.X * route.Direction < 0) route.Velocity.X = 0;
    return route;
}

std::string ToText(FixedVector2 place) {
    return Format("({0:0.00}, {1:0.00})", {place.X.ToDouble(), place.Y.ToDouble()});
}

void PlanRecovery(Frame& frame, Character& bot, const RecoveryPlanSettings& settings) {
    CharacterBotRecoveryInfo& plan = Recovery(bot);
    const EdgeGrab* edge = frame.GetEdgeGrab(plan.EdgeGrab);
    if (!edge) return;
    Route route = BeginRoute(frame, bot, *edge);
    // The old plan stands while the bot is above the border, nobody has forced a new one and steps
    // are left. At or below the border a call plans afresh.
    if (route.Position.Y > route.BottomBorder && !plan.ForceRecalculation && plan.TotalCalculatedInputs > 0) return;

    if (bot.CharacterInfo.GeneralInfo.Debug)
        LogInfo("Determining new inputs for {0}", frame.GetPlayerConfig(bot).UserName);
    plan.Inputs = {};
    plan.CurrentExecutingInputIndex = plan.TotalCalculatedInputs = 0;
    // A forced plan corrects the course and keeps the direction the bot had; other plans draw a
    // new one.
    if (!plan.ForceRecalculation) plan.Direction = CharacterBotRecoveryDirection(frame.RandomInt(0, 3));
    while (size_t(plan.TotalCalculatedInputs) < plan.Inputs.size()) {
        FixedVector2 left = FixedVector2::Abs(route.Target - route.Position);
        // Asked before a step is added, so a bot that is within half a unit on both axes gets an
        // empty plan.
        if (left.X <= 0.5_fp && left.Y <= 0.5_fp) break;
        PlanStep(frame, bot, route, settings);
        if (IsBetweenX(route.Position, FixedVector2::Zero(), route.Target)) break;
        // Leaves one tick between steps: a step that starts at 100 and lasts 20 is followed by one
        // at 121.
        ++route.Frame;
    }
    // Cleared last, because the choice of direction above still reads it. The return for a missing
    // edge leaves the flag standing for a later call.
    plan.ForceRecalculation = false;
}

const CharacterBotRecoveryAction* ChooseRecoveryMove(Frame& frame, const Character& bot, RecoveryInputActions kind,
    const AirStateExecutionsLeft& airExecutions, int direction) {
    const CharacterBotRecoveryData& data = GetBotData(bot).RecoveryData;
    const CharacterBotRecoveryAction* best = nullptr;
    Fixed bestDistance = 0;
    // Keeps the best move so far. A move must beat the best distance outright, starting from 0, so
    // one that gains nothing is refused and of two equal ones the first stays: climbs of 3, 5 and
    // 5 give the second.
    auto consider = [&](const CharacterBotRecoveryAction* move, Fixed highest) {
        if (!move || airExecutions.Left(move->GetAirStateExecutionType()) <= 0) return;
        // Candidates are measured from a standstill, so they compare on equal terms. The way that
        // AppendMove then plans starts from the route's speed and can differ.
        FixedVector2 velocity{};
        FixedVector2 way = move->CalculateVelocity(frame, bot, direction, velocity);
        Fixed distance = kind == Kinds::StateXRecovery ? way.X : way.Y;
        if (way.Y > highest || distance <= bestDistance) return;
        best = move;
        bestDistance = distance;
    };
    // Sideways a special shouldn't lead up as well: that one is saved for the climb.
    if (kind == Kinds::StateXRecovery || kind == Kinds::StateYRecovery)
        for (const auto& link : data.RecoveryStates)
            consider(link.Instance(), kind == Kinds::StateXRecovery ? Fixed(1) : Fixed::Max());
    // The jump also stands in when no special qualified.
    if (!best || kind == Kinds::Jump) consider(data.JumpState.Instance(), Fixed::Max());
    // The dodge is the last resort. If there is none either, the result is null, which PlanStep
    // answers with a drift.
    return best ? best : data.DodgeState.Instance();
}

}  // namespace vorlan::sim
