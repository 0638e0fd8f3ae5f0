/*
 * Detects that a character's animator has come to a new state since the last tick and passes the
 * news on. NotifyOthersIfStateChanged compares the animator with the values kept from the tick
 * before, keeps the new ones and raises the signal. OnStateChange answers it by ending what
 * belonged to the old state and sending the event. LastStateId is still the old id on that path:
 * the character's update overwrites it later in the tick, so the comparison must come first.
 */
#include "sim/combat/CharacterStateChanges.h"

#include "base/Log.h"
#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterModifiers.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/StateEffects.h"
#include "sim/combat/CharacterSystem.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"

namespace vorlan::sim {

// The state that the character has come to since its last tick, or none. Starting the same state again counts.
static const CustomAnimatorState* FindStateChange(const Character& character) {
    const CustomAnimator& animator = character.CustomAnimator;
    const AnimatorValues& before = character.CharacterState.AnimatorValuesLastFrame;
    const CustomAnimatorState* current = GetCurrentAnimatorState(character);
    const CustomAnimatorState* last = GetAnimatorState(character, character.CharacterState.LastStateId);
    if (current != last) return current;

    // With the state unchanged, only the clock can show a new start: 0.8 after 0.3 is the same
    // run, 0.1 after 0.8 is another one.
    const bool atStart = animator.normliased_time == 0 || animator.normliased_time < before.NormalisedTime;
    if (animator.transition_duration == 0 && atStart) return current;
    // The same transition begun again: both clocks have dropped below the values kept from the
    // last tick. The state it leads to is then reported.
    const bool transitionRestarted = before.TransitionDuration > 0 && animator.time < before.Time &&
                                     animator.transition_time < before.TransitionTime;
    return transitionRestarted ? GetAnimatorState(character, animator.to_state_id) : nullptr;
}

static void LogStateChange(const Frame& frame, const Character& character, const CustomAnimatorState& to) {
    const int32_t lastId = character.CharacterState.LastStateId;
    const CustomAnimatorState* from = GetAnimatorState(character, lastId);
    LogInfo("Player: {0}, StateChange {1} on from: {2} to: {3} ({4})", character.Fields.Player.Seat(), frame.Number,
        from ? from->name + " (" + std::to_string(lastId) + ")" : "null", to.name, to.id);
}

static void RememberAnimator(Character& character) {
    const CustomAnimator& animator = character.CustomAnimator;
    character.CharacterState.AnimatorValuesLastFrame = {.Time = animator.time,
        .TransitionTime = animator.transition_time,
        .TransitionDuration = animator.transition_duration,
        .NormalisedTime = animator.normliased_time};
}

// Takes over the clock values as well as the id. With the id alone, a clock lower than the old
// kept one would still count as a new start.
void PassOverStateChanges(Character& character) {
    RememberAnimator(character);
    character.CharacterState.LastStateId = character.CustomAnimator.current_state_id;
}

void NotifyOthersIfStateChanged(Frame& frame, Character& character) {
    const CharacterInfo& info = character.CharacterInfo;
    const bool isAway = info.GeneralInfo.IsGameOver || info.RespawnInfo.IsRespawning;
    // In the game-over phase those who are out go on, so that EndGamePositionUpdate can report
    // their changes too.
    if (isAway && frame.Global().GameState.Phase != GamePhase::GameOver) return;

    const CustomAnimatorState* to = FindStateChange(character);
    // Must follow the comparison, which reads what this overwrites, and must run without a change
    // too, or the next tick would compare with stale values.
    RememberAnimator(character);
    if (!to) return;
    if (info.GeneralInfo.Debug) LogStateChange(frame, character, *to);

    const CharacterStateManager& states = *character.Fields.CharacterData()->StateManager.Instance();
    const int32_t fromId = character.CharacterState.LastStateId;
    frame.Signals.OnStateChange(CharacterStateChange{.Character = character.EntityRef(),
        .FromState = {fromId, states.GetStateData(character, fromId)},
        .ToState = {to->id, states.GetStateData(character, to->id)}});
}

void CharacterSystem::OnStateChange(Frame& frame, CharacterStateChange stateChange) {
    Character* character = frame.GetCharacter(stateChange.Character);
    if (!character) return;
    const CharacterStateManager& states = *character->Fields.CharacterData()->StateManager.Instance();
    states.OnBeforeStateChange(frame, *character, stateChange);
    states.OnStateChange(frame, *character, stateChange);
    // Stopping comes before clearing, while the list still names the effects that the old state
    // started.
    StopExecutedEffects(frame, *character);
    character->CharacterState.ClearExecutedEffects();

    // Damage that lasts one tick is due in this tick's update. The merge must neither drop nor repeat it.
    CharacterModifier& active = character->CharacterModifierInfo.ActiveModifier;
    // Held by value, since the merge may rewrite the active modifier. UpdateCharacterInfoValues
    // applies the restored damage later in the tick.
    const CharacterModifierFlatValue damage = active.Damage;
    ExecuteAllModifiers(
        frame, *character, [](const CharacterModifier& modifier) { return bool(modifier.DestroyOnStateChange); });
    active.Damage = damage;

    frame.Events.CharacterStateChange(stateChange.Character, stateChange);
}

}  // namespace vorlan::sim
