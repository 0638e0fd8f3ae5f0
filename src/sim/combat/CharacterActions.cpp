/*
 * Turns one tick of input into the state a character asks for next. ExecuteInputAndMovement calls
 * the handlers in a fixed order, and most of them write RequestAnimState only while it is None, so
 * the earliest claim wins. Held specials, blocking and dodging follow rules of their own and may
 * replace a request. Presses that had to wait, and the stick that came with them, are kept in
 * QueuedInput and read again on later ticks.
 */
#include "sim/combat/CharacterActions.h"

#include "sim/character/CharacterController.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterSpecialAbility.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/Holds.h"
#include "sim/combat/CharacterAttack.h"
#include "sim/combat/Items.h"
#include "sim/combat/Shields.h"
#include "sim/frame/PlayerInput.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/ItemSpec.h"

#include <utility>

namespace vorlan::sim {

// A request can outlast the tick that made it, as Block does until LowerShield clears it, so being
// the first handler to run is no proof that nothing is asked for yet.
static bool IsFree(const Character& character) {
    return character.CharacterInfo.RequestAnimState == RequestAnimState::None;
}

// A waiting press counts only while its button is still held; letting go withdraws it.
static bool IsPressedOrQueued(const SimButton& button, Bool32 queued) {
    return button.WasPressed() || (button.IsDown() && queued);
}

static void Request(Character& character, RequestAnimState request) {
    character.CharacterInfo.RequestAnimState = request;
}

// Where the next attack goes: the stick that its button was pressed with, even if it had to wait since.
static FixedVector2 Aim(const Character& character) {
    // Zero means that no direction was kept, so a press made with the stick at rest follows the
    // stick as it is now.
    const FixedVector2 kept = character.CharacterInfo.QueueInputInfo.QueuedInput.Directional;
    return kept != FixedVector2::Zero() ? kept : character.CharacterInfo.RawInput.Directional;
}

// Thumbs aren't exact: a stick that comes while the button is still down belongs to the press as well.
static void KeepAim(Character& character) {
    CharacterInfo& info = character.CharacterInfo;
    CharacterInput& queue = info.QueueInputInfo.QueuedInput;
    // Once no attack is asked for or waiting, the aim is forgotten. Until then the first direction
    // that isn't zero stays: a press at (0, 0) followed by (1, 0) keeps (1, 0), and a later (0, 1)
    // doesn't change it.
    if (!AsksForAttack(character) && !queue.HasAttack()) queue.Directional = {0, 0};
    else if (info.RawInput.HasAttack()) queue.Directional = Aim(character);
}

// Whoever has begun to jump is as good as in the air: there nothing would answer what only the ground can.
static bool StaysOnGround(const Character& character) {
    // The ground may still be reported below during the first ticks of a jump, so contact alone
    // isn't enough. Once the jump is marked done, contact decides again.
    const bool jumps =
        CheckCharacterState(character, CharacterStateType::Jump) && !character.CharacterState.StateTypeDone;
    return character.CollisionInfo.below && !jumps;
}

// Runs before the attacks, so a jump wins over an attack pressed in the same tick; CameWithJump
// gives that attack its turn one tick later.
static void ProcessJump(Frame& frame, const Input& input, Character& character) {
    if (!IsFree(character) || !JumpPressed(character, input) || !CanJump(character)) return;
    Request(character, RequestAnimState::Jump);
    frame.Events.CharacterJump(character.EntityRef());
}

static void ProcessThrow(const Input& input, Character& character) {
    if (!IsFree(character) || !IsGrabbing(character)) return;
    if (CheckCharacterState(character, CharacterStateType::Throw)) return;
    const Fixed stick = character.CharacterInfo.RawInput.Directional.X;
    const Fixed facing = character.CollisionInfo.faceDir;
    const bool anyAttack = input.NormalAttack.IsDown() || input.Grab.IsDown() || input.SpecialAttack.IsDown();
    // The stick has to match the facing exactly: facing 1, a stick of 1 throws forward and -1
    // backward, while 0.5 does nothing. A button throws forward wherever the stick points. The
    // request also keeps the same button from starting an attack further down.
    if (anyAttack || stick == facing) Request(character, RequestAnimState::ThrowForward);
    else if (stick == -facing) Request(character, RequestAnimState::ThrowBackward);
}

// Seconds for which the stick's axis has kept its value; below 0 while it rests in the middle.
static void GetHeavyAttackTimeFrame(const Frame& frame, Fixed axis, Fixed last, Fixed& time) {
    // For a stick going 0, 1, 1, 1 the time runs -1, 0, one tick, two ticks. Going straight from 1
    // to -1 starts again at 0.
    if (axis == 0) time = -1;
    else if (axis != last) time = 0;
    else time += frame.DeltaTime();
}

static RequestAnimState HeavyOfDirection(FixedVector2 stick) {
    // Up and down win over sideways, so (1, 1) gives HeavyUp. A stick at rest gives HeavyForward.
    if (stick.Y > 0) return RequestAnimState::HeavyUp;
    if (stick.Y < 0) return RequestAnimState::HeavyDown;
    return RequestAnimState::HeavyForward;
}

static bool IsFlick(const CharacterHeavyAttackInfo& flick) {
    auto isShort = [](Fixed time) {
        constexpr Fixed Longest = 0.15_fp;  // seconds
        return time >= 0 && time <= Longest;
    };
    // The caller has already stored this tick's stick in lastInput, so this judges where the stick
    // is now. With (1, 0) held for 0.1 seconds, XTime passes and YTime, at -1, doesn't; one of the
    // two is enough.
    const bool isDiagonal = flick.lastInput.X != 0 && flick.lastInput.Y != 0;
    return !isDiagonal && (isShort(flick.XTime) || isShort(flick.YTime));
}

// A flick of the stick shortly before the attack button makes the attack a heavy one.
static void HeavyByAttackButton(Frame& frame, const Input& input, Character& character) {
    CharacterInfo& info = character.CharacterInfo;
    CharacterHeavyAttackInfo& flick = info.HeavyAttackInfo;
    const FixedVector2 stick = info.RawInput.Directional;
    // The times are taken before any of the returns below, so they go on in the air or while
    // something else is requested. Both calls need the previous stick, which is why lastInput is
    // replaced only after them.
    GetHeavyAttackTimeFrame(frame, stick.X, flick.lastInput.X, flick.XTime);
    GetHeavyAttackTimeFrame(frame, stick.Y, flick.lastInput.Y, flick.YTime);
    flick.lastInput = stick;

    if (character.CharacterItemInfo.IsHoldingItem() || !StaysOnGround(character) || !IsFree(character)) return;
    CharacterInput& queue = info.QueueInputInfo.QueuedInput;
    // A landing keeps the press back, and by its end the flick is long over.
    if (queue.NormalAttack && GetInput(frame, character).NormalAttack.WasPressed() && IsFlick(flick))
        queue.HeavyAttack = true;
    if (!IsPressedOrQueued(input.NormalAttack, queue.NormalAttack)) return;
    // These checks come before the flick is asked for, so a plain press goes through them too.
    for (RequestAnimState heavy :
        {RequestAnimState::HeavyForward, RequestAnimState::HeavyUp, RequestAnimState::HeavyDown})
        CheckChain(frame, character, heavy);
    if (!IsFlick(flick)) return;
    const FixedVector2 aim = Aim(character);
    // Sideways is asked first here, unlike with the heavy button: an aim of (1, 1) gives
    // HeavyForward. The aim can be diagonal even though a flick can't, because it may have been
    // kept from an earlier tick.
    Request(character, aim.X != 0 ? RequestAnimState::HeavyForward : HeavyOfDirection(aim));
}

static void HeavyByHeavyButton(Frame& frame, const Input& input, Character& character) {
    CharacterInfo& info = character.CharacterInfo;
    if (!StaysOnGround(character) || !IsFree(character)) return;
    if (!IsPressedOrQueued(input.HeavyAttack, info.QueueInputInfo.QueuedInput.HeavyAttack)) return;
    // The request has to be made before the chain is checked, since the check is given the request
    // that was just chosen.
    Request(character, HeavyOfDirection(Aim(character)));
    CheckChain(frame, character, info.RequestAnimState);
}

static void ProcessHeavyAttack(Frame& frame, const Input& input, Character& character) {
    // For a bot the stick isn't searched for flicks, so its heavy attacks come from the heavy
    // button alone. For players, a heavy claimed by the first call makes the second one return.
    if (!character.CharacterInfo.CharacterBotInfo.IsBot) HeavyByAttackButton(frame, input, character);
    HeavyByHeavyButton(frame, input, character);
}

// An item may go off at once, so whoever turns to use it does so before.
static bool UseHeldItem(Frame& frame, Input input, Character& character) {
    if (!character.CharacterItemInfo.IsHoldingItem()) return false;
    const Fixed aim = character.CharacterInfo.QueueInputInfo.QueuedInput.Directional.X;
    // The input is a copy, so the kept aim steers only this turn and the caller's stick stays as
    // it was.
    if (aim != 0) input.Directional.X = aim;
    CharacterController::UpdateFacing(frame, input, character);
    return UseItem(frame, character, ItemTrigger::Input);
}

// Two fingers at once mean a blow out of the jump. The jump was heard first.
static bool CameWithJump(const SimButton& button, const Character& character) {
    // If both buttons go down in frame 100, ProcessJump claims that tick. In frame 101 the jump is
    // 1 frame old and frameDown is still 100, which equals 101 - 1, so the attack is heard now.
    // One frame later it no longer matches.
    return IsJumping(character) && character.CharacterState.FramesAlive == 1 && button.IsDown() &&
           button.frameDown == button.frameCurrent - 1;
}

static void ProcessNormalAttack(Frame& frame, const Input& input, Character& character) {
    const SimButton& button = input.NormalAttack;
    const Bool32 queued = character.CharacterInfo.QueueInputInfo.QueuedInput.NormalAttack;
    if (!IsFree(character) || !(IsPressedOrQueued(button, queued) || CameWithJump(button, character))) return;
    // An item that was used takes the whole press: no attack is requested and no event sent. If it
    // can't be used, the press goes on as an ordinary attack.
    if (UseHeldItem(frame, input, character)) return;
    CheckChain(frame, character, RequestAnimState::NormalAttack);
    Request(character, RequestAnimState::NormalAttack);
    frame.Events.CharacterNormalAttack(character.EntityRef());
}

// A special that goes on for as long as its button is held.
static void CheckInputContinuation(
    const SimButton& button, Character& character, CharacterStateType heldState, RequestAnimState heldRequest) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state) return;
    RequestAnimState& request = character.CharacterInfo.RequestAnimState;
    const AttackData* attack = state->AttackData.Instance();
    const RequestAnimState onHit = attack ? attack->Event.RequestAnimStateOnHit : RequestAnimState::None;
    // The state's attack may ask for a follow-up when it hits. That request has to stand, or the
    // button would overwrite it below.
    if (onHit != RequestAnimState::None && request == onHit) return;
    // In the held state the button alone decides: down renews the request, up clears it. In any
    // other state only a leftover of this same request is removed, since it would keep IsFree
    // false for everything else.
    if (state->StateType == heldState)
        request = button.WasPressed() || button.IsDown() ? heldRequest : RequestAnimState::None;
    else if (request == heldRequest) request = RequestAnimState::None;
}

static bool CanExecuteSpecialUp(const Character& character) {
    // On the ground aiming up is enough; in the air the character's data has to allow it as well.
    return Aim(character).Y > 0 &&
           (character.CollisionInfo.below ||
               character.Fields.CharacterData()->CanExecuteStateInAir(character, AirStateExecutionType::SpecialAirUp));
}

static void ProcessSpecialAttack(Frame& frame, const Input& input, Character& character) {
    const RequestAnimState request = character.CharacterInfo.RequestAnimState;
    const bool returns = request == RequestAnimState::Spawn || request == RequestAnimState::Resurrect;
    // This return must stay ahead of the continuation checks, because they overwrite a request
    // without asking IsFree.
    if (returns || request == RequestAnimState::EdgeGrab) return;  // whatever he was gathering for
    const SimButton& button = input.SpecialAttack;
    CheckInputContinuation(
        button, character, CharacterStateType::SpecialAttackHold, RequestAnimState::SpecialAttackHold);
    CheckInputContinuation(
        button, character, CharacterStateType::SpecialAttackCharge, RequestAnimState::SpecialAttackCharge);
    CheckInputContinuation(
        button, character, CharacterStateType::SpecialAttackAbsorb, RequestAnimState::SpecialAttackAbsorb);
    // Holding the button is enough here, so a special that has to wait needs no queued press.
    if (!(button.WasPressed() || button.IsDown()) || !IsFree(character)) return;

    if (CanExecuteSpecialUp(character)) {
        CheckChain(frame, character, RequestAnimState::SpecialAttackUp);
        Request(character, RequestAnimState::SpecialAttackUp);
    } else if (Aim(character).X == 0 && Aim(character).Y > 0) {
        // Aiming straight up with no upward special available does nothing, instead of turning
        // into another special. With some sideways aim, such as (1, 1), the ordinary special below
        // is used.
        return;
    } else {
        CheckChain(frame, character, RequestAnimState::SpecialAttack);
        Request(character,
            IsFullyCharged(character) ? RequestAnimState::SpecialAttackAbility : RequestAnimState::SpecialAttack);
    }
    frame.Events.CharacterSpecialAttack(character.EntityRef());
}

// Block counts as free here, so it can be asked for again on each tick and a dodge can take its
// place.
static bool CanBlock(const Character& character) {
    const RequestAnimState request = character.CharacterInfo.RequestAnimState;
    return request == RequestAnimState::None || request == RequestAnimState::Block;
}

static bool Defends(const Input& input) { return input.Defend.IsDown() || input.Defend.WasPressed(); }

// Before any other press is heard: fingers go on to the next button as they let go of this one, or a moment before.
static void LowerShield(const Input& input, Character& character) {
    CharacterInfo& info = character.CharacterInfo;
    if (info.RequestAnimState != RequestAnimState::Block) return;
    if (!Defends(input)) {
        // Clearing the request at once lets the handlers that follow act in the same tick in which
        // the shield goes down.
        Request(character, RequestAnimState::None);
        return;
    }
    // A press made under the shield waits as long as its button is held. An attack pressed on tick
    // 10 is still heard when the shield drops on tick 12, but not if the finger left it on tick
    // 11. The special isn't listed because it answers to a held button anyway.
    CharacterInput& queue = info.QueueInputInfo.QueuedInput;
    for (auto [waits, button] : {std::pair(&queue.Jump, &input.Jump), {&queue.NormalAttack, &input.NormalAttack},
             {&queue.HeavyAttack, &input.HeavyAttack}, {&queue.Grab, &input.Grab}})
        *waits = button->IsDown() && (*waits || button->WasPressed());
}

static void ProcessDefend(Frame& frame, const Input& input, Character& character) {
    if (!Defends(input)) return;
    // Comes after the attacks, so one claimed in this tick goes ahead of the shield. With the
    // shield used up, holding on to the block breaks it instead of renewing it.
    if (IsBlocking(character) && character.CharacterInfo.GeneralInfo.ShieldAmount == 0) ShieldBreak(frame, character);
    else if (CanBlock(character)) Request(character, RequestAnimState::Block);
}

// Runs after ProcessDefend and replaces the Block just requested. On the ground that takes a
// sideways stick; without one the block stands.
static void ProcessDodge(const Input& input, Character& character) {
    if (!Defends(input) || !CanBlock(character)) return;
    if (!StaysOnGround(character)) {
        if (character.Fields.CharacterData()->CanExecuteStateInAir(character, AirStateExecutionType::DodgeAir))
            Request(character, RequestAnimState::DodgeAir);
    } else if (input.Directional.X != 0) {
        Request(
            character, character.CollisionInfo.back ? RequestAnimState::DodgeBackward : RequestAnimState::DodgeForward);
    }
}

static void ProcessGrab(Frame& frame, const Input& input, Character& character) {
    const SimButton& button = input.Grab;
    Item* item = frame.GetItem(character.CharacterItemInfo.LinkedHoldingItem);
    // With an item in hand the button only drops it, whatever else is requested, and no grab
    // follows from the same press.
    if (item && (button.IsDown() || button.WasPressed())) {
        Drop(frame, *item);
        return;
    }
    if (!IsPressedOrQueued(button, character.CharacterInfo.QueueInputInfo.QueuedInput.Grab)) return;
    // As the last handler, this gets its turn only if nothing else was claimed. A block counts as
    // a claim, so a grab pressed under the shield waits in the queue.
    if (IsFree(character) && StaysOnGround(character)) Request(character, RequestAnimState::Grab);
}

// Whoever has struck in the air first comes to rest, however well he times his next press.
static bool OwesLanding(const Character& character) {
    // He already has ground below him while still in Fall, so StaysOnGround would let grounded
    // attacks through. This holds back all the handlers until the fall state has ended.
    return character.CollisionInfo.below && character.CharacterInfo.LagInfo.Land > 0 &&
           CheckCharacterState(character, CharacterStateType::Fall);
}

void ExecuteInputAndMovement(Frame& frame, const Input& input, Character& character) {
    CharacterController::Update(frame, input, character);
    CharacterController::CheckPressingBackBasedOnInput(character, input);
    if (!character.CharacterInfo.IsInPrimary() && !OwesLanding(character)) {
        // Has to come first: a Block left over from the last tick would make IsFree fail for the
        // handlers after it.
        LowerShield(input, character);
        ProcessJump(frame, input, character);
        ProcessThrow(input, character);
        ProcessHeavyAttack(frame, input, character);
        ProcessNormalAttack(frame, input, character);
        ProcessSpecialAttack(frame, input, character);
        ProcessDefend(frame, input, character);
        ProcessDodge(input, character);
        ProcessGrab(frame, input, character);
    }
    // Runs even when the handlers were skipped, so the aim of a press made during another move is
    // kept. Coming after them, it leaves them the aim kept up to the previous tick.
    KeepAim(character);
    CharacterController::UpdateFacing(frame, input, character);
}

}  // namespace vorlan::sim
