/*
 * Takes one character through a tick: counters, the windows of its state, input, the state's own
 * actions, movement, effects, animator, and modifiers last. FramesAlive is the clock that most of
 * these steps share; it moves once, at the start, so they agree on the frame. The windows found
 * early are kept in CharacterInfo for the steps that follow. A transformation may swap the
 * character halfway, and the rest of the tick then runs on the new one. EndGamePositionUpdate is a
 * shorter tick for the time after the match.
 */
#include "sim/combat/CharacterUpdate.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterModifiers.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/Holds.h"
#include "sim/character/StateActions.h"
#include "sim/character/StateEffects.h"
#include "sim/character/Transformation.h"
#include "sim/combat/CharacterActions.h"
#include "sim/combat/CharacterAttack.h"
#include "sim/combat/CharacterInputEditing.h"
#include "sim/combat/CharacterStateChanges.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/FixedMath.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

#include <vector>

namespace vorlan::sim {

// Stops at 0, so a counter that has run out stays there.
static void CountDown(int32_t& frames) {
    if (frames > 0) frames -= 1;
}

static void UpdateShield(const Frame& frame, Character& character) {
    const PlayerAttributesConfiguration& config = *frame.RuntimeConfig().AttributesConfiguration();
    const ShieldCharacterData& shield = character.Fields.CharacterData()->Shield;
    const PlayerDefenceAttributes& points = character.CharacterInfo.Attributes.Defence;
    Fixed& amount = character.CharacterInfo.GeneralInfo.ShieldAmount;

    // In the tutorial, blocking costs nothing, and the shield even recovers while it is held up.
    const bool fades = IsBlocking(character) && !frame.RuntimeConfig().GameConfig.TutorialEnabled();
    if (fades)
        amount -= config.Defence.ShieldFade.Calculate(shield.FadePerSecond, points.ShieldFade, config.MaxPoints) *
                  frame.DeltaTime();
    else
        amount +=
            config.Defence.ShieldRecovery.Calculate(shield.RecoveryPerSecond, points.ShieldRecovery, config.MaxPoints) *
            frame.DeltaTime();
    const Fixed strength =
        config.Defence.ShieldStrength.Calculate(shield.Strength, points.ShieldStrength, config.MaxPoints);
    // Keeps the amount between empty and full: 99.8 plus 0.5 with a strength of 100 gives 100. It
    // also lowers an amount that is above the present strength.
    amount = FixedMath::Clamp(amount, 0, strength);
}

// Damage, or healing when negative, that no hit brought. Healing ends at 0 %.
static void ChangePercentage(Frame& frame, Character& character, Fixed value) {
    CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
    const bool isHeal = value < 0;
    // Healing can't take away more than there is: -8 at a total of 5 becomes -5 and leaves 0. The
    // event carries the limited value as well.
    if (isHeal) value = -FixedMath::Min(FixedMath::Abs(value), FixedMath::Abs(info.TotalDamage));
    info.TotalDamage += value;
    info.TotalDamageRecieved += value;
    frame.Events.CharacterPercentageChange(character.EntityRef(), value, {0, 0}, 0, isHeal, false);
}

static void UpdateCharacterInfoValues(Frame& frame, Character& character) {
    CharacterInfo& info = character.CharacterInfo;
    // Moves first, so that windows, movement and state modifiers later in this tick all read the
    // same new frame.
    character.CharacterState.FramesAlive += 1;
    CountDown(info.StunnedInfo.StunnedFrames);
    CountDown(info.StunnedInfo.ShieldStunnedFrames);
    // Counts ticks in one unbroken hold. A single tick without it starts again from 0.
    info.GrabInfo.GrabbedFrames = IsGrabbed(character) ? info.GrabInfo.GrabbedFrames + 1 : 0;
    info.AbsorbInfo.CurrentFrames = IsAbsorbed(character) ? info.AbsorbInfo.CurrentFrames + 1 : 0;
    character.CollisionInfo.edgeGrabTimer += frame.DeltaTime();
    // Goes on below zero, unlike the frame counters, so its end can't be found by comparing with 0
    // exactly.
    info.GeneralInfo.InvurnableCooldown -= frame.DeltaTime();
    if (info.SpecialAbilityInfo.Enabled)
        IncrementValue(frame, character, CharacterSpecialAbilityTypes::TimeInSeconds, frame.DeltaTime());
    UpdateShield(frame, character);
    if (CheckCharacterState(character, CharacterStateType::SpecialAttackCharge)) info.FramesCharging += 1;
    // The source of the protection is forgotten on the very tick when its last frame is used up,
    // when 1 becomes 0.
    if (info.GeneralInfo.InvurnableFrames >= 1) {
        info.GeneralInfo.InvurnableFrames -= 1;
        if (info.GeneralInfo.InvurnableFrames == 0) info.GeneralInfo.InvurnableFromState = CharacterStateType::None;
    }
    const CharacterModifier& modifier = character.CharacterModifierInfo.ActiveModifier;
    // The flat value counts in full on each tick that it is active, which is why OnStateChange
    // puts it back after its merge.
    if (modifier.Damage.Active) ChangePercentage(frame, character, modifier.Damage.GetValue());
    if (modifier.DamagePerSecond.Active)
        ChangePercentage(frame, character, modifier.DamagePerSecond.GetValue() / frame.SimulationRate());
}

// Keeps the window that is running, else takes the first one that holds on this frame of the state.
template <class Window>
static void FindWindow(const std::vector<Window>& windows, int32_t framesAlive, Window& current) {
    // An empty list falls through to the reset, so a state without such windows doesn't inherit
    // one from the state before.
    if (!windows.empty() && current.IsFullyActive(framesAlive)) return;
    current = {};
    for (const Window& window : windows) {
        // The list order decides between overlapping windows. With 1 to 10 before 5 to 20, frame 7
        // belongs to the first, and the second takes over when that one has ended.
        if (!window.FrameData.Execute(framesAlive)) continue;
        current = window;
        current.Active = true;
        return;
    }
}

// Whoever has used up what may carry him through the air still strikes, and falls.
static bool IsCarried(const Character& character, const CharacterStateData& state) {
    const CharacterData& data = *character.Fields.CharacterData();
    // 0 left still carries him; only a negative amount does not.
    return data.AmountAirStateExecutionLeft(character, state.General.AirExecutionType) >= 0;
}

static void FindMovement(const CharacterStateData& state, Character& character) {
    const int32_t framesAlive = character.CharacterState.FramesAlive;
    CharacterMovementStateInfo& current = character.CharacterInfo.MovementStateInfo;
    if (state.Movement.empty() || !IsCarried(character, state)) {
        // Cleared on each tick, so a movement that was running stops as soon as the state may no
        // longer carry him.
        current = {};
    } else if (!current.IsFullyActive(framesAlive)) {
        const bool isJump =
            state.StateType == CharacterStateType::Jump || state.StateType == CharacterStateType::JumpAir;
        // A jump takes its first movement whatever the frame is, so it has to be marked active by
        // hand. The check for an empty list above is what allows front().
        current = isJump ? state.Movement.front() : state.GetMovement(framesAlive);
        if (isJump) current.Active = true;  // its end is the take-off
    }
}

static void FindWindows(Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    // Without a state, the windows found earlier stay as they are.
    if (!state) return;
    const int32_t framesAlive = character.CharacterState.FramesAlive;
    CharacterInfo& info = character.CharacterInfo;
    FindMovement(*state, character);
    FindWindow(state->InputLock, framesAlive, info.InputLockStateInfo);
    FindWindow(state->Intangible, framesAlive, info.IntangibleStateInfo);
    FindWindow(state->Rotation, framesAlive, info.RotationStateInfo);
    FindWindow(state->KnockbackResistance, framesAlive, info.KnockbackResistanceStateInfo);
}

static Input TakeInput(Frame& frame, Character& character) {
    CharacterInfo& info = character.CharacterInfo;
    Input input = GetRealPlayerInput(frame, character);
    if (info.DestroyOnFrame > 0) input = {};  // the one it turned into has the player's buttons now
    // Counts only when a bot plays in a player's place. Bots that never had a player stay at 0.
    const bool replaced = !character.Fields.Player.IsNone() && info.CharacterBotInfo.IsBot;
    info.GeneralInfo.FramesInputReplacedByServer = replaced ? info.GeneralInfo.FramesInputReplacedByServer + 1 : 0;
    // The buttons as they came in, before EditInput changes them. LastFrameInput gets the edited
    // ones at the end of the tick.
    info.RawInput = CharacterInput::FromInput(input);
    return input;
}

// What the state does by itself on this frame. Returns who goes on from here: a transformation makes another one.
static Character& RunStateActions(Frame& frame, Character& character, const Input& input) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state) return character;
    CheckAndCreateAttack(frame, character, input);
    CheckAndTeleport(frame, state->Teleport, character);
    // Comes last, so the attack and the teleport still belong to the character that was in this
    // state.
    Character* transformed = CheckAndExecuteTransformation(frame, state->Transformation, character);
    return transformed ? *transformed : character;
}

static void UpdateEffects(Frame& frame, Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state) return;
    const CharacterEffectData& cooldown = character.Fields.CharacterData()->Effects.Cooldown;
    // Read once, so that starting and ending below follow the same answer even if an effect
    // changes the flag.
    const bool isOnCooldown = character.CharacterState.IsOnCooldown;
    // During a cooldown its own effect starts instead of those of the state. Effects of the state
    // are still ended, since some may have begun before the cooldown.
    if (isOnCooldown) ExecuteEffectThatNeedsExecuting(frame, character, cooldown);
    else ExecuteEffectsThatNeedsExecuting(frame, character);
    ExecuteEffectsThatNeedsExiting(frame, character);
    if (isOnCooldown) ExecuteEffectThatNeedsExiting(frame, character, cooldown);
}

static void UpdateCurrentStateToLast(Character& character) {
    // Without a current state the old id stays, and the next comparison is made against that.
    if (const CustomAnimatorState* state = GetCurrentAnimatorState(character))
        character.CharacterState.LastStateId = state->id;
}

// Modifiers of the state for the character itself, its allies and its enemies.
static void ActivateCharacterStateModifiers(Frame& frame, Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state || character.CharacterState.IsOnCooldown) return;
    const int32_t framesAlive = character.CharacterState.FramesAlive;
    // True on one exact frame of the state, so a modifier is given once and not on each tick of
    // its window.
    auto begins = [&](const CharacterStateModifiers& modifiers) {
        return modifiers.Modifier.Enabled && modifiers.FrameData.ExecuteExact(framesAlive);
    };
    if (begins(state->OnSelfModifier)) Process(frame, state->OnSelfModifier, character);
    if (begins(state->OnAlliesModifier))
        for (Character& other : frame.GetAllCharacters())
            if (&other != &character && other.Fields.TeamId == character.Fields.TeamId)
                Process(frame, state->OnAlliesModifier, other);
    if (begins(state->OnEnemiesModifier))
        for (Character& other : frame.GetAllCharacters())
            if (other.Fields.TeamId != character.Fields.TeamId) Process(frame, state->OnEnemiesModifier, other);
}

void UpdateCharacter(Frame& frame, Character& updated) {
    // Whoever is out or waiting to return stands still: no counter moves and no modifier runs
    // down.
    if (updated.CharacterInfo.GeneralInfo.IsGameOver || updated.CharacterInfo.RespawnInfo.IsRespawning) return;
    UpdateCharacterInfoValues(frame, updated);
    FindWindows(updated);
    Input input = TakeInput(frame, updated);
    EditInput(frame, updated, input);
    // From here on only the returned character may be used. After a transformation it is the new
    // one, while the counters and windows above were updated on the old one.
    Character& character = RunStateActions(frame, updated, input);

    ExecuteAbsorbLogic(frame, character);
    ExecuteGrabLogic(frame, character);
    ExecuteInputAndMovement(frame, input, character);
    // Fetched after the transformation, because the new character may have other data.
    const CharacterData& data = *character.Fields.CharacterData();
    data.Update(frame, character);

    // The state is asked for again, since the character may be another one than at the start of
    // the tick.
    if (character.CharacterState.CurrentState() && !character.CharacterState.IsOnCooldown)
        CheckAndCreateCreature(frame, character.CharacterState.CurrentState()->Creature, character);
    UpdateEffects(frame, character);
    UpdateAnimatorValues(input, character);
    // Stored only now, so that the steps above still find the buttons of the previous tick there.
    character.CharacterInfo.LastFrameInput = CharacterInput::FromInput(input);
    // The next tick's comparison starts from this id, so what the animator does from here on shows
    // up as a change.
    UpdateCurrentStateToLast(character);

    ActivateCharacterStateModifiers(frame, character);
    // Modifiers on their last frame are handled before the frames are counted down. The other way
    // round, they would be picked a tick early.
    ExecuteAllModifiers(frame, character, [](const CharacterModifier& modifier) { return modifier.LastFrameAlive(); });
    SubtractModifiersFramesAlive(character);
    data.LateUpdate(frame, character);
}

// Counters, windows, movement and modifiers are left out. The collision values are set by hand on
// each tick, so the animator finds everybody on the ground and facing the same way.
void EndGamePositionUpdate(Frame& frame) {
    for (Character& character : frame.GetAllCharacters()) {
        character.CollisionInfo.faceDir = 1;
        character.CollisionInfo.below = true;
        character.CollisionInfo.back = false;
        character.CharacterState.Chained = 0;
        // BeginTick no longer runs after the match, so a freeze left from the last hit has to be
        // lifted here.
        character.CustomAnimator.freeze = false;
        NotifyOthersIfStateChanged(frame, character);
        UpdateEffects(frame, character);
        // Empty input, so buttons still held can't start anything.
        UpdateAnimatorValues(Input{}, character);
        UpdateCurrentStateToLast(character);
    }
}

}  // namespace vorlan::sim
