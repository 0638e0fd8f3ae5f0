/*
 * Gives the bots' decision tree its nodes for picking opponents and patrol points, moving towards
 * them and testing the bot's own condition. The nodes work together through the bot's
 * CharacterBotInfo: the choosing ones write an opponent reference or a position there, and the
 * moving and testing ones read the target back later. Plain functions serve as nodes without
 * settings, while structs carry fields that are set per node. RegisterTargetNodes ties them all to
 * their names. The choosing nodes leave the earlier target in place when they find nothing, so it
 * can outlast the situation it was chosen in.
 */
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/character/CharacterMovement.h"
#include "sim/character/Holds.h"
#include "sim/character/Invulnerability.h"
#include "sim/frame/Frame.h"
#include "sim/frame/SimMethods.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PointsData.h"

// Nodes that choose whom to fight and where to go, and those that look at the bot itself.
namespace vorlan::sim {

// The list is kept per team, so the bot's TeamId must be a valid index into Teams.
static const TeamDataCharacterInfo& Opponents(const Frame& frame, const Character& bot) {
    return frame.Global().GameState.Teams[size_t(bot.Fields.TeamId)].Opponents;
}

// Spawned a moment ago, and later than the bot.
static bool IsSpawning(const Character& candidate, const Character& bot) {
    // The first test keeps this group apart from that of IsValid: no candidate can fit both, so
    // the two choosing nodes never compete for the same opponent.
    return !IsValidOpponent(&candidate, &bot) && IsInvurnableFromSpawn(candidate) && IsLongerInvurnable(candidate, bot);
}

// Takes references like IsSpawning does, so that Choose can be handed either of them.
static bool IsValid(const Character& candidate, const Character& bot) { return IsValidOpponent(&candidate, &bot); }

// Any of the opponents that fit, or sometimes none. Always one draw.
template <class Fits>
static void Choose(Frame& frame, const Character& bot, EntityRefCharacter& chosen, Fits fits) {
    // Two passes: the first counts those that fit, the second walks the same list with the same
    // test to find the one rolled. Both conditions must stay identical, or the roll would point at
    // the wrong opponent or at none.
    int32_t count = 0;
    for (EntityRefCharacter ref : Opponents(frame, bot))
        if (const Character* candidate = frame.GetCharacter(ref); candidate && fits(*candidate, bot)) ++count;
    // With three that fit, a roll of 2 drops to 1 at the first and to 0 at the second, who is
    // taken. A roll of 0 goes to -1 at once and matches nobody, and then the chosen reference
    // keeps its earlier value instead of being cleared. The draw also happens when the count is 0.
    int32_t roll = frame.RandomInt(0, count + 1);
    for (EntityRefCharacter ref : Opponents(frame, bot))
        if (const Character* candidate = frame.GetCharacter(ref); candidate && fits(*candidate, bot) && --roll == 0)
            chosen = ref;
}

static void DetermineEnemy(Frame& frame, Character& bot) {
    Choose(frame, bot, bot.CharacterInfo.CharacterBotInfo.Targets.Opponent, IsValid);
}
// Writes to a slot of its own, so a spawning opponent doesn't replace the one picked by
// DetermineEnemy.
static void DetermineSpawningEnemy(Frame& frame, Character& bot) {
    Choose(frame, bot, bot.CharacterInfo.CharacterBotInfo.CombatInfo.SpawnedOpponent, IsSpawning);
}
static void ChoosePatrolPoint(Frame& frame, Character& bot) {
    const MapConfig& map = *frame.RuntimeConfig().MapConfig;
    const PointsData* points = map.PatrolPoints.Instance();
    // Without points the earlier position stays as it is, and no random element is asked for from
    // an empty list.
    if (!points || points->Points.empty()) return;
    bot.CharacterInfo.CharacterBotInfo.Targets.Position = GetRandomElement(frame, map.PatrolPoints->Points).Position;
}
// Tests the position already stored in Targets, so a point has to be chosen before the answer says
// anything about it.
static bool IsPatrolPointBehindSomebody(Frame& frame, Character& bot) {
    constexpr Fixed Room = 2;  // out of his reach
    return IsBehindSomebody(frame, bot, bot.CharacterInfo.CharacterBotInfo.Targets.Position, Room);
}
// Writes the origin, not an empty value: whoever reads the position afterwards gets (0, 0), just
// as from a point placed there.
static void ResetPatrolPoint(Frame&, Character& bot) { bot.CharacterInfo.CharacterBotInfo.Targets.Position = {0, 0}; }

// Stops at the first one that fits; it neither draws a random number nor changes the target.
static bool IsThereAnValidOpponent(Frame& frame, Character& bot) {
    for (EntityRefCharacter ref : Opponents(frame, bot))
        if (const Character* candidate = frame.GetCharacter(ref); candidate && IsValid(*candidate, bot)) return true;
    return false;
}
static bool HasOnlyRespawningOpponents(Frame& frame, Character& bot) {
    // One valid opponent is enough to say no, even if all the others are spawning. With no
    // opponents at all the answer is no as well, since the loop below finds nobody.
    if (IsThereAnValidOpponent(frame, bot)) return false;
    for (EntityRefCharacter ref : Opponents(frame, bot))
        if (const Character* candidate = frame.GetCharacter(ref); candidate && IsSpawning(*candidate, bot)) return true;
    return false;
}

// The frame goes unused here, but the parameter stays so that the function has the same signature
// as the others given to AddAction and AddDecision.
static bool IsDead(Frame&, Character& bot) { return bot.CharacterInfo.GeneralInfo.IsDead; }
static bool IsGrounded(Frame&, Character& bot) { return bot.CollisionInfo.below; }
static bool IsOpponentStanding(Frame& frame, Character& bot) {
    // Having no opponent gives the same answer as having one in the air.
    const Character* opponent = GetOpponent(frame, bot);
    return opponent && opponent->CollisionInfo.below;
}
// The first jump is held while it rises. The one in the air is always as high, so it comes when it leads just there: at
// once for heavy fighters, who fall fast.
static void JumpUpToOpponent(Frame& frame, Character& bot) {
    // An opponent up to half a unit below still counts as worth a jump. Clearance lets the air
    // jump start before the gap equals its full height: if that jump reaches 3, a falling bot
    // waits at a height of 1.5 and jumps from 1.8 on, as 1.8 + 1.2 = 3.
    constexpr Fixed Above = 0.5_fp, Clearance = 1.2_fp;
    const Character* opponent = GetOpponent(frame, bot);
    if (!opponent) return;
    const Fixed height = opponent->Transform2D.Position.Y - bot.Transform2D.Position.Y;
    const bool leadsThere =
        bot.CollisionInfo.below || RisesFromJump(bot) || height + Clearance >= GetJumpAirHeight(frame, bot);
    // Jump is only ever raised here, never lowered, so a press asked for by another node survives.
    if (height > -Above && leadsThere) bot.CharacterInfo.CharacterBotInfo.BotInput.Jump = true;
}
static bool HasSwallowedSomebody(Frame&, Character& bot) { return IsAbsorbing(bot); }
static bool IsInKnockback(Frame&, Character& bot) { return bot.CharacterInfo.IsInKnockback(); }

namespace {

// Looks up the target's position anew at each update, so a moving target is followed. The node
// itself holds only settings; what changes is kept in the bot.
struct MoveTowardsTarget : AIAction {
    TargetType Target = TargetType::None;
    Fixed DirectionOffsetY = 0.5_fp;
    AIParamFP DirectionOffsetSoftX;
    AIParamFP DirectionOffsetHardX;

    void Update(Frame& frame, Character& bot) const override {
        MoveToTarget(frame, bot, GetTargetPosition(frame, bot, Target), DirectionOffsetSoftX.Resolve(frame, bot),
            DirectionOffsetHardX.Resolve(frame, bot), DirectionOffsetY);
    }
};
VORLAN_DESCRIBE(MoveTowardsTarget, (AIAction), (Target, DirectionOffsetY, DirectionOffsetSoftX, DirectionOffsetHardX))

// Only turns to him, who is always near enough.
static void FaceOpponent(Frame& frame, Character& bot) {
    constexpr Fixed Anywhere = 100;
    MoveToTarget(frame, bot, GetTargetPosition(frame, bot, TargetType::Opponent), Anywhere, Anywhere, Anywhere);
}

// Only sets the flag; the target and its position stay untouched.
struct SetIsMovingTowardsTarget : AIAction {
    bool Value = false;

    void Update(Frame&, Character& bot) const override {
        bot.CharacterInfo.CharacterBotInfo.Targets.MoveTowardsTarget = Value;
    }
};
VORLAN_DESCRIBE(SetIsMovingTowardsTarget, (AIAction), (Value))

struct TargetReachedDecision : HFSMDecision {
    // The member has the same name as its type and hides it inside the struct, which is why the
    // type is written with its namespace.
    sim::TargetType TargetType = sim::TargetType::None;
    AIParamFP Offset;

    bool Decide(Frame& frame, Character& bot) const override {
        Fixed offset = Offset.Resolve(frame, bot);
        FixedVector2 target = GetTargetPosition(frame, bot, TargetType), position = bot.Transform2D.Position;
        // Both axes use the same offset and both must pass; the vertical one isn't looked at once
        // the horizontal one fails.
        return IsCloseEnoughX(frame, position, target, offset, false) &&
               IsCloseEnoughY(frame, position, target, offset);
    }
};
VORLAN_DESCRIBE(TargetReachedDecision, (HFSMDecision), (TargetType, Offset))

struct EnemyInRange : HFSMDecision {
    AIParamFP Range = Fixed(1);

    bool Decide(Frame& frame, Character& bot) const override {
        Fixed range = Range.Resolve(frame, bot);
        for (EntityRefCharacter ref : Opponents(frame, bot)) {
            const Character* enemy = frame.GetCharacter(ref);
            // Only missing and dead opponents are passed over. Whether DetermineEnemy would take
            // him plays no part.
            if (!enemy || enemy->CharacterInfo.GeneralInfo.IsDead) continue;
            // Straight-line distance with the limit included: an opponent 3 across and 4 up is 5
            // away, and so in a range of 5.
            if (FixedVector2::Distance(bot.Transform2D.Position, enemy->Transform2D.Position) <= range) return true;
        }
        return false;
    }
};
VORLAN_DESCRIBE(EnemyInRange, (HFSMDecision), (Range))

struct IsCloseEnoughToOpponentOnVerticalAxis : HFSMDecision {
    Fixed OffsetY = 0;

    bool Decide(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        // Without an opponent the answer is false, whatever the offset.
        return opponent && IsCloseEnoughY(frame, bot.Transform2D.Position, opponent->Transform2D.Position, OffsetY);
    }
};
VORLAN_DESCRIBE(IsCloseEnoughToOpponentOnVerticalAxis, (HFSMDecision), (OffsetY))

struct IsInState : HFSMDecision {
    CharacterStateType State = CharacterStateType::None;
    bool LastState = false;

    bool Decide(Frame&, Character& bot) const override {
        // LastState picks which of the two recorded states is compared; the other is ignored.
        return State == (LastState ? bot.CharacterInfo.LastState : bot.CharacterInfo.ActiveState);
    }
};
VORLAN_DESCRIBE(IsInState, (HFSMDecision), (State, LastState))

struct ChangeBotState : AIAction {
    CharacterBotState State = CharacterBotState::Idle;

    // Changes the state alone: targets and input set under the earlier one remain until another
    // node replaces them.
    void Update(Frame&, Character& bot) const override { bot.CharacterInfo.CharacterBotInfo.BotState = State; }
};
VORLAN_DESCRIBE(ChangeBotState, (AIAction), (State))

}  // namespace

// The strings are independent of the C++ names, and some differ, such as GetRandomPatrolPoint for
// ChoosePatrolPoint or IsDeadDecision for IsDead. Renaming a function must leave its string alone.
// Functions go through AddAction or AddDecision according to whether they return an answer,
// structs through AddNode.
void RegisterTargetNodes() {
    AddAction<DetermineEnemy>("DetermineEnemy");
    AddAction<DetermineSpawningEnemy>("DetermineSpawningEnemy");
    AddAction<ChoosePatrolPoint>("GetRandomPatrolPoint");
    AddAction<ResetPatrolPoint>("ResetPatrolPoint");
    AddDecision<IsPatrolPointBehindSomebody>("IsPatrolPointBehindSomebody");
    AddDecision<IsThereAnValidOpponent>("IsThereAnValidOpponent");
    AddDecision<HasOnlyRespawningOpponents>("HasOnlyRespawningOpponents");
    AddDecision<IsDead>("IsDeadDecision");
    AddDecision<IsGrounded>("IsGroundedDecision");
    AddDecision<IsOpponentStanding>("IsOpponentStanding");
    AddAction<JumpUpToOpponent>("JumpUpToOpponent");
    AddDecision<HasSwallowedSomebody>("HasSwallowedSomebody");
    AddDecision<IsInKnockback>("IsInKnockback");
    AddNode<MoveTowardsTarget>("MoveTowardsTarget");
    AddAction<FaceOpponent>("FaceOpponent");
    AddNode<SetIsMovingTowardsTarget>("SetIsMovingTowardsTarget");
    AddNode<TargetReachedDecision>("TargetReachedDecision");
    AddNode<EnemyInRange>("EnemyInRange");
    AddNode<IsCloseEnoughToOpponentOnVerticalAxis>("IsCloseEnoughToOpponentOnVerticalAxis");
    AddNode<IsInState>("IsInState");
    AddNode<ChangeBotState>("ChangeBotState");
}

}  // namespace vorlan::sim
