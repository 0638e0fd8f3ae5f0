/*
 * Turns a character's state and stick into one tick of movement. Update refreshes gravity and jump
 * speeds, picks a wanted velocity from the state, sweeps the body through the arena and stores
 * what came of it as the speed the next tick starts from. The contacts that a sweep writes into
 * CollisionInfo are read again a tick later: ground below decides there between floor speed and
 * gravity. So velocity has to be chosen before the sweep, and landing handled after it. FreeWay
 * and PredictVelocity use the same parts on local copies and leave the character where it is.
 */
#include "sim/character/CharacterController.h"

#include "sim/character/CharacterBody.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterMovement.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/character/Holds.h"
#include "sim/character/KnockbackFlight.h"
#include "sim/character/PlayerModifiers.h"
#include "sim/character/RayCastController.h"
#include "sim/character/StateActions.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimPhysics2D.h"

#include <algorithm>

namespace vorlan::sim::CharacterController {

namespace {

// Takes the place of the fall speed while the last sweep reports ground below, so gravity doesn't
// add up in a standing character.
constexpr Fixed GroundedVelocity = -2;  // keeps the rays in touch with the floor
// A distance and not a speed: shorter ways are never scaled, and a further sub-step needs more
// than this left to go.
constexpr Fixed SmallMove = 0.01_fp;
// Outside knock-back the first step returns at once, so only a flight uses the others.
constexpr int MaxSubSteps = 3;  // a bounce spends the rest of the tick's way in its new direction

}  // namespace

// The hop flag comes in by reference and the character stays const, so that a prediction can run
// this on its own copy of the flag. Gravity comes first, then the change to a short hop, and the
// cap last, so that it holds for whatever the two before made of the speed.
static Fixed AirborneVelocity(
    const Frame& frame, const Input& input, const Character& character, bool& shortHopDone, Fixed velocityY) {
    // Contact of the previous sweep, as this tick's has not run yet. The hop flag stays untouched
    // on this way out.
    if (character.CollisionInfo.below) return GroundedVelocity;
    velocityY += character.CharacterInfo.ControllerInfo.Gravity * frame.DeltaTime();
    MigrateGroundJumpToHop(character, input, shortHopDone, velocityY);
    CapFallingSpeed(frame, character, velocityY);
    return velocityY;
}

static FixedVector2 DefaultVelocity(const Frame& frame, const Input& input, Character& character) {
    FixedVector2 velocity = character.CharacterInfo.GeneralInfo.Velocity;
    return {GetCharacterXVelocity(frame, character, input.Directional, velocity.X, false),
        GetCharacterYVelocity(frame, input, character, velocity.Y)};
}

// Whether the action of a jump or dodge state is due. It happens once.
static bool IsTakeOff(const Character& character) {
    // With an EndFrame of 3 the action is not due at FramesAlive 2, and is due from 3 on until
    // StateTypeDone is set. Comparing with >= means that a character who misses the exact frame
    // still takes off.
    return character.CharacterState.FramesAlive >= character.CharacterInfo.MovementStateInfo.FrameData.EndFrame &&
           !character.CharacterState.StateTypeDone;
}

// The flag is set first, so the next tick of the same state falls through to the default velocity.
// The air speed is read after the modifiers are activated, so what they change in it counts for
// this take-off already.
static FixedVector2 JumpVelocity(Frame& frame, const Input& input, Character& character) {
    character.CharacterState.StateTypeDone = true;
    ActivatePlayerModifier(frame, character, CharacterModifierTrigger::OnJump);
    ActivatePlayerModifier(frame, character, CharacterModifierTrigger::OnGroundJump);
    return {GetAirSpeed(frame, character) * input.Directional.X, GetGroundJumpVelocity(character, input)};
}

// Like the ground jump, but the use is also put on record, which
// CharacterData::CanExecuteStateInAir checks and landing clears. StateTypeDone keeps one state
// from being counted on several ticks.
static FixedVector2 AirJumpVelocity(Frame& frame, const Input& input, Character& character) {
    character.CharacterState.StateTypeDone = true;
    HandleAirStateExecution(character, AirStateExecutionType::JumpAir);
    ActivatePlayerModifier(frame, character, CharacterModifierTrigger::OnJump);
    ActivatePlayerModifier(frame, character, CharacterModifierTrigger::OnAirJump);
    return {
        GetAirSpeed(frame, character) * input.Directional.X, character.CharacterInfo.ControllerInfo.AirJumpVelocity};
}

// Runs on each tick from EndFrame on, not just on the first. The first one counts the dodge and
// looks at the stick: at rest, the character goes on as by default; otherwise DirectionalAirDodge
// is set, and the later ticks slow that dodge down by friction. The stick of later ticks can't
// turn a plain dodge into a directional one.
static FixedVector2 AirDodgeVelocity(Frame& frame, const Input& input, Character& character) {
    CharacterState& state = character.CharacterState;
    if (state.StateTypeDone)
        return state.DirectionalAirDodge ? DirectionalAirDodgeFriction(frame, input, character)
                                         : DefaultVelocity(frame, input, character);
    state.StateTypeDone = true;
    HandleAirStateExecution(character, AirStateExecutionType::DodgeAir);
    ActivatePlayerModifier(frame, character, CharacterModifierTrigger::OnAirDodge);
    if (input.Directional == FixedVector2::Zero()) return DefaultVelocity(frame, input, character);
    state.DirectionalAirDodge = true;
    return DirectionalAirDodge(frame, input, character);
}

// States whose own movement data drives them while their window is active. Jump, JumpAir and
// DodgeAir are not listed, because their window is a wind-up, and their action comes at its end.
static bool IsMovedByItsWindow(const CharacterStateData& state) {
    switch (state.StateType) {
        case CharacterStateType::None:
        case CharacterStateType::NormalAttack:
        case CharacterStateType::DodgeForward:
        case CharacterStateType::DodgeBackward:
        case CharacterStateType::Spawn:
        case CharacterStateType::Grab:
        case CharacterStateType::Throw:
            return true;
        default:
            return state.IsSpecialAttack();
    }
}

// The order is the precedence: stun beats holds, holds beat blocking and crouching, and those beat
// the movement of the state. The first match returns, so a branch moved up takes over cases from
// those below it.
static FixedVector2 GetVelocityBasedOnState(Frame& frame, const Input& input, Character& character) {
    CharacterInfo& info = character.CharacterInfo;
    if (info.StunnedInfo.IsStunned()) return KnockbackFlight::GetVelocity(frame, character);
    // Here a flight ends: on the first tick without stun the animation state is cleared, and the
    // character gets an ordinary velocity in the same tick.
    if (info.IsInKnockback()) info.PrimaryAnimState = PrimaryAnimState::None;

    // Zero replaces the old speed and doesn't just pause it, so no fall speed gathers during a
    // hold to break out afterwards.
    if (IsAbsorbed(character) || IsGrabbed(character) || HoldsEdge(frame, character)) return FixedVector2::Zero();
    // Both brake sideways and ask for no vertical way at all, not even GroundedVelocity.
    if (IsBlocking(character) || CheckCharacterState(character, CharacterStateType::Crouch))
        return {DecelerateX(frame, character, info.GeneralInfo.Velocity.X), 0};

    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state || !state->HasMovement()) return DefaultVelocity(frame, input, character);
    const CharacterMovementStateInfo& window = info.MovementStateInfo;
    if (window.IsFullyActive(character.CharacterState.FramesAlive) && IsMovedByItsWindow(*state))
        return GetStateVelocity(frame, character, input, info.GeneralInfo.Velocity, character.CollisionInfo.faceDir);

    if (state->StateType == CharacterStateType::Jump && IsTakeOff(character))
        return JumpVelocity(frame, input, character);
    if (state->StateType == CharacterStateType::JumpAir && IsTakeOff(character))
        return AirJumpVelocity(frame, input, character);
    // IsTakeOff would be wrong here, as it turns false after the first tick, while the dodge still
    // needs its friction.
    if (state->StateType == CharacterStateType::DodgeAir &&
        character.CharacterState.FramesAlive >= window.FrameData.EndFrame)
        return AirDodgeVelocity(frame, input, character);
    return DefaultVelocity(frame, input, character);
}

// Without a map the answer is yes, so nobody is held back where there is nothing to ask. Walls and
// other layers don't count as ground.
static bool HasGroundBelow(const Frame& frame, FixedVector2 place, Fixed depth) {
    const SimMapAsset* map = frame.Map();
    const SimPhysics2D::Ray down{place, FixedVector2::Down(), depth};
    SimPhysics2D::RayHit ground{};
    return !map || std::ranges::any_of(map->StaticColliders, [&](const SimStaticCollider& part) {
        return (part.Layer == SimLayer::Ground || part.Layer == SimLayer::Platform) &&
               SimPhysics2D::RayCast(down, part, ground);
    });
}

// Over an edge, or in the air out of the arena, and himself with him.
static bool CarriesSomebodyOut(const Frame& frame, const Character& character, Fixed velocityX) {
    if (!IsGrabbing(character) && !IsAbsorbing(character)) return false;
    constexpr Fixed Step = 1.4_fp;  // with whom he holds before him
    // Someone standing looks 2 units down, so a low step doesn't stop him but a deeper drop does.
    // Someone in the air looks 20 down, and is stopped only if there is ground under him now; once
    // outside he can still move freely. At X 3 and moving right, the second ray starts at 4.4.
    const bool stands = character.CollisionInfo.below;
    const Fixed depth = stands ? 2 : 20;
    const FixedVector2 here = character.Transform2D.Position, ahead{Step * FixedMath::ToSign(velocityX), 0};
    return (stands || HasGroundBelow(frame, here, depth)) && !HasGroundBelow(frame, here + ahead, depth);
}

// Each pass asks for its mask anew: what the one before found decides whom the character collides with.
static void RunPasses(RayCastController::Sweep& sweep, const Character& character, FixedVector2 stick) {
    // The passes work one after another on the same sweep.moveAmount, so each starts from what the
    // one before left. In FreeWay the contacts go to a local CollisionInfo, and the masks there
    // rest on the character's last real sweep.
    sweep.StickToGround(GetLayerMaskHorizontal(character));
    sweep.Descend(GetLayerMaskVertical(character));
    sweep.HorizontalCollisions(GetLayerMaskHorizontal(character));
    sweep.VerticalCollisions(GetLayerMaskVertical(character), stick);
}

// Moves the character by as much of `wanted` as the arena allows, and tells how much that was.
static FixedVector2 Step(
    const Frame& frame, const Input& input, Character& character, FixedVector2 velocity, FixedVector2 wanted) {
    CollisionInfo& collision = character.CollisionInfo;
    ControllerInfo& controller = character.CharacterInfo.ControllerInfo;
    // The body has moved or changed its size since the last sweep, and rays left at the old place
    // would test the wrong spot.
    RayCastController::PlaceRays(character.Transform2D.Position, character.DynamicBody.Shape.BoxExtents, controller);
    collision.Reset();
    collision.moveAmountOld = wanted;
    // Taken from the velocity, since a very slow one can round to a way of 0 and would then have
    // no direction.
    collision.moveDir = FixedMath::ToSign(velocity.X);

    RayCastController::Sweep sweep{
        frame, controller, collision, wanted, collision.moveDir, character.CharacterInfo.IsInKnockback()};
    RunPasses(sweep, character, input.Directional);
    character.Transform2D.Position += sweep.moveAmount;
    return sweep.moveAmount;
}

// The velocity that came of it: what the arena left of it, or in knock-back the flight's after its bounces.
static FixedVector2 ExecuteVelocity(
    const Frame& frame, const Input& input, Character& character, FixedVector2 velocity) {
    // Here `wanted` is the way of the whole tick, and `travelled` the length already used up by
    // earlier steps. If 0.2 were spent before a bounce and the reflected way is 0.4 long, the next
    // step gets 0.4 * (1 - 0.2 / 0.4) = 0.2 of it.
    FixedVector2 wanted = velocity * frame.DeltaTime();
    Fixed travelled = 0;
    for (int step = 0; step < MaxSubSteps; ++step) {
        Fixed length = wanted.Magnitude();
        // Without a bounce this ends the flight's tick: a way of 0.5 fully travelled gives 0.5 <=
        // 0.51.
        if (step > 0 && length <= travelled + SmallMove) break;
        // The check for SmallMove keeps a standing character from a division by 0. It matters in
        // the first step only, because later ones have passed the test above and are longer.
        const FixedVector2 left = length > SmallMove ? wanted * (Fixed(1) - travelled / length) : wanted;
        const FixedVector2 moved = Step(frame, input, character, velocity, left);
        travelled += moved.Magnitude();
        // The speed is worked back from the way really made, so a wall that stops the body also
        // takes its speed. PredictMove repeats the rounding of this multiplication and division.
        if (!character.CharacterInfo.IsInKnockback()) return moved / frame.DeltaTime();
        // Takes both by reference: the way for the steps to come, and the velocity that is
        // returned in the end.
        KnockbackFlight::Reflect(frame, character, wanted, velocity);
    }
    return velocity;
}

static void HandleCollisionLogic(Character& character) {
    if (!character.CollisionInfo.below) return;
    // Touching ground gives all air actions back, also during a bounce in knock-back. The last
    // hitter is forgotten only by someone who lands outside knock-back, so a bounce off the floor
    // doesn't wipe out who sent him flying.
    character.CollisionInfo.ClearAllAirStateExecution();
    if (!character.CharacterInfo.IsInKnockback()) character.Fields.HitByLastCharacter = EntityRefCharacter::None();
}

// Whether a turning window ends on this tick with the character facing the other way.
static bool FlipsNow(const Character& character) {
    // With an EndFrame of 10 the turn is due at FramesAlive 9, the last frame before the end.
    // UpdateFacing sets StateTypeDone after turning, so the same window can't turn the character
    // back.
    const CharacterRotationStateInfo& window = character.CharacterInfo.RotationStateInfo;
    int32_t framesAlive = character.CharacterState.FramesAlive;
    return character.CharacterState.CurrentState() && !character.CharacterState.StateTypeDone &&
           window.FaceDirFlipAtEnd && window.IsFullyActive(framesAlive) && framesAlive == window.FrameData.EndFrame - 1;
}

void Update(Frame& frame, const Input& input, Character& character) {
    // Has to come first, for the velocity below is built from the gravity and jump speeds set
    // here.
    SetAndCalculateAirValues(frame, character);
    FixedVector2 velocity = GetVelocityBasedOnState(frame, input, character);
    // Only the sideways part is dropped, so a holder in the air goes on falling.
    if (CarriesSomebodyOut(frame, character, velocity.X)) velocity.X = 0;
    velocity = ExecuteVelocity(frame, input, character, velocity);
    HandleCollisionLogic(character);
    character.CharacterInfo.GeneralInfo.Velocity = velocity;
}

// Sweeps with rays and contacts of its own, so the character's rays, contacts and position stay as
// they are. The caller gets the allowed way and has to apply it himself.
FixedVector2 FreeWay(const Frame& frame, const Character& character, FixedVector2 way) {
    if (way == FixedVector2::Zero()) return way;
    ControllerInfo rays{};
    CollisionInfo contacts{};
    // A new CollisionInfo knows of no earlier contact, so it is told whether the character stood
    // on something before.
    contacts.belowOld = character.CollisionInfo.below;
    RayCastController::PlaceRays(character.Transform2D.Position, character.DynamicBody.Shape.BoxExtents, rays);
    RayCastController::Sweep sweep{frame, rays, contacts, way, FixedMath::ToSign(way.X), false};
    RunPasses(sweep, character, FixedVector2::Zero());
    return sweep.moveAmount;
}

// A jump that is to rise h against gravity g starts at sqrt(2gh). For h 4 and g 50 the longer way
// gives sqrt(8 / 50) * 50 = 0.4 * 50 = 20, as sqrt(400) does. Only the first formula divides by
// gravity, so only it needs the case of 0; the others come to 0 by themselves.
void SetAndCalculateAirValues(const Frame& frame, Character& character) {
    ControllerInfo& info = character.CharacterInfo.ControllerInfo;
    info.Gravity = GetGravity(frame, character);
    Fixed gravity = FixedMath::Abs(info.Gravity);
    Fixed hopHeight = character.Fields.CharacterData()->Movement.JumpHopHeight;
    // By way of the time to the top, which rounds differently from the other two.
    info.MaxGroundJumpVelocity =
        gravity == 0 ? Fixed(0) : FixedMath::Sqrt(2 * GetJumpHeight(frame, character) / gravity) * gravity;
    info.MinGroundJumpVelocity = FixedMath::Sqrt(2 * gravity * hopHeight);
    info.AirJumpVelocity = FixedMath::Sqrt(2 * gravity * GetJumpAirHeight(frame, character));
}

void CheckPressingBackBasedOnInput(Character& character, const Input& input) {
    if (input.Directional.X != 0 && input.Directional.X != Fixed(character.CollisionInfo.faceDir))
        character.CollisionInfo.back = true;
}

// A turning window wins over the stick. Otherwise the stick counts by its whole part, and 0 keeps
// the present direction.
int GetCharacterFaceDir(const Input& input, const Character& character) {
    int faceDir = character.CollisionInfo.faceDir;
    if (FlipsNow(character)) return -faceDir;
    int stick = input.Directional.X.ToInt();
    return stick != 0 && CanChangeFacedir(character) ? stick : faceDir;
}

void UpdateFacing(Frame& frame, const Input& input, Character& character) {
    // Compares the stick with the old direction, so it has to run before faceDir is overwritten.
    CheckPressingBackBasedOnInput(character, input);
    // Asked before StateTypeDone is set, as FlipsNow says no from then on.
    bool flips = FlipsNow(character);
    int faceDir = GetCharacterFaceDir(input, character);
    character.CollisionInfo.faceDir = faceDir;
    if (flips) character.CharacterState.StateTypeDone = true;

    if (Item* item = frame.GetItem(character.CharacterItemInfo.LinkedHoldingItem)) item->Fields.FaceDir = faceDir;
    Attack* attack = frame.GetAttack(character.CharacterState.LinkedAttack);
    // FaceDirDone lets an attack follow its owner's direction once; after that it keeps its own,
    // whichever way the owner turns.
    if (attack && !attack->Fields.FaceDirDone && CanChangeFaceDirAir(character)) {
        attack->Fields.FaceDirDone = true;
        attack->Fields.faceDir = faceDir;
    }
}

Fixed GetCharacterXVelocity(
    const Frame& frame, const Character& character, FixedVector2 directional, Fixed velocityX, bool jump) {
    // Whoever leaves a ledge with a stick at rest comes down on the arena, and not at the ledge again.
    if (directional.X == 0 && IsClimbing(character)) directional.X = Fixed(character.CollisionInfo.faceDir) / 4;
    // A jump takes its sideways speed at once, whatever the speed was before.
    if (jump) return GetAirSpeed(frame, character) * directional.X;
    Fixed speed = character.CollisionInfo.below ? GetGroundSpeed(frame, character) : GetAirSpeed(frame, character);
    Fixed target = speed * directional.X;
    bool turnsBack = (target > 0 && velocityX < 0) || (target < 0 && velocityX > 0);
    // With speed 7 and the stick at 0.5 the target is 3.5. From 6 the character slows down, from
    // -6 he turns back and accelerates, and at 3.5 the margin of 0.01 keeps rounding from counting
    // as too fast.
    bool isTooFast = FixedMath::Abs(velocityX) > FixedMath::Abs(target) + 0.01_fp;
    return isTooFast && !turnsBack ? DecelerateX(frame, character, velocityX)
                                   : AccelerateX(frame, character, directional, velocityX);
}

// Writes the hop flag back to the character, which PredictVelocity must not do; that is why it
// calls AirborneVelocity directly.
Fixed GetCharacterYVelocity(const Frame& frame, const Input& input, Character& character, Fixed velocityY) {
    bool shortHopDone = character.CharacterState.ShortHopDone;
    Fixed result = AirborneVelocity(frame, input, character, shortHopDone, velocityY);
    character.CharacterState.ShortHopDone = shortHopDone;
    return result;
}

Fixed GetStateMovementModifier(const Character& character) {
    const CharacterState& state = character.CharacterState;
    return state.ActiveCharge ? state.ChargeMultipliers.movementMultiplier : Fixed(1);
}

// Not to be shortened: a velocity too small to move the body within a tick becomes 0 here, just as
// it does in ExecuteVelocity.
FixedVector2 PredictMove(const Frame& frame, FixedVector2 velocity) {
    return velocity * frame.DeltaTime() / frame.DeltaTime();
}

// Plays the ticks through with speeds alone, without a sweep, so contacts stay as they are now. A
// duration of 20 runs 19 steps, and one of 1 or less returns the starting sum. The last step's
// velocity comes back in velocityLastFrame.
FixedVector2 PredictVelocity(const Frame& frame, const Character& character, const Input& input,
    FixedVector2 directional, FixedVector2 initialVelocity, bool jump, int duration, FixedVector2& velocityLastFrame) {
    velocityLastFrame = FixedVector2::Zero();
    FixedVector2 sum = jump ? FixedVector2::Zero() : initialVelocity;
    // A copy, so a hop that begins during the prediction lasts for its later ticks but never
    // reaches the character.
    bool shortHopDone = character.CharacterState.ShortHopDone;
    for (int i = 0; i < duration - 1; ++i) {
        Fixed x = GetCharacterXVelocity(frame, character, directional, velocityLastFrame.X, jump);
        Fixed y = i == 0 && jump ? character.CharacterInfo.ControllerInfo.AirJumpVelocity
                                 : AirborneVelocity(frame, input, character, shortHopDone, velocityLastFrame.Y);
        // The rounded velocity feeds the next step, so the error builds up as in real ticks.
        velocityLastFrame = PredictMove(frame, {x, y});
        sum += velocityLastFrame * frame.DeltaTime();
    }
    return sum;
}

}  // namespace vorlan::sim::CharacterController
