/*
 * Tells for each recovery move which input starts it, which state shows that it was done and how
 * far it would carry the bot. Jumps, dodges and states without scripted movement are predicted in
 * a single call through Predict; scripted ones are played through tick by tick. CalculateVelocity
 * returns the way covered and replaces the velocity it was given with that at the end, so moves
 * can be chained by passing the same variable on. The bot itself stays as it is.
 */
#include "sim/bots/CharacterBotRecoveryAction.h"

#include "sim/bots/BotCombatConfiguration.h"
#include "sim/character/CharacterController.h"
#include "sim/character/CharacterData.h"
#include "sim/character/StateActions.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan::sim {

// The velocity before the move is still an argument while `last` is handed over for the one after
// it, hence two variables. As `last` starts with the old value, a prediction that doesn't write to
// it leaves the caller's velocity unchanged.
static FixedVector2 Predict(const Frame& frame, const Character& bot, const CharacterBotRecoveryAction& action,
    int direction, bool jump, FixedVector2& velocity) {
    FixedVector2 last = velocity;
    FixedVector2 way = CharacterController::PredictVelocity(
        frame, bot, action.GetInput(direction), {direction, 0}, velocity, jump, action.GetDurationInFrames(), last);
    velocity = last;
    return way;
}

const CharacterBotRecoveryAction* CharacterEdgeGuardingInfo::EdgeGuardAction() const {
    return EdgeGuardAction_.Asset();
}

const CharacterBotRecoveryActionDodge* CharacterBotCombatDodgeData::GetCorrectConfig(bool grounded) const {
    return grounded ? DodgeConfig.Instance() : AirDodgeConfig.Instance();
}

// The numeric value of a type is its index, so `left` needs a place for each type that is asked
// for. The counts are read once; from then on a plan lowers them with Use, which leaves the
// character alone and doesn't stop at 0, so ask Left first.
AirStateExecutionsLeft::AirStateExecutionsLeft(const Character& character) {
    for (size_t type = 0; type < left.size(); ++type)
        left[type] =
            character.Fields.CharacterData()->AmountAirStateExecutionLeft(character, AirStateExecutionType(type));
}

int32_t CharacterBotRecoveryAction::GetDurationInFrames() const {
    const CharacterStateData* state = LinkedState.Instance();
    // Without a linked state the move lasts 0 frames.
    return state ? state->AnimationData.frameCount : 0;
}

Input CharacterBotRecoveryActionJump::GetInput(int) const {
    Input input{};
    input.Jump = true;
    return input;
}

// Adds the drift to the side. The prediction uses GetInput instead and gets the direction as an
// argument of its own.
Input CharacterBotRecoveryActionJump::GetPlannedInput(int direction) const {
    Input input = GetInput(direction);
    input.Directional.X = direction;
    return input;
}

CharacterStateType CharacterBotRecoveryActionJump::GetFinishedState() const { return CharacterStateType::JumpAir; }

FixedVector2 CharacterBotRecoveryActionJump::CalculateVelocity(
    Frame& frame, const Character& bot, int direction, FixedVector2& velocity) const {
    // The `true` marks a jump; dodges and other states pass `false`.
    return Predict(frame, bot, *this, direction, true, velocity);
}

Input CharacterBotRecoveryActionDodge::GetInput(int direction) const {
    Input input{};
    input.Defend = true;
    // Slanting upwards: to the left this is {-1, 1}.
    input.Directional = {direction, 1};
    return input;
}

CharacterStateType CharacterBotRecoveryActionDodge::GetFinishedState() const { return CharacterStateType::DodgeAir; }

int32_t CharacterBotRecoveryActionDodge::GetStartupFrames() const {
    const CharacterStateData* state = LinkedState.Instance();
    return state ? int(state->Invurnable.frameData.StartFrame) : 0;
}

FixedVector2 CharacterBotRecoveryActionDodge::CalculateVelocity(
    Frame& frame, const Character& bot, int direction, FixedVector2& velocity) const {
    return Predict(frame, bot, *this, direction, false, velocity);
}

Input CharacterBotRecoveryActionState::GetInput(int direction) const {
    Input input = ToTrigger.ToInput();
    // The direction replaces the authored X only where there is one. An authored 1 becomes -1 to
    // the left, while a purely vertical input stays vertical, as a sideways stick would make it
    // another input.
    if (input.Directional.X != 0) input.Directional.X = direction;
    return input;
}

CharacterStateType CharacterBotRecoveryActionState::GetFinishedState() const {
    const CharacterStateData* state = LinkedState.Instance();
    return state ? state->StateType : CharacterStateType::None;
}

AirStateExecutionType CharacterBotRecoveryActionState::GetAirStateExecutionType() const {
    const CharacterStateData* state = LinkedState.Instance();
    return state ? state->General.AirExecutionType : AirStateExecutionType::None;
}

// Scripted movement is played through on a copy of the character.
FixedVector2 CharacterBotRecoveryActionState::CalculateVelocity(
    Frame& frame, const Character& bot, int direction, FixedVector2& velocity) const {
    const CharacterStateData* state = LinkedState.Instance();
    // Without a script the state is predicted like a dodge.
    if (!state || !state->HasMovement()) return Predict(frame, bot, *this, direction, false, velocity);
    Character copy = bot;
    FixedVector2 way{};
    for (int32_t i = 0; i < GetDurationInFrames(); ++i) {
        // Has to be set before the call below, which gets the character and not the movement of
        // this tick.
        copy.CharacterInfo.MovementStateInfo = state->GetMovement(i);
        velocity = GetStateVelocity(frame, copy, GetInput(direction), velocity, direction);
        // The result is both what counts for the way and what the next tick starts from; after the
        // last tick it is what the caller gets back.
        velocity = CharacterController::PredictMove(frame, velocity);
        // Speed times the length of a tick: if a tick were 1/60 second, 6 units a second over 30
        // ticks would make 3 units.
        way += velocity * frame.DeltaTime();
    }
    return way;
}

}  // namespace vorlan::sim
