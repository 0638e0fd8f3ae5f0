/*
 * Tells bots what is about to hit them and how far a fighter is through his blow. For attacks
 * already in the world, PredictProjectileHit filters by side and nearness, then PredictHit flies a
 * copy ahead tick by tick against the place where GetPositionAtFrame expects the character. For
 * fighters, IsBlow, PhaseOf and TicksLeft read the current state and its age, and
 * FindCloseAttacker searches the other team with them. Nothing is remembered between calls except
 * which unforeseen states were already logged.
 */
#include "sim/bots/HitPrediction.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"
#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterData.h"
#include "sim/combat/AttackController.h"
#include "sim/combat/AttackPrediction.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimPhysics2D.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <array>
#include <atomic>

namespace vorlan::sim {

// Said once for each bot and state, as the prediction runs in every tick.
static void ReportUnforeseenState(const Character& bot, CharacterBotState state) {
    // One word for each character index and one bit for each state, so state values must stay
    // below 32. fetch_or sets the bit and returns the old word in one step, so two threads can't
    // both find it unset.
    static std::array<std::atomic<uint32_t>, Character::MAX_COUNT> reported;
    const uint32_t bit = 1u << uint32_t(state);
    if (reported[size_t(bot.EntityRef()._index)].fetch_or(bit) & bit) return;
    LogError("State {0} is not defined inside the prediction, will return the default position of the character",
        EnumName(state));
}

// Where its recovery plan will have brought a bot. One that fights is taken to stay where it is.
static FixedVector2 GetPositionAtFrame(const Frame& frame, const Character& character, int32_t frameNumber) {
    const CharacterBotInfo& bot = character.CharacterInfo.CharacterBotInfo;
    const FixedVector2 position = character.Transform2D.Position;
    if (bot.BotState != CharacterBotState::Recovering) {
        if (bot.BotState != CharacterBotState::Attacking) ReportUnforeseenState(character, bot.BotState);
        return position;
    }
    const CharacterBotRecoveryInfo& plan = bot.RecoveryInfo;
    // A negative index would become a huge one here, and then fails the bounds check below like
    // one past the end.
    auto index = size_t(plan.CurrentExecutingInputIndex);
    if (index < plan.Inputs.size() && plan.Inputs[index].EndFrame() < frameNumber) ++index;
    // The check for 0 also protects the division below.
    if (index >= plan.Inputs.size() || plan.Inputs[index].DurationInFrames == 0) return position;
    const CharacterBotRecoveryInputInfo& input = plan.Inputs[index];
    // The way of the whole input spread over its ticks: 6 units in 12 ticks give 0.5 a tick, so 4
    // ticks from now the bot is taken to be 2 units further.
    FixedVector2 step = input.CalculatedPositions.Velocity() / input.DurationInFrames;
    return position + step * (frameNumber - frame.Number);
}

// The tick on which the attack reaches the character, or 0. A copy of it flies ahead.
static int32_t PredictHit(Frame& frame, Attack attack, Character& character, int32_t ticksAhead) {
    // The attack came by value, so its age, place and shape can change freely here. Source and
    // data are used without a check, which holds because IsHostile has turned down attacks that
    // lack either.
    AttackFields& fields = attack.Fields;
    const Character& attacker = *frame.GetCharacter(fields.Source);
    const AttackData& data = *fields.AttackData();
    const FixedVector2 ownPosition = character.Transform2D.Position;
    for (int32_t tick = frame.Number + 1; tick <= frame.Number + ticksAhead; ++tick) {
        fields.FramesAlive += 1;
        if (fields.FramesAlive > data.GetMaximumDuration()) return 0;
        AttackController::FindAttackBoxData(attack);
        fields.Velocity = PredictVelocityFrame(frame, attack, attacker, true);
        attack.Transform2D.Position += fields.Velocity * frame.DeltaTime();
        // Comes after the move, since an attack travels on even while its box is off.
        if (!attack.AttackBoxData.Enabled) continue;
        if (attack.AttackBoxData.NewSize.Enabled)
            attack.DynamicBody.ChangeShape(SimShapeConfig::Box(attack.AttackBoxData.NewSize.Size));
        fields.InitialVelocityDone = true;
        character.Transform2D.Position = GetPositionAtFrame(frame, character, tick);
        const bool isHit = CheckIfHitCharacter(character, attack, attack.Transform2D.Position);
        // The character is the real one, not a copy. It must be put back before the next tick, as
        // GetPositionAtFrame reckons from this position and the steps would add up, and before
        // returning, or the prediction would move it.
        character.Transform2D.Position = ownPosition;
        if (isHit) return tick;
    }
    return 0;
}

static bool IsHostile(const Frame& frame, const Attack& attack, const Character& character) {
    const AttackData* data = attack.Fields.AttackData();
    const Character* source = frame.GetCharacter(attack.Fields.Source);
    return data && source && !data->IsHeal() && !data->IsHealArea() && source->Fields.TeamId != character.Fields.TeamId;
}

PredictedHit PredictProjectileHit(Frame& frame, Character& character, int32_t ticksAhead, Fixed radius) {
    // Looks further ahead by the time the reaction needs: 10 ticks and a startup of 4 make 14.
    ticksAhead += GetReactionStartupFrames(character);
    const SimShapeConfig circle = SimShapeConfig::Circle(radius);
    for (const Attack& attack : frame.GetAllAttacks()) {
        if (!attack.DynamicBody.IsActive() || !IsHostile(frame, attack, character)) continue;
        // Compares where both are now, which spares the flight ahead for whatever is still far
        // off.
        if (!SimPhysics2D::Overlap(
                character.Transform2D.Position, circle, attack.Transform2D.Position, attack.DynamicBody.Shape))
            continue;
        // The first hit in the order of the attacks, not the soonest: if one due at tick 108 is
        // listed before one due at 104, 108 is returned. The pointer is to the frame's own attack,
        // not to the copy that flew.
        if (int32_t hitFrame = PredictHit(frame, attack, character, ticksAhead)) return {hitFrame, &attack};
    }
    return {};
}

bool IsBlow(const CharacterStateData* state) {
    // Callers pass the current state unchecked, so none has to mean no blow.
    if (!state) return false;
    const bool gathers = state->StateType == CharacterStateType::SpecialAttackHold ||
                         state->StateType == CharacterStateType::SpecialAttackCharge;
    const AttackData* attack = state->AttackData.Instance();
    return gathers || (attack && attack->General.IsAttackState());
}

BlowPhase PhaseOf(const Character& fighter) {
    const CharacterStateData* state = fighter.CharacterState.CurrentState();
    if (!state) return BlowPhase::None;
    // With a lag of 8 he is Spent up to tick 7 and None from tick 8; without lag, None at once.
    if (state->StateType == CharacterStateType::Land)  // heavily, after a blow in the air
        return fighter.CharacterState.FramesAlive < fighter.CharacterInfo.LagInfo.Land ? BlowPhase::Spent
                                                                                       : BlowPhase::None;
    // Asked before IsBlow, since the window of the counter decides here and not the boxes of an
    // attack.
    if (state->StateType == CharacterStateType::SpecialAttackCounter)
        return fighter.CharacterState.FramesAlive > int32_t(state->Counter.EndFrame) ? BlowPhase::Spent
                                                                                     : BlowPhase::Coming;
    if (!IsBlow(state)) return BlowPhase::None;
    const AttackData* attack = state->AttackData.Instance();
    if (!attack) return BlowPhase::Coming;                // he gathers
    const int32_t flies = attack->General.CreateOnFrame;  // what flies is out of his hands from then on
    // Box frames count from the creation: created on tick 3 with a last box frame of 15, a blow is
    // Coming through tick 18 and Spent from 19. A projectile created on tick 3 is Spent from 4.
    const int32_t last = attack->IsProjectile() ? flies : flies + attack->GetLastBoxFrame();
    return fighter.CharacterState.FramesAlive > last ? BlowPhase::Spent : BlowPhase::Coming;
}

// Not clamped, so a state that outlasts its length gives a negative number. A landing takes its
// length from the lag instead of the animation: a base of 4 and a lag of 8, at age 5, leave 7.
int32_t TicksLeft(const Frame& frame, const Character& fighter) {
    const bool lands = fighter.CharacterInfo.ActiveState == CharacterStateType::Land;
    const int32_t length = lands ? fighter.Fields.CharacterData()->Lag.LandBase + fighter.CharacterInfo.LagInfo.Land
                                 : GetAnimationLengthInFrames(frame, fighter);
    return length - fighter.CharacterState.FramesAlive;
}

// Returns the first match in the team's list of opponents, which need not be the nearest.
const Character* FindCloseAttacker(const Frame& frame, const Character& character, Fixed range) {
    for (EntityRefCharacter ref : frame.Global().GameState.Teams[size_t(character.Fields.TeamId)].Opponents) {
        const Character* opponent = frame.GetCharacter(ref);
        if (!opponent || opponent->CharacterInfo.GeneralInfo.IsDead) continue;
        if (FixedVector2::Distance(opponent->Transform2D.Position, character.Transform2D.Position) > range) continue;
        if (IsBlow(opponent->CharacterState.CurrentState())) return opponent;
    }
    return nullptr;
}

// A counterattack already chosen goes first; otherwise the dodge that fits ground or air is taken,
// and without one the answer is 0.
int32_t GetReactionStartupFrames(const Character& bot) {
    if (const CharacterBotAttackAction* counter =
            bot.CharacterInfo.CharacterBotInfo.CombatInfo.DodgeInfo.ActionToBeExecuted())
        return counter->GetStartupFrames();
    const CharacterBotRecoveryActionDodge* dodge =
        GetBotData(bot).CombatData.TriggeredData.DodgeConfig.GetCorrectConfig(bot.CollisionInfo.below);
    return dodge ? dodge->GetStartupFrames() : 0;
}

}  // namespace vorlan::sim
