/*
 * Gives the bot's state graph its defence: plain functions and small structs, registered by name
 * at the end, that receive the frame and the bot. They keep nothing between calls and hand results
 * on through the bot's combat info. A prediction stores when and by whom the bot will be hit, then
 * a reaction is rolled, a counter is picked for it, the reaction time is set, and finally buttons
 * are pressed in the bot's input. The order matters: a counter is picked only after the roll has
 * chosen Counter, and the wait can be checked only after it was set.
 */
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"
#include "sim/bots/HitPrediction.h"
#include "sim/character/CharacterData.h"
#include "sim/combat/AttackPrediction.h"
#include "sim/frame/Frame.h"
#include "sim/frame/SimMethods.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PointsData.h"

#include <boost/container/static_vector.hpp>

#include <algorithm>

// Nodes that foresee hits, the bot's own and those of others, and answer them with a block, a dodge or a counter.
namespace vorlan::sim {
namespace {

using Reactions = CharacterBotCombatDodgeActionType;

const CharacterBotCombatTriggeredData& Triggered(const Character& bot) {
    return GetBotData(bot).CombatData.TriggeredData;
}

// --- The bot's own attack -------------------------------------------------------------------------------------------

// A faulty attack is taken to reach farther than it does.
FixedVector2 JudgedBoxSize(const Frame& frame, Character& bot, const AttackData& attack) {
    // Works on a copy, so the shared attack asset keeps its size.
    FixedVector2 size = attack.Transform.ShapeConfig.BoxExtents;
    if (!Combat(bot).AttackingInfo.IsFaulty) return size;
    // The factor is held at 1 or more, so a mistake can only lengthen the reach: with 1.5 a box of
    // 2 counts as 3, with 0.5 it stays 2. Walking and the hit test both use this size, so the bot
    // stops and strikes on the same wrong belief.
    return size * FixedMath::Max(1, GetDifficulty(frame, bot).CombatConfig.AttackConfig.AttackBoxIncrement);
}

// Walks so that the attack meets the opponent, not the bot's own body. With the bot at 0, the
// nearest point of the attack at 2 and the opponent at 5, the way is 3 and the goal is 3. Without
// attack data the goal is the opponent himself.
struct MoveTowardsOpponentUsingAttackAction : AIAction {
    AIParamFP DirectionOffsetY = 0.5_fp;
    AIParamFP DirectionOffsetSoftX = Fixed(2);
    AIParamFP DirectionOffsetHardX = Fixed(2);

    void Update(Frame& frame, Character& bot) const override {
        const Character* opponent = GetOpponent(frame, bot);
        if (!opponent) return;
        const CharacterBotAttackAction* action = Combat(bot).AttackingInfo.AttackAction();
        const AttackData* attack = action ? action->GetAttackData() : nullptr;
        FixedVector2 from = bot.Transform2D.Position, to = opponent->Transform2D.Position;
        // Whoever is in the air comes down by himself, and up to high platforms it goes only at a good moment.
        constexpr Fixed HighestHop = 2;
        // Only ever lowers the goal. From height 0, an opponent standing at 1.5 keeps his height,
        // one standing at 3 is sought at 0, and one in the air at -1 stays at -1.
        if (!opponent->CollisionInfo.below || to.Y - from.Y > HighestHop) to.Y = FixedMath::Min(to.Y, from.Y);
        // Comes after the height check, which has to compare against the bot's own position and
        // not against the point of its attack.
        if (attack)
            from = PredictShortestDistanceToCollideWithOpponent(
                frame, *attack, bot, *opponent, JudgedBoxSize(frame, bot, *attack))
                       .PointOne;
        FixedVector2 way = to - from;
        // Who steps back turns round, and his blow with him.
        const Fixed gap = to.X - bot.Transform2D.Position.X;
        // Applies when the bot is almost level with the opponent or its attack reaches past him.
        // With a gap of 1 and a reach of 2 the way would be -1, away from him. The product is
        // negative, so the bot walks the gap of 1 and keeps facing him.
        if (FixedMath::Abs(gap) < RunStep || way.X * FixedMath::ToSign(gap) < 0) way.X = gap;
        MoveToTarget(frame, bot, bot.Transform2D.Position + way, DirectionOffsetSoftX.Resolve(frame, bot),
            DirectionOffsetHardX.Resolve(frame, bot), DirectionOffsetY.Resolve(frame, bot));
    }
};
VORLAN_DESCRIBE(
    MoveTowardsOpponentUsingAttackAction, (AIAction), (DirectionOffsetY, DirectionOffsetSoftX, DirectionOffsetHardX))

bool PredictCombatAttackingActionWillHit(Frame& frame, Character& bot) {
    const CharacterBotAttackAction* action = Combat(bot).AttackingInfo.AttackAction();
    const CharacterStateData* state = action ? action->State.Instance() : nullptr;
    const Character* opponent = GetOpponent(frame, bot);
    // The state is needed first, because a counter is judged by its state type alone, before any
    // attack data is looked at.
    if (!state || !opponent) return false;
    // A counter does not have to reach anybody. It pays off when someone close by is attacking.
    if (state->StateType == CharacterStateType::SpecialAttackCounter) return FindCloseAttacker(frame, bot, 1);
    const AttackData* attack = action->GetAttackData();
    // Heals, and actions that carry no attack data, have nothing to land on the opponent, so they
    // count as hitting wherever he is.
    if (!attack || attack->IsHeal() || attack->IsHealArea()) return true;
    FixedVector2 size = JudgedBoxSize(frame, bot, *attack);
    // A distance of 0 or less means that the judged box already touches him. A faulty attack has a
    // larger box and therefore answers true from farther away.
    return PredictShortestDistanceToCollideWithOpponent(frame, *attack, bot, *opponent, size).Distance <= 0;
}

// --- Hits that are coming -------------------------------------------------------------------------------------------

struct PredictProjectileWillHitDecision : HFSMDecision {
    int32_t PredictFrameAmount = 5;
    Fixed CharacterCircleRadius = 2;

    bool Decide(Frame& frame, Character& bot) const override {
        PredictedHit hit = PredictProjectileHit(frame, bot, PredictFrameAmount, CharacterCircleRadius);
        // Frame 0 stands for no hit, and the attack is read only past this line. A negative answer
        // leaves the stored prediction as it was.
        if (hit.Frame == 0) return false;
        Dodge(bot).WillGetHitAtFrame = hit.Frame;
        // Kept as a reference and looked up again by DetermineCombatDodgeAction, which finds
        // nothing if the attack has vanished by then.
        Dodge(bot).AttackThatWillHit = hit.Attack->EntityRef();
        Dodge(bot).CharacterThatWillHit = hit.Attack->Fields.Source;
        return true;
    }
};
VORLAN_DESCRIBE(PredictProjectileWillHitDecision, (HFSMDecision), (PredictFrameAmount, CharacterCircleRadius))

struct CloseEnemyInAttackingStateDecision : HFSMDecision {
    Fixed OpponentRange = 1;

    bool Decide(Frame& frame, Character& bot) const override {
        constexpr int32_t TicksUntilHit = 5;
        const Character* attacker = FindCloseAttacker(frame, bot, OpponentRange);
        if (!attacker) return false;
        // An assumed time, not one read from the attack: seen at frame 200, the hit is expected at
        // 205.
        Dodge(bot).WillGetHitAtFrame = frame.Number + TicksUntilHit;
        Dodge(bot).CharacterThatWillHit = attacker->EntityRef();
        return true;
    }
};
VORLAN_DESCRIBE(CloseEnemyInAttackingStateDecision, (HFSMDecision), (OpponentRange))

struct CheckEnemyBelowBot : HFSMDecision {
    // Left at its default no enemy can count as below, since that needs a height difference above
    // 0 and at most 0.
    FixedVector2 RadiusRange{};
    Fixed EnemyToCloseRadius = 3;

    bool Decide(Frame& frame, Character& bot) const override {
        bool isAnyBelow = false;
        for (EntityRefCharacter ref : frame.Global().GameState.Teams[size_t(bot.Fields.TeamId)].Opponents) {
            const Character* enemy = frame.GetCharacter(ref);
            // The list holds references, and one whose character no longer exists is skipped.
            if (!enemy) continue;
            FixedVector2 way = enemy->Transform2D.Position - bot.Transform2D.Position;
            // A single enemy this close settles the answer, whatever was found before. That is why
            // the loop must see all opponents and cannot stop at the first one below.
            if (way.Magnitude() <= EnemyToCloseRadius) return false;
            // With a range of (2, 6), an enemy at (1, -5) from the bot counts: he is lower, 1 is
            // within 2 and 5 is within 6. His distance of about 5.1 is also outside the default
            // circle of 3.
            isAnyBelow |= way.Y < 0 && FixedMath::Abs(way.X) <= RadiusRange.X && -way.Y <= RadiusRange.Y;
        }
        return isAnyBelow;
    }
};
VORLAN_DESCRIBE(CheckEnemyBelowBot, (HFSMDecision), (RadiusRange, EnemyToCloseRadius))

// --- How to answer --------------------------------------------------------------------------------------------------

void DetermineCombatWillTryToBlockNextAttack(Frame& frame, Character& bot) {
    // The decision is rolled here once and stored. CanBlockIncomingAttack only reads it, so the
    // answer does not flicker from tick to tick.
    Dodge(bot).WillTryToBlockNextAttack =
        GetDifficulty(frame, bot).CombatConfig.DodgeConfig.ShouldBlockIncomingAttack(frame);
}

// Draws one reaction by weight. With weights 2, 1 and 1 the total is 4. A roll of 2.5 is beyond
// Block's sum of 2 and within Dodge's sum of 3, so the bot dodges.
struct SetCombatDodgeExecuteBlock : AIAction {
    AIParamFP ShieldBrokenValue;

    void Update(Frame& frame, Character& bot) const override {
        // A block needs ground under the bot and enough shield left. Exactly the threshold is
        // still enough.
        const CharacterBotCombatTriggeredData& data = Triggered(bot);
        bool canBlock = bot.CollisionInfo.below &&
                        bot.CharacterInfo.GeneralInfo.ShieldAmount >= ShieldBrokenValue.Resolve(frame, bot);
        struct Choice {
            Reactions Reaction;
            Fixed Weight;
        };
        // An impossible block gives up its weight, which also shrinks the total, so the other two
        // share the whole range of the roll.
        const Choice choices[] = {{Reactions::Block, canBlock ? data.BlockConfig.Weight : Fixed(0)},
            {Reactions::Dodge, data.DodgeConfig.Weight}, {Reactions::Counter, data.CounterData.Weight}};
        Fixed total = choices[0].Weight + choices[1].Weight + choices[2].Weight, sum = 0;
        Fixed roll = frame.RandomFixed(0, total);
        // Holds if no entry below accepts the roll.
        Dodge(bot).ExecutionType = Reactions::Counter;
        for (const Choice& choice : choices) {
            sum += choice.Weight;
            // The weight of 0 alone does not rule out a block: with a roll of exactly 0 its sum of
            // 0 is not smaller, and it would be taken. Hence the second test.
            if (sum < roll || (choice.Reaction == Reactions::Block && !canBlock)) continue;
            Dodge(bot).ExecutionType = choice.Reaction;
            return;
        }
    }
};
VORLAN_DESCRIBE(SetCombatDodgeExecuteBlock, (AIAction), (ShieldBrokenValue))

struct ShieldAlmostBroken : HFSMDecision {
    AIParamFP ShieldBrokenValue = 0.5_fp;

    bool Decide(Frame& frame, Character& bot) const override {
        return bot.CharacterInfo.GeneralInfo.ShieldAmount <= ShieldBrokenValue.Resolve(frame, bot);
    }
};
VORLAN_DESCRIBE(ShieldAlmostBroken, (HFSMDecision), (ShieldBrokenValue))

// Reflectors answer projectiles, counters everything else.
bool IsCounterFor(const CharacterBotAttackAction& action, bool isProjectile) {
    // The two cases look at different things: the state type decides for ordinary attacks, and for
    // projectiles only what the attack data reflects. An action without the data in question is no
    // counter.
    const CharacterStateData* state = action.State.Instance();
    if (!isProjectile) return state && state->StateType == CharacterStateType::SpecialAttackCounter;
    const AttackData* attack = action.GetAttackData();
    return attack && attack->IsReflector() && attack->Reflector.Reflects(ReflectorTypes::Projectile);
}

void DetermineCombatDodgeAction(Frame& frame, Character& bot) {
    const Attack* incoming = frame.GetAttack(Dodge(bot).AttackThatWillHit);
    // Relies on the prediction and on SetCombatDodgeExecuteBlock having run. Without a known
    // attack, or with another reaction, there is nothing to pick.
    if (!incoming || Dodge(bot).ExecutionType != Reactions::Counter) return;
    // A probability of 0.3 lets a roll of 0.2 go on and ends here at 0.4.
    if (frame.RandomFixed(0, 1) > GetDifficulty(frame, bot).CombatConfig.DodgeConfig.CounterActionProbability) return;
    const CharacterBotCombatCounterData& data = Triggered(bot).CounterData;
    const AttackData* attack = incoming->Fields.AttackData();
    // Holds up to 16 entries without heap memory. It must not grow past that, so the loop checks
    // the size before each push and ignores further matches.
    boost::container::static_vector<const CharacterBotAttackAction*, 16> candidates;
    // Standing and airborne bots have separate lists. Empty links are skipped, and an incoming
    // attack without data is treated as no projectile.
    for (const auto& link : bot.CollisionInfo.below ? data.CounterGroundedConfig : data.CounterAirConfig) {
        const CharacterBotAttackAction* action = link.Instance();
        if (action && IsCounterFor(*action, attack && attack->IsProjectile()) && candidates.size() < 16)
            candidates.push_back(action);
    }
    // Null is a valid result: ExecuteCombatDodgeActionTowardsTarget then falls back to an ordinary
    // dodge. Testing for empty also keeps GetRandomElement from being asked to choose out of
    // nothing.
    Dodge(bot).ActionToBeExecuted_.Set(candidates.empty() ? nullptr : GetRandomElement(frame, candidates));
}

// Starts the wait that CanExecuteDodgeThisFrame measures. Each call sets the starting frame anew,
// so calling it on every tick would keep pushing the reaction away.
void SetCombatDodgeReactionTime(Frame& frame, Character& bot) {
    Dodge(bot).CalculateReactionTimeAtFrame = frame.Number;
    Dodge(bot).CalculatedReactionTimeInFrames =
        GetDifficulty(frame, bot).CombatConfig.DodgeConfig.GetReactionTimeInFrames(frame, bot);
}

bool CanBlockIncomingAttack(Frame&, Character& bot) { return Dodge(bot).WillTryToBlockNextAttack; }
bool CombatDodgeExecuteBlock(Frame&, Character& bot) { return Dodge(bot).ExecutionType == Reactions::Block; }
bool CanExecuteDodgeThisFrame(Frame& frame, Character& bot) {
    // With a start at frame 300 and a reaction time of 12 the answer is true from frame 312 on.
    return frame.Number >= Dodge(bot).CalculateReactionTimeAtFrame + Dodge(bot).CalculatedReactionTimeInFrames;
}

// --- Pressing buttons -----------------------------------------------------------------------------------------------

void ExecuteBlock(Frame&, Character& bot) { InputOf(bot).Defend = true; }
void ExecuteCombatDodgeActionTowardsTarget(Frame& frame, Character& bot) {
    // A chosen counter goes before any dodge and replaces the whole input.
    if (const CharacterBotAttackAction* counter = Dodge(bot).ActionToBeExecuted()) {
        InputOf(bot) = counter->GetInput(frame, bot);
        return;
    }
    const auto* dodge = Triggered(bot).DodgeConfig.GetCorrectConfig(bot.CollisionInfo.below);
    // No dodge is configured for the ground or the air, whichever applies, so the input stays
    // untouched.
    if (!dodge) return;
    FixedVector2 way = TowardsThreat(frame, bot);
    // The config only needs the side, left or right. Its input overwrites everything, so the full
    // direction, which can also point up or down, has to be written after it.
    InputOf(bot) = dodge->GetInput(FixedMath::ToSign(way.X));
    InputOf(bot).Directional = way;
}

// Looks for the state that the pressed buttons should lead to: that of the counter, or else that
// of the dodge. States are compared by name, so two assets sharing a StateName count as the same.
bool IsCombatDodgeActionExecuted(Frame&, Character& bot) {
    const CharacterBotAttackAction* counter = Dodge(bot).ActionToBeExecuted();
    const CharacterStateData* state = counter ? counter->State.Instance() : nullptr;
    const auto* dodge = Triggered(bot).DodgeConfig.GetCorrectConfig(bot.CollisionInfo.below);
    if (!state && dodge) state = dodge->LinkedState.Instance();
    const CharacterStateData* current = bot.CharacterState.CurrentState();
    // With no state to wait for the action counts as done, so that a graph asking for it does not
    // wait forever. A bot without a current state has not executed it yet.
    return !state || (current && current->StateName == state->StateName);
}

void ExecuteJump(Frame&, Character& bot) { InputOf(bot).Jump = true; }
// ExecuteBlock and ExecuteJump raise one button and leave the others as they are. Here everything
// is released, the direction included.
void ExecuteNothing(Frame&, Character& bot) { InputOf(bot) = {}; }

// --- Punishing and evading ------------------------------------------------------------------------------------------

bool CanCombatPunishEnemy(Frame& frame, Character& bot) {
    // Two conditions: the collected content levels must include Punish, and the attacker whose
    // blow was blocked must still be open.
    return HasContentLevel(Combat(bot).ContentLevels, BotCombatContentLevels::Punish) &&
           IsBlockedAttackerOpen(frame, bot);
}
void SetCombatPunishOpponent(Frame&, Character& bot) {
    // Replaces the bot's current target, so nodes that ask for the opponent afterwards work
    // against the blocked attacker.
    bot.CharacterInfo.CharacterBotInfo.Targets.Opponent = Combat(bot).AttackBlockedInfo.BlockedAttacker;
}

// Picks one of the map's spawn points at random as the place to go, among those at least
// MinimumDistance away from the spawned opponent.
struct DeterminePointWhenEvading : AIAction {
    AIParamFP MinimumDistance;

    void Update(Frame& frame, Character& bot) const override {
        const Character* spawned = frame.GetCharacter(Combat(bot).SpawnedOpponent);
        const std::vector<Point>& points = frame.RuntimeConfig().MapConfig->SpawnPoints->Points;
        // Without him, or on a map without points, the target position is left alone.
        if (!spawned || points.empty()) return;
        Fixed distance = MinimumDistance.Resolve(frame, bot);
        auto isFar = [&](const Point& point) {
            return FixedVector2::Distance(point.Position, spawned->Transform2D.Position) >= distance;
        };
        // isFar holds distance by reference, so setting it to 0 makes every point count as far.
        // The choice below then runs over all of them and always has a candidate.
        if (std::ranges::none_of(points, isFar)) distance = 0;
        // left is an index among the far points only and has to be below their number, or no point
        // would be taken.
        auto left = frame.RandomInt(0, int32_t(std::ranges::count_if(points, isFar)));
        // left falls only at far points, because && tests isFar first. With A near, B and C far
        // and left at 1, A is passed over, B lowers it to 0 and C is taken. After that it is
        // negative, so no later point matches.
        for (const Point& point : points)
            if (isFar(point) && left-- == 0) bot.CharacterInfo.CharacterBotInfo.Targets.Position = point.Position;
    }
};
VORLAN_DESCRIBE(DeterminePointWhenEvading, (AIAction), (MinimumDistance))

struct SetEvadingWaitingTime : AIAction {
    AIParamFP MinimumWaitingTime;
    AIParamFP MaximumWaitingTime;

    void Update(Frame& frame, Character& bot) const override {
        // Rolled in seconds and stored in frames, the unit that IncrementEvadingWaitingTime counts
        // in.
        Fixed seconds =
            frame.RandomFixed(MinimumWaitingTime.Resolve(frame, bot), MaximumWaitingTime.Resolve(frame, bot));
        Combat(bot).EvadingWaitTimeFrames = SecondsToFrames(frame, seconds);
    }
};
VORLAN_DESCRIBE(SetEvadingWaitingTime, (AIAction), (MinimumWaitingTime, MaximumWaitingTime))

}  // namespace

// Adds one per call, so the wait has its intended length only if this runs once per frame. With 60
// frames to wait, IsDoneEvadeWaiting turns true at the sixtieth step from 0.
static void IncrementEvadingWaitingTime(Frame&, Character& bot) { ++Combat(bot).CurrentEvadingWaitTimeFrames; }
static bool IsDoneEvadeWaiting(Frame&, Character& bot) {
    return Combat(bot).CurrentEvadingWaitTimeFrames >= Combat(bot).EvadingWaitTimeFrames;
}

// Nodes are found by these strings, so renaming one breaks whatever refers to it. Structs with
// parameters go through AddNode, functions without a result through AddAction and functions that
// answer true or false through AddDecision.
void RegisterDefenceNodes() {
    AddNode<MoveTowardsOpponentUsingAttackAction>("MoveTowardsOpponentUsingAttackAction");
    AddDecision<PredictCombatAttackingActionWillHit>("PredictCombatAttackingActionWillHit");
    AddNode<PredictProjectileWillHitDecision>("PredictProjectileWillHitDecision");
    AddNode<CloseEnemyInAttackingStateDecision>("CloseEnemyInAttackingStateDecision");
    AddNode<CheckEnemyBelowBot>("CheckEnemyBelowBot");

    AddAction<DetermineCombatWillTryToBlockNextAttack>("DetermineCombatWillTryToBlockNextAttack");
    AddNode<SetCombatDodgeExecuteBlock>("SetCombatDodgeExecuteBlock");
    AddNode<ShieldAlmostBroken>("ShieldAlmostBroken");
    AddAction<DetermineCombatDodgeAction>("DetermineCombatDodgeAction");
    AddAction<SetCombatDodgeReactionTime>("SetCombatDodgeReactionTime");
    AddDecision<CanBlockIncomingAttack>("CanBlockIncomingAttack");
    // This name and the next carry the suffix "Decision", which their functions lack, so searching
    // for the function name alone does not lead to the places that use the node.
    AddDecision<CombatDodgeExecuteBlock>("CombatDodgeExecuteBlockDecision");
    AddDecision<CanExecuteDodgeThisFrame>("CanExecuteDodgeThisFrameDecision");

    AddAction<ExecuteBlock>("ExecuteBlock");
    AddAction<ExecuteCombatDodgeActionTowardsTarget>("ExecuteCombatDodgeActionTowardsTarget");
    AddDecision<IsCombatDodgeActionExecuted>("IsCombatDodgeActionExecuted");
    AddAction<ExecuteJump>("ExecuteJump");
    AddAction<ExecuteNothing>("ExecuteNothing");

    AddDecision<CanCombatPunishEnemy>("CanCombatPunishEnemy");
    AddAction<SetCombatPunishOpponent>("SetCombatPunishOpponent");
    AddNode<DeterminePointWhenEvading>("DeterminePointWhenEvading");
    AddNode<SetEvadingWaitingTime>("SetEvadingWaitingTime");
    AddAction<IncrementEvadingWaitingTime>("IncrementEvadingWaitingTime");
    AddDecision<IsDoneEvadeWaiting>("IsDoneEvadeWaiting");
}

}  // namespace vorlan::sim
