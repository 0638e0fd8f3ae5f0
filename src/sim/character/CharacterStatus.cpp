/*
 * Answers questions about what a character is doing and may do next, from its current state, its
 * pending request and its contact with the ground. Nothing here changes the character, so the
 * answers hold only until those records change. Most of them rest on CheckCharacterState, while
 * the rules for turning round also look at how long the state has lasted.
 */
#include "sim/character/CharacterStatus.h"

#include "sim/character/CharacterData.h"
#include "sim/character/Holds.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan::sim {

// A character without a current state is in no type at all, so the answer is false even for None.
bool CheckCharacterState(const Character& character, CharacterStateType type) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    return state && state->StateType == type;
}

bool IsBlocking(const Character& character) { return CheckCharacterState(character, CharacterStateType::Block); }

bool IsJumping(const Character& character) {
    return CheckCharacterState(character, CharacterStateType::Jump) ||
           CheckCharacterState(character, CharacterStateType::JumpAir);
}

// The previous state tells a climb from a jump off the ground. JumpAir after Hang doesn't count as
// climbing.
bool IsClimbing(const Character& character) {
    return character.CharacterInfo.LastState == CharacterStateType::Hang &&
           CheckCharacterState(character, CharacterStateType::Jump);
}

// A queued press counts only while the button is still down, so a press that was queued and then
// let go gives false.
bool JumpPressed(const Character& character, const Input& input) {
    if (!input.Jump.IsDown()) return false;
    return input.Jump.WasPressed() || character.CharacterInfo.QueueInputInfo.QueuedInput.Jump;
}

// Any one of the three is enough. Hanging has its own clause because it needs neither ground
// contact nor an air jump to spare.
bool CanJump(const Character& character) {
    return character.CollisionInfo.below ||
           character.Fields.CharacterData()->CanExecuteStateInAir(character, AirStateExecutionType::JumpAir) ||
           CheckCharacterState(character, CharacterStateType::Hang);
}

bool AsksForAttack(const Character& character) {
    switch (character.CharacterInfo.RequestAnimState) {
        case RequestAnimState::NormalAttack:
        case RequestAnimState::HeavyForward:
        case RequestAnimState::HeavyUp:
        case RequestAnimState::HeavyDown:
        case RequestAnimState::SpecialAttack:
        case RequestAnimState::SpecialAttackUp:
        case RequestAnimState::SpecialAttackAbility:
        case RequestAnimState::Grab:
            return true;
        default:
            return false;
    }
}

bool CanChangeFacedir(const Character& character) {
    return CanChangeFaceDirGround(character) || CanChangeFaceDirAir(character);
}

// In the air the facing is open for one tick only, when FramesAlive is 1, and only for an air jump
// or a special attack.
bool CanChangeFaceDirAir(const Character& character) {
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
    // A block or dodge that is requested but hasn't begun already fixes the facing, just as the
    // running state does above.
    switch (character.CharacterInfo.RequestAnimState) {
        case RequestAnimState::Block:
        case RequestAnimState::DodgeForward:
        case RequestAnimState::DodgeBackward:
            return false;
        // A special attack that began in the air and lands with FramesAlive at 5 can't turn while
        // belowOld is false. Once belowOld is true as well, it can.
        default:
            // Whoever lands on the first tick of a special still turns with it.
            return !state || !state->IsSpecialAttack() || character.CollisionInfo.belowOld ||
                   character.CharacterState.FramesAlive == 1;
    }
}

}  // namespace vorlan::sim
