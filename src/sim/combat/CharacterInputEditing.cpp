/*
 * Rewrites the input of one tick to fit what the character's state allows. EditInput runs its
 * steps one after the other on the same Input, so each sees what the earlier ones have left: first
 * the aim and platforms, then locks and stuns, then ledges, and last the queues. Presses that come
 * too early move into QueueInputInfo.QueuedInput and are pressed again in a later tick. RawInput
 * must hold the unedited input before the first step.
 */
#include "sim/combat/CharacterInputEditing.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStatus.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan::sim {

static void Release(SimButton& button) { button = SimButton(false); }
static void Press(SimButton& button) { button = SimButton(true); }

// Its first tick may still turn him round.
static bool BeginsAttack(const Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state || character.CharacterState.FramesAlive != 1) return false;
    return state->StateType == CharacterStateType::NormalAttack || state->StateType == CharacterStateType::Grab ||
           state->IsSpecialAttack();
}

// An attack that had to wait turns to where it was asked for, even if the stick has been let go since.
static void TurnToAim(const Character& character, Input& input) {
    const Fixed aim = character.CharacterInfo.QueueInputInfo.QueuedInput.Directional.X;
    // An aim of 0 names no side, so the stick stays as it is.
    if (aim != 0 && BeginsAttack(character)) input.Directional.X = aim;
}

// Down leads through a platform. But at first the stick may belong to a blow, and whoever strikes stays where he is. If it
// is up again before that is clear, it didn't.
static void MindPlatform(const Frame& frame, const Character& character, Input& input) {
    const CollisionInfo& collision = character.CollisionInfo;
    if (!collision.below || collision.verticalLayer != SimLayer::Platform) return;
    constexpr Fixed Moment = 0.05_fp;  // seconds
    const CharacterInfo& info = character.CharacterInfo;
    const CharacterHeavyAttackInfo& flick = info.HeavyAttackInfo;  // until the last tick. Bots have none
    const bool isPlayer = !info.CharacterBotInfo.IsBot, wasDown = flick.lastInput.Y == -1;
    // An attack counts whether it is pressed in this tick, already asked for or in its first tick,
    // so Down is held back through the whole handover from button to state.
    const bool strikes = info.RawInput.HasAttack() || AsksForAttack(character) || BeginsAttack(character);
    if (input.Directional.Y == -1) {
        // Adds the current tick to the time held so far. With ticks of 0.02 s, a YTime of 0.02
        // gives 0.04 and Down waits; a YTime of 0.04 gives 0.06 and Down goes through.
        const bool isFresh = !wasDown || flick.YTime + frame.DeltaTime() < Moment;
        // Bots have no flick times, so for them only an attack holds Down back.
        if (strikes || (isPlayer && isFresh)) input.Directional.Y = 0;
    } else if (isPlayer && wasDown && flick.YTime < Moment && !strikes && !info.IsInPrimary()) {
        // Makes up for a short tap: Down was held back while the stick was down, and is handed on
        // now that it is up without a blow. The current tick isn't added to YTime here, as the
        // stick is no longer down in it.
        input.Directional.Y = -1;
    }
}

static void UpdateInputWhenLocked(Character& character, Input& input) {
    const CharacterInputLockStateInfo& lock = character.CharacterInfo.InputLockStateInfo;
    // The lock is measured in frames of the current state, so without a state there is nothing to
    // measure and nothing is locked.
    if (!character.CharacterState.CurrentState() || !lock.IsActive(character.CharacterState.FramesAlive)) return;
    if (lock.NormalAttackInput) Release(input.NormalAttack);
    if (lock.HeavyAttackInput) Release(input.HeavyAttack);
    if (lock.SpecialAttackInput) Release(input.SpecialAttack);
    if (lock.JumpInput) Release(input.Jump);
    if (lock.DefendInput) Release(input.Defend);
    if (lock.GrabInput) Release(input.Grab);
    // The stick is spared while the character may still turn in the air.
    if (lock.DirectionalInput && !CanChangeFaceDirAir(character)) input.Directional = {0, 0};
}

static void UpdateInputWithStunnedInfo(const Character& character, Input& input) {
    if (character.CharacterInfo.StunnedInfo.IsShieldStunned()) {
        Press(input.Defend);  // the shield stays up
        input.Directional = {0, 0};
    }
    // Comes after the shield stun on purpose: if both apply, this releases the Defend pressed
    // above.
    if (!character.CharacterInfo.StunnedInfo.IsStunned()) return;
    input.Directional = {0, 0};
    for (SimButton* button :
        {&input.NormalAttack, &input.HeavyAttack, &input.SpecialAttack, &input.Jump, &input.Defend, &input.Grab})
        Release(*button);
}

// Whoever climbs has pressed one of them for that, and means nothing else until he presses anew.
static void RestAfterLedge(const Character& character, Input& input) {
    if (!IsClimbing(character)) return;
    // A button held for at least as long as the climb has lasted went down before it or with it.
    // On frame 5 of the climb, one held for 7 frames is released and one held for 3 stays.
    for (SimButton* button : {&input.NormalAttack, &input.SpecialAttack, &input.Defend})
        if (button->frameCurrent - button->frameDown >= character.CharacterState.FramesAlive) Release(*button);
}

// On a ledge every input is a jump off it.
static void UpdateInputWithMigrationInfo(const Character& character, Input& input) {
    if (!CheckCharacterState(character, CharacterStateType::Hang)) return;
    // Stuns and locks have been applied by now, so a stunned character, left without stick and
    // buttons, doesn't jump off.
    const bool any = input.Directional != FixedVector2{0, 0} || input.NormalAttack.IsDown() ||
                     input.SpecialAttack.IsDown() || input.Defend.IsDown() || input.Jump.IsDown();
    if (!any) return;
    Press(input.Jump);
    input.Directional = {0, 0};
    Release(input.NormalAttack);
    Release(input.SpecialAttack);
    Release(input.Defend);
}

// Whether the running attack may be broken off by an air dodge.
static bool CanAirDodgeCancel(const Character& character) {
    const CharacterQueueInputInfo& queue = character.CharacterInfo.QueueInputInfo;
    const CharacterState& state = character.CharacterState;
    // Zero means that no attack has set the frames yet, or that the queue has been cleared since.
    if (queue.fastAirDodgeFrame == 0 || queue.slowAirDodgeFrame == 0) return false;
    // The caller has made sure that there is a state.
    const AirDodgeInfo& window = state.CurrentState()->AirDodge;
    if (window.Enabled && window.FrameData.Execute(state.FramesAlive)) return true;
    const bool hasHit = state.HittedEntities.attackHitEnemy;
    // The frame itself is still too early: with 25 and 30, the dodge is open from frame 26 after a
    // hit and from 31 without one.
    return state.FramesAlive > (hasHit ? queue.fastAirDodgeFrame : queue.slowAirDodgeFrame);
}

static void QueueAirDodge(Character& character, Input& input) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state || !state->AttackData.Instance()) return;
    // One flag serves both this queue and the landing queue, so a dodge that is still waiting when
    // the character lands can be played back there.
    Bool32& queued = character.CharacterInfo.QueueInputInfo.QueuedInput.Defend;
    const bool allowed = CanAirDodgeCancel(character);
    // A waiting dodge is pressed in the first tick that allows it, even if the button has long
    // been let go. If nothing waits and the dodge is allowed, Defend passes untouched.
    if (queued && allowed) {
        Press(input.Defend);
        queued = false;
    } else if (queued || (input.Defend.IsDown() && !allowed)) {
        Release(input.Defend);
        queued = true;
    }
}

static void QueueAction(Bool32& queued, SimButton& button) {
    // A button that is up leaves the flag alone, so an earlier press goes on waiting.
    if (!button.IsDown()) return;
    queued = true;
    Release(button);
}

static void ExecuteQueuedAction(Bool32& queued, SimButton& button) {
    if (!queued) return;
    // Cleared first, so that one early press is played back once.
    queued = false;
    Press(button);
}

// Presses during the landing lag are played back after it, unless a fresh one comes first.
static void QueueLandLagActions(const Frame& frame, Character& character, Input& input) {
    if (!CheckCharacterState(character, CharacterStateType::Land)) return;
    CharacterInfo& info = character.CharacterInfo;
    CharacterInput& queue = info.QueueInputInfo.QueuedInput;
    // Storing and playing back share this list, so what one puts away the other can find.
    auto forEachButton = [&](auto&& action) {
        action(queue.Defend, input.Defend);
        action(queue.Grab, input.Grab);
        action(queue.NormalAttack, input.NormalAttack);
        action(queue.HeavyAttack, input.HeavyAttack);
        action(queue.SpecialAttack, input.SpecialAttack);
        action(queue.Jump, input.Jump);
    };
    const int lag = character.Fields.CharacterData()->Lag.LandBase + info.LagInfo.Land;
    const int ticks = character.CharacterState.FramesAlive;
    // Plays the queue back on the last frame but one count of the animation even if the lag is
    // longer: with a lag of 12 and 10 frames, that is tick 9.
    const bool isLast = ticks == GetAnimationLengthInFrames(frame, character) - 1;  // and forgets what still waits
    if (ticks <= lag && !isLast) {
        // Drops a request already made as well, or it could start an action in the middle of the
        // lag.
        info.RequestAnimState = RequestAnimState::None;
        input.Directional = {0, 0};
        forEachButton(QueueAction);
        return;
    }
    const bool freshPress = input.Defend.WasPressed() || input.Grab.WasPressed() || input.NormalAttack.WasPressed() ||
                            input.SpecialAttack.WasPressed() || input.Jump.WasPressed();
    // Resets the whole struct, with the aim and the dodge frames as well as the buttons.
    if (freshPress) info.QueueInputInfo = {};
    else forEachButton(ExecuteQueuedAction);
}

void EditInput(const Frame& frame, Character& character, Input& input) {
    TurnToAim(character, input);
    MindPlatform(frame, character, input);
    UpdateInputWhenLocked(character, input);
    UpdateInputWithStunnedInfo(character, input);
    UpdateInputWithMigrationInfo(character, input);
    RestAfterLedge(character, input);
    // The queues come last, so a press taken away by a lock or a stun isn't kept for later.
    QueueAirDodge(character, input);
    QueueLandLagActions(frame, character, input);
}

}  // namespace vorlan::sim
