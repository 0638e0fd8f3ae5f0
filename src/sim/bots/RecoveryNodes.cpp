/*
 * Takes a bot that has left the arena through its way back: roll what it may do, pick a path to an
 * edge, plan the inputs, then play them tick by tick. The nodes share the state behind
 * Recovery(bot), and GetRecoveryPath also writes Targets.Position, the place that planning and
 * steering aim for, so it has to run before DetermineRecoveryInput. ExecuteRecoveryInput compares
 * the real flight with the plan and raises ForceRecalculation when they part, which the next
 * PlanRecovery call reads and clears. The decisions at the end tell who is off the arena and when
 * the recovery is over.
 */
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/RecoveryPlan.h"
#include "sim/character/CharacterBody.h"
#include "sim/frame/Frame.h"
#include "sim/frame/RayHits.h"
#include "sim/frame/SimMethods.h"
#include "sim/tuning/CharacterStateData.h"

// Nodes that bring a bot back to the arena.
namespace vorlan::sim {

static FixedVector2 Target(const Frame& frame, const Character& bot) {
    return GetTargetPosition(frame, bot, TargetType::Position);
}

// Sets the planned way of a step beside the real one. Both ends of RealPositions must be filled in
// first, so the caller stores EndPosition just before the call.
static void LogStep(const CharacterBotRecoveryInputInfo& step) {
    LogInfo("Frame: {0}, Action: {1}, FinishedState: {2}, \nCalculated: {3}, Real: {4}", step.StartFrame,
        EnumName(step.LinkedAction), EnumName(step.FinishedState), ToText(step.CalculatedPositions.Velocity()),
        ToText(step.RealPositions.Velocity()));
}

// --- Before the plan ------------------------------------------------------------------------------------------------
static void GetRecoveryContentLevels(Frame& frame, Character& bot) {
    const BotDifficultyRecoveryConfiguration& config = GetDifficulty(frame, bot).RecoveryConfig;
    CharacterBotRecoveryContentLevels& levels = Recovery(bot).ContentLevels;
    RollContentLevels(frame, config, levels);
    if (bot.CharacterInfo.GeneralInfo.Debug)
        for (BotRecoveryContentLevels level : Used(levels.AllowedContentLevels, levels.AllowedContentLevelsCount))
            LogInfo("Character can use {0}", EnumName(level));
    // Both answers are stored for the recovery as a whole. ChooseKind reads the stored flags
    // whenever it plans a climb, so they must be rolled before the plan is made.
    levels.CanExecuteAttacks = config.ExecuteSpecialUp(frame);
    levels.CanExecuteDodge = config.CanExecuteDodge(frame);
}

namespace {

struct GetRecoveryPath : AIAction {
    bool ExcludeCurrentPath = false;

    void Update(Frame& frame, Character& bot) const override {
        CharacterBotRecoveryInfo& recovery = Recovery(bot);
        const EdgeGrab* edge = frame.GetEdgeGrab(recovery.EdgeGrab);
        // Without an edge there is nothing to measure a path from, so the old path and target stay
        // as they are.
        if (!edge) return;
        const CharacterBotRecoveryPathData& data = GetBotData(bot).RecoveryData.PathData;
        // Lets a bot that changes its mind in flight rule out the path it is already on; otherwise
        // None excludes nothing.
        auto excluded = ExcludeCurrentPath ? recovery.CurrentPath : CharacterBotRecoveryPaths::None;
        bool isCareful = HasContentLevel(recovery.ContentLevels, BotRecoveryContentLevels::RecoverSaferOption);
        recovery.CurrentPath =
            isCareful ? data.GetSafestPath(frame, bot, *edge, excluded) : data.GetRandomPath(frame, excluded);
        // Neither picker has to find a path. Falling back to Low means that the location below is
        // looked up for a real path.
        if (recovery.CurrentPath == CharacterBotRecoveryPaths::None)
            recovery.CurrentPath = CharacterBotRecoveryPaths::Low;
        recovery.PathLocation = GetPathLocation(frame, *edge, recovery.CurrentPath);
        bot.CharacterInfo.CharacterBotInfo.Targets.Position = recovery.PathLocation;
        // This direction lasts if the next plan is a forced one. An unforced PlanRecovery draws
        // its own and overwrites it.
        recovery.Direction = CharacterBotRecoveryDirection(frame.RandomInt(0, 3));
        if (bot.CharacterInfo.GeneralInfo.Debug)
            LogInfo(
                "Recovery path: {0} using direction: {1}", ToText(recovery.PathLocation), EnumName(recovery.Direction));
    }
};
VORLAN_DESCRIBE(GetRecoveryPath, (AIAction), (ExcludeCurrentPath))

struct DetermineRecoveryInput : AIAction {
    // Handed on as the planner's Threshold. At 0 a sinking bot must be exactly in line with the
    // target in X before sideways moves are ruled out.
    Fixed threshold = 0;
    // Handed on as DriftDurationInFrames: the length of one drift step in the plan, not a speed.
    int32_t fallingSpeedFramesAlive = 30;

    // May run again while a plan is being followed, since PlanRecovery returns early as long as
    // the old plan may stand.
    void Update(Frame& frame, Character& bot) const override {
        PlanRecovery(frame, bot, {threshold, fallingSpeedFramesAlive});
    }
};
VORLAN_DESCRIBE(DetermineRecoveryInput, (AIAction), (threshold, fallingSpeedFramesAlive))

void ResetRecoveryVariables(Frame&, Character& bot) { Recovery(bot) = {}; }

// --- By another path ------------------------------------------------------------------------------------------------

void SetRecoveryContentLevelVariables(Frame& frame, Character& bot) {
    CharacterBotRecoveryContentLevels& levels = Recovery(bot).ContentLevels;
    if (!HasContentLevel(levels, BotRecoveryContentLevels::ChangePathDuringRecovery)) return;
    Fixed target = GetTargetPosition(frame, bot, TargetType::Position).X;
    // The middle between the bot and its target. With the target at 4 and the bot at 10 this gives
    // 4 - (4 - 10) / 2 = 7. It has to be set while the bot is still far out, because it is
    // measured from where the bot is now.
    levels.ChangePath.CharacterXValueReached = target - (target - bot.Transform2D.Position.X) / 2;
}

// Says yes once the bot has come between the edge and the halfway point: with the edge at 4 and
// the halfway point at 7, a bot at 8 has to wait and one at 6 may switch. The decision doesn't
// record the switch itself; SetPathChanged does, and without it the answer would stay yes.
bool ChangeRecoveryPath(Frame& frame, Character& bot) {
    const CharacterBotRecoveryChangePathContentLevel& change = Recovery(bot).ContentLevels.ChangePath;
    const EdgeGrab* edge = frame.GetEdgeGrab(Recovery(bot).EdgeGrab);
    return edge && !change.PathChanged &&
           IsBetweenX(bot.Transform2D.Position, edge->Transform2D.Position.X, change.CharacterXValueReached);
}

struct SetPathChanged : AIAction {
    // True closes the switch for ChangeRecoveryPath, false opens it again.
    bool PathChanged = true;

    void Update(Frame&, Character& bot) const override {
        Recovery(bot).ContentLevels.ChangePath.PathChanged = PathChanged;
    }
};
VORLAN_DESCRIBE(SetPathChanged, (AIAction), (PathChanged))

void ForceRecoveryRecalculation(Frame&, Character& bot) { Recovery(bot).ForceRecalculation = true; }

struct HasRecoveryContentLevelDecision : HFSMDecision {
    BotRecoveryContentLevels ContentLevel = BotRecoveryContentLevels::None;

    bool Decide(Frame&, Character& bot) const override {
        return HasContentLevel(Recovery(bot).ContentLevels, ContentLevel);
    }
};
VORLAN_DESCRIBE(HasRecoveryContentLevelDecision, (HFSMDecision), (ContentLevel))

// --- Following the plan ---------------------------------------------------------------------------------------------

struct ExecuteRecoveryInput : AIAction {
    // Farthest the bot may be from the planned end of a step, measured on X and Y separately.
    Fixed RecalculateDistance = 1;
    Fixed RecalculateTargetDistanceX = 0.5_fp;

    // Plays one tick of the plan: settle whether the current step is done, move on to the next if
    // it is due, compare the flight with the plan, and write the input.
    void Update(Frame& frame, Character& bot) const override {
        CharacterBotRecoveryInfo& plan = Recovery(bot);
        auto index = size_t(plan.CurrentExecutingInputIndex);
        // The index runs over a fixed set of slots, so a played-out or unusable index ends here
        // before it is used.
        if (index >= plan.Inputs.size()) return;
        CharacterBotRecoveryInputInfo* current = &plan.Inputs[index];
        CharacterBotRecoveryInputInfo* next = index + 1 < plan.Inputs.size() ? &plan.Inputs[index + 1] : nullptr;

        const CharacterStateData* state = bot.CharacterState.CurrentState();
        // IsDone latches, so a step stays done after the bot has left the finishing state again. A
        // step whose FinishedState is None waits for nothing and is done at once.
        current->IsDone = current->IsDone || current->FinishedState == CharacterStateType::None ||
                          (state && state->StateType == current->FinishedState);
        // Both conditions count. A move that is late holds back the next step even when its start
        // tick has passed, and a move that is early waits for that tick.
        if (next && next->Enabled() && current->IsDone && frame.Number >= next->StartFrame) {
            current->RealPositions.EndPosition = bot.Transform2D.Position;
            if (bot.CharacterInfo.GeneralInfo.Debug) LogStep(*current);
            ++plan.CurrentExecutingInputIndex;
            // TotalCalculatedInputs thereby counts the steps not yet finished: a plan of three
            // steps stands at index 1 and count 2 after the first change. PlanRecovery keeps an
            // old plan only while this count is above zero.
            --plan.TotalCalculatedInputs;
            current = next;
        }
        // Comes after the change of step, so that a step which starts in this very tick gets its
        // start position too.
        if (current->Enabled() && current->StartFrame == frame.Number)
            current->RealPositions.StartPosition = bot.Transform2D.Position;
        // Only raises the flag. The rest of this tick still follows the old plan, until
        // PlanRecovery runs again.
        if (IsOffCourse(frame, bot, *current) || IsSinking(frame, bot, *current, next)) plan.ForceRecalculation = true;
        // Before its first tick a step writes nothing, and BotInput keeps what it held.
        if (frame.Number < current->StartFrame) return;

        Input& input = bot.CharacterInfo.CharacterBotInfo.BotInput;
        // The planned buttons are held until the finishing state is reached and then let go. From
        // there on the stick points to where the target lies now, not to the planned side.
        input = current->IsDone ? Input{} : current->InputToExecute;
        if (current->IsDone) input.Directional.X = GetTargetDirection(frame, bot, TargetType::Position);
    }

private:
    // Looks once per step, in the tick in which it should end. With a planned end of (2, 5) and
    // the bot at (2.4, 3.8) the drift is (0.4, 1.2), and at a RecalculateDistance of 1 the Y part
    // alone forces a new plan. Bot data with RecalculatePath off turns this check off, though not
    // IsSinking.
    bool IsOffCourse(const Frame& frame, const Character& bot, const CharacterBotRecoveryInputInfo& current) const {
        if (!current.Enabled() || frame.Number != current.EndFrame()) return false;
        if (!GetBotData(bot).RecoveryData.RecalculatePath) return false;
        FixedVector2 drift = FixedVector2::Abs(bot.Transform2D.Position - current.CalculatedPositions.EndPosition);
        if (drift.X <= RecalculateDistance && drift.Y <= RecalculateDistance) return false;
        if (bot.CharacterInfo.GeneralInfo.Debug)
            LogInfo("Forcing character {0} to recalculate the path since it is to far behind at Frame: {1}",
                frame.GetPlayerConfig(bot).UserName, frame.Number);
        return true;
    }

    // Below the target, and the plan doesn't lead up.
    bool IsSinking(const Frame& frame, const Character& bot, const CharacterBotRecoveryInputInfo& current,
        const CharacterBotRecoveryInputInfo* next) const {
        constexpr int32_t TicksToLookAhead = 10;
        FixedVector2 way = bot.Transform2D.Position - Target(frame, bot);
        if (way.X > RecalculateTargetDistanceX || way.Y > 0) return false;
        // Near the end of a step the next one decides: if the step ends at tick 130, then at tick
        // 121 there are 9 ticks left and next is judged. If there is no next slot the answer is
        // no.
        const auto* coming = current.EndFrame() - frame.Number < TicksToLookAhead ? next : &current;
        return coming && coming->CalculatedPositions.Velocity().Y <= 0;
    }
};
VORLAN_DESCRIBE(ExecuteRecoveryInput, (AIAction), (RecalculateDistance, RecalculateTargetDistanceX))

// --- Who is off the arena -------------------------------------------------------------------------------------------

bool HasGroundBelow(const Frame& frame, FixedVector2 position, SimLayerMask mask) {
    const Fixed length = Fixed::FromFloat(GetBotConfiguration(frame).Recovery.RaycastDownDistance);
    bool hasGround = false;
    // One hit on the given layers is enough; how far down it lies within the ray doesn't matter.
    ForEachRayHit(frame, {position, FixedVector2::Down(), length}, mask, [&](const auto&...) { hasGround = true; });
    return hasGround;
}
// A character counts as recovering when it neither stands nor hangs on an edge, hasn't come back
// inside its target, and has no ground below within the ray's length.
bool IsRecovering(const Frame& frame, const Character& character) {
    if (character.CollisionInfo.below || !character.Fields.LinkedEdgeGrab.IsNone()) return false;
    FixedVector2 position = character.Transform2D.Position, target = Target(frame, character);
    // The arena's middle is taken to be at X 0: with a target at X 5, a character at 3 is back
    // inside and one at 7 is not. A target of exactly zero is treated as none, and then the ray
    // alone decides.
    if (target != FixedVector2::Zero() && IsBetweenX(position, FixedVector2::Zero(), target)) return false;
    return !HasGroundBelow(frame, position, GetLayerMaskVertical(character));
}
// Gives IsRecovering the signature that the decisions here share.
bool IsBotRecovering(Frame& frame, Character& bot) { return IsRecovering(frame, bot); }
bool IsOpponentRecovering(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    return opponent && IsRecovering(frame, *opponent);
}
// He comes down on it, if only with one foot.
bool IsOpponentOverPlatform(Frame& frame, Character& bot) {
    const Character* opponent = GetOpponent(frame, bot);
    if (!opponent) return false;
    const FixedVector2 position = opponent->Transform2D.Position;
    // Two rays, one from each side of the body. With the opponent at X 3 and an extent of 0.5 they
    // start at 2.5 and 3.5, so a platform that ends at 2.7 still counts.
    const FixedVector2 foot{opponent->DynamicBody.Shape.BoxExtents.X, 0};
    const SimLayerMask platforms = SimLayerMask::Of({SimLayer::Platform});
    return HasGroundBelow(frame, position - foot, platforms) || HasGroundBelow(frame, position + foot, platforms);
}
// Not the plain opposite of IsRecovering: death ends a recovery as well, while ground far below is
// not enough to end it.
bool IsRecovered(Frame& frame, Character& bot) {
    return bot.CharacterInfo.GeneralInfo.IsDead || bot.CollisionInfo.below || !bot.Fields.LinkedEdgeGrab.IsNone() ||
           IsBetweenX(bot.Transform2D.Position, FixedVector2::Zero(), Target(frame, bot));
}

}  // namespace

// The strings are the names under which the nodes are found, and some differ from the function,
// such as RecoveringDecision for IsBotRecovering. Changing one breaks the graphs that use it.
void RegisterRecoveryNodes() {
    AddAction<GetRecoveryContentLevels>("GetRecoveryContentLevels");
    AddNode<GetRecoveryPath>("GetRecoveryPath");
    AddNode<DetermineRecoveryInput>("DetermineRecoveryInput");
    AddAction<ResetRecoveryVariables>("ResetRecoveryVariables");
    AddAction<SetRecoveryContentLevelVariables>("SetRecoveryContentLevelVariables");
    AddDecision<ChangeRecoveryPath>("ChangeRecoveryPathDecision");
    AddNode<SetPathChanged>("SetPathChanged");
    AddAction<ForceRecoveryRecalculation>("ForceRecoveryRecalculation");
    AddNode<HasRecoveryContentLevelDecision>("HasRecoveryContentLevelDecision");
    AddNode<ExecuteRecoveryInput>("ExecuteRecoveryInput");
    AddDecision<IsBotRecovering>("RecoveringDecision");
    AddDecision<IsOpponentRecovering>("OpponentIsRecoveringDecision");
    AddDecision<IsOpponentOverPlatform>("IsOpponentOverPlatform");
    AddDecision<IsRecovered>("IsRecoveredDecision");

    SimAssetTypes::Add<CharacterBotRecoveryActionJump>("CharacterBotRecoveryActionJump");
    SimAssetTypes::Add<CharacterBotRecoveryActionDodge>("CharacterBotRecoveryActionDodge");
    SimAssetTypes::Add<CharacterBotRecoveryActionState>("CharacterBotRecoveryActionState");
}

}  // namespace vorlan::sim
