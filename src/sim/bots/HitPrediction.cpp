#include "sim/bots/HitPrediction.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"
#include "sim/character/CharacterStateData.h"
#include "sim/combat/AttackData.h"
#include "sim/combat/AttackPrediction.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimPhysics2D.h"

namespace vorlan::sim {
namespace {

// Where its recovery plan will have brought a character. Others are taken to stay where they are.
FixedVector2 GetPositionAtFrame(const Frame& frame, const Character& character, int32_t frameNumber) {
    const CharacterBotInfo& bot = character.CharacterInfo.CharacterBotInfo;
    FixedVector2 position = character.Transform2D.Position;
    if (!bot.IsBot || bot.BotState != CharacterBotState::Recovering) return position;
    const CharacterBotRecoveryInfo& plan = bot.RecoveryInfo;
    auto index = size_t(plan.CurrentExecutingInputIndex);
    if (index < plan.Inputs.size() && plan.Inputs[index].EndFrame() < frameNumber) ++index;
    if (index >= plan.Inputs.size() || plan.Inputs[index].DurationInFrames == 0) return position;
    const CharacterBotRecoveryInputInfo& input = plan.Inputs[index];
    FixedVector2 step = input.CalculatedPositions.Velocity() / input.DurationInFrames;
    return position + step * (frameNumber - frame.Number);
}

// The tick on which the attack reaches the character, or 0.
int32_t PredictHit(Frame& frame, const Attack& attack, Character& character, int32_t ticksAhead) {
    const Character* attacker = frame.GetCharacter(attack.Fields.Source);
    const AttackData* data = attack.Fields.AttackData();
    if (!attacker || !data) return 0;
    const FixedVector2 ownPosition = character.Transform2D.Position;
    FixedVector2 position = attack.Transform2D.Position, velocity = attack.AttackBoxData.Velocity;
    int32_t hitFrame = 0;
    for (int32_t i = 1; i <= ticksAhead && hitFrame == 0; ++i) {
        if (i + attack.Fields.FramesAlive > data->GetMaximumDuration()) break;
        AttackBoxData box = data->GetAttackBoxData(i + attack.Fields.FramesAlive);
        bool hasFlown = attack.Fields.InitialVelocityDone || i > 1;
        velocity = PredictVelocityFrame(frame, attack, *attacker, box, velocity, false, hasFlown);
        position += velocity * frame.DeltaTime();
        character.Transform2D.Position = GetPositionAtFrame(frame, character, frame.Number + i);
        if (CheckIfHitCharacter(character, attack, position)) hitFrame = frame.Number + i;
        character.Transform2D.Position = ownPosition;
    }
    return hitFrame;
}

bool IsHostile(const Frame& frame, const Attack& attack, const Character& character) {
    const AttackData* data = attack.Fields.AttackData();
    const Character* source = frame.GetCharacter(attack.Fields.Source);
    return data && source && !data->IsHeal() && !data->IsHealArea() && source->Fields.TeamId != character.Fields.TeamId;
}

}  // namespace

PredictedHit PredictProjectileHit(Frame& frame, Character& character, int32_t ticksAhead, Fixed radius) {
    ticksAhead += GetReactionStartupFrames(character);
    const SimShapeConfig circle = SimShapeConfig::Circle(radius);
    for (const Attack& attack : frame.GetAllAttacks()) {
        if (!attack.DynamicBody.IsActive() || !IsHostile(frame, attack, character)) continue;
        if (!SimPhysics2D::Overlap(
                character.Transform2D.Position, circle, attack.Transform2D.Position, attack.DynamicBody.Shape))
            continue;
        if (int32_t hitFrame = PredictHit(frame, attack, character, ticksAhead)) return {hitFrame, &attack};
    }
    return {};
}

const Character* FindCloseAttacker(const Frame& frame, const Character& character, Fixed range) {
    for (EntityRefCharacter ref : frame.Global().GameState.Teams[size_t(character.Fields.TeamId)].Opponents) {
        const Character* opponent = frame.GetCharacter(ref);
        if (!opponent || opponent->CharacterInfo.GeneralInfo.IsDead) continue;
        if (FixedVector2::Distance(opponent->Transform2D.Position, character.Transform2D.Position) > range) continue;
        const CharacterStateData* state = opponent->CharacterState.CurrentState();
        if (!state) continue;
        bool isAboutTo = state->StateType == CharacterStateType::SpecialAttackHold ||
                         state->StateType == CharacterStateType::SpecialAttackCharge;
        const AttackData* attack = state->AttackData.Instance();
        if (isAboutTo || (attack && attack->General.IsAttackState())) return opponent;
    }
    return nullptr;
}

int32_t GetReactionStartupFrames(const Character& bot) {
    if (const CharacterBotAttackAction* counter =
            bot.CharacterInfo.CharacterBotInfo.CombatInfo.DodgeInfo.ActionToBeExecuted())
        return counter->GetStartupFrames();
    const CharacterBotRecoveryActionDodge* dodge =
        GetBotData(bot).CombatData.TriggeredData.DodgeConfig.GetCorrectConfig(bot.CollisionInfo.below);
    return dodge ? dodge->GetStartupFrames() : 0;
}

}  // namespace vorlan::sim
