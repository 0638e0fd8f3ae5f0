/*
 * Answers questions about one character and carries out the changes that touch its body, its place
 * and its ties to another character. The tests read the current state, the ground contact and the
 * asset, and change nothing. Collision masks are chosen afresh on each call, so they follow the
 * state at once. Whatever moves a body goes through RayCastController with the box the body has at
 * that moment, so a change of size has to come before the move.
 */
#include "sim/character/CharacterHelper.h"

#include "sim/character/CharacterData.h"
#include "sim/character/CharacterOperations.h"
#include "sim/character/RayCastController.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"

namespace vorlan::sim::CharacterHelper {

namespace {

constexpr SimLayerMask CharacterMask = SimLayerMask::Of({SimLayer::Character});
constexpr SimLayerMask GroundMask = SimLayerMask::Of({SimLayer::Ground});

}  // namespace

// Characters push each other only while they stand, and neither dodge nor reel.
static bool IsInGroundCollisionOnlyState(const Character& character) {
    // A character off the ground, by belowOld, passes through others too, unless its state brings
    // its own mask.
    return character.CharacterInfo.IsInPrimary() || CheckCharacterState(character, CharacterStateType::DodgeForward) ||
           CheckCharacterState(character, CharacterStateType::DodgeBackward) || !character.CollisionInfo.belowOld;
}

// Moves the character against its facing and by `upwards`: with faceDir 1 the shove is -0.65 in X,
// with faceDir -1 it is 0.65.
static void PushBack(const Frame& frame, Character& character, Fixed upwards) {
    FixedVector2 move{-0.65_fp * character.CollisionInfo.faceDir, upwards};
    RayCastController::Shove(frame, character.Transform2D.Position, character.DynamicBody.Shape.BoxExtents, move);
}

// A character without a current state is in no state of any type, so callers get false and need no
// null test of their own.
bool CheckCharacterState(const Character& character, CharacterStateType type) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    return state && state->StateType == type;
}

// Also none when the character's asset has no animator graph.
const CustomAnimatorState* GetAnimatorState(const Character& character, int32_t id) {
    const CustomAnimatorGraph* graph = character.Fields.CharacterData()->AnimatorGraph.Instance();
    return graph ? graph->GetState(id) : nullptr;
}

// Where several states share a name, the first one the graph finds is taken, so an id is the more
// exact key.
const CustomAnimatorState* GetAnimatorState(const Character& character, std::string_view name) {
    const CustomAnimatorGraph* graph = character.Fields.CharacterData()->AnimatorGraph.Instance();
    return graph ? graph->GetFirstStateByName(name) : nullptr;
}

const CustomAnimatorState* GetCurrentAnimatorState(const Character& character) {
    return GetAnimatorState(character, character.CustomAnimator.current_state_id);
}

bool JumpPressed(const Character& character, const Input& input) {
    if (!input.Jump.IsDown()) return false;
    return input.Jump.WasPressed() || character.CharacterInfo.QueueInputInfo.QueuedInput.Jump;
}

// Hanging counts by itself, so a character that has used up its jumps in the air can still leave a
// ledge with one.
bool CanJump(const Character& character) {
    return character.CollisionInfo.below ||
           character.Fields.CharacterData()->CanExecuteStateInAir(character, AirStateExecutionType::JumpAir) ||
           CheckCharacterState(character, CharacterStateType::Hang);
}

bool CanChangeFacedir(const Character& character) {
    return CanChangeFaceDirGround(character) || CanChangeFaceDirAir(character);
}

bool CanChangeFaceDirAir(const Character& character) {
    // FramesAlive has to be exactly 1: at 2 the state has run too long and the facing stays for
    // the rest of it.
    if (character.CollisionInfo.below || character.CharacterState.FramesAlive != 1) return false;
    return CheckCharacterState(character, CharacterStateType::JumpAir) ||
           CheckCharacterState(character, CharacterStateType::SpecialAttack);
}

bool CanChangeFaceDirGround(const Character& character) {
    if (!character.CollisionInfo.below || IsGrabbed(character)) return false;
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (state && (state->StateType == CharacterStateType::Block || state->StateType == CharacterStateType::Crouch ||
                     state->IsDodge()))
        return false;
    // A block or dodge that is only requested forbids the turn as well, even while the current
    // state is still another one.
    switch (character.CharacterInfo.RequestAnimState) {
        case RequestAnimState::Block:
        case RequestAnimState::DodgeForward:
        case RequestAnimState::DodgeBackward:
            return false;
        default:
            break;
    }
    // A special attack needs belowOld besides below, so one that has only just touched the ground
    // keeps its facing.
    return !state || !state->IsSpecialAttack() || character.CollisionInfo.belowOld;
}

SimLayerMask GetLayerMaskHorizontal(const Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    // The order decides: a state with its own collision wins over everything, even over a dodge.
    // Then come the states that collide with ground alone, and the asset's mask counts only when
    // neither applies.
    if (state && state->Collision.Enabled) return state->Collision.CollisionMaskHorizontal;
    if (IsInGroundCollisionOnlyState(character)) return GroundMask;
    const CollisionCharacterData& own = character.Fields.CharacterData()->Collision;
    return own.Enabled ? own.CollisionMaskHorizontal : SimLayerMask::Of({SimLayer::Ground, SimLayer::Character});
}

SimLayerMask GetLayerMaskVertical(const Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (state && state->Collision.Enabled) return state->Collision.CollisionMaskVertical;
    // Platforms stand in this default and not in the horizontal one, so they stop a body from
    // above or below but not from the side. Characters are absent, so nobody lands on another's
    // head.
    return SimLayerMask::Of({SimLayer::Ground, SimLayer::Platform});
}

bool IsCollidingWithCharacters(const Character& character) {
    return GetLayerMaskHorizontal(character).Contains(CharacterMask);
}

void InitialiseDynamicBody(Character& character) {
    character.DynamicBody.Initialise(character.Fields.CharacterData()->Transform.ShapeConfig, 1);
    character.DynamicBody.IsTrigger = true;
    character.DynamicBody.Layer = SimLayer::Character;
}

// Brings the body back to the size of its asset at once and reports the factor 1. The list of
// modifiers stays, so one that changes the size and still runs takes effect again at the next
// merge.
void ResetDynamicBodySize(Frame& frame, Character& character) {
    InitialiseDynamicBody(character);
    // Or the next merge would shrink the body once more, down into the floor.
    character.CharacterModifierInfo.ActiveModifier = {};
    frame.Events.CharacterSizeModified(character.EntityRef(), 1);
}

// Takes the box as it is now, so call it after the shape has changed, not before.
void MakeRoom(const Frame& frame, Character& character) {
    RayCastController::MakeRoom(frame, character.Transform2D.Position, character.DynamicBody.Shape.BoxExtents);
}

void HoldAt(const Frame& frame, Character& held, FixedVector2 holder, FixedVector2 offset) {
    // The way starts at the holder and not where the held one was, so the shove below ends at a
    // wall on the holder's side of it.
    held.Transform2D.Position = holder;
    MakeRoom(frame, held);  // it may be taller than its holder
    RayCastController::Shove(frame, held.Transform2D.Position, held.DynamicBody.Shape.BoxExtents, offset);
}

// The attacker is let go in any case, the defender only while it still names this attacker.
void ReleaseGrabBoth(const Frame& frame, Character& attacker, Character& defender, bool timeoutRelease) {
    ReleaseGrabAttacker(attacker);
    if (defender.Fields.GrabbedByCharacter != attacker.EntityRef()) return;  // somebody else's by now
    ReleaseGrabDefender(defender);
    if (!timeoutRelease) return;
    // Each goes back from its own facing. When they face each other, the gap grows by up to 1.3,
    // and the defender is also lifted by 0.25.
    PushBack(frame, attacker, 0);
    PushBack(frame, defender, 0.25_fp);
}

void ReleaseGrabDefender(Character& defender) {
    defender.CharacterInfo.PrimaryAnimState = PrimaryAnimState::None;
    defender.CharacterInfo.RequestAnimState = RequestAnimState::None;
    defender.Fields.GrabbedByCharacter = EntityRefCharacter::None();
}

void ReleaseGrabAttacker(Character& attacker) {
    // The attacker gets a request for the release, where the defender's request is just cleared.
    attacker.CharacterInfo.RequestAnimState = RequestAnimState::GrabRelease;
    attacker.Fields.GrabbingCharacter = EntityRefCharacter::None();
}

// The defender comes first here, unlike in ReleaseGrabBoth. Both are plain characters, so the
// compiler won't notice a swap. The links are cleared without a test, so the two must belong
// together.
void ReleaseAbsorbBoth(Character& defender, Character& attacker) {
    defender.CharacterInfo.RequestAnimState = RequestAnimState::None;
    defender.CharacterInfo.PrimaryAnimState = PrimaryAnimState::None;
    attacker.CharacterInfo.RequestAnimState = RequestAnimState::None;
    defender.Fields.AbsorbedByCharacter = EntityRefCharacter::None();
    attacker.Fields.AbsorbingCharacter = EntityRefCharacter::None();
}

}  // namespace vorlan::sim::CharacterHelper
