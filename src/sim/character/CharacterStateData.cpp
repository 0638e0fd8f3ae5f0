/*
 * Sorts states into kinds, finds what applies to a given frame of a state, and turns animation
 * lengths into ticks. A length starts from the character's current state, finds the animator state
 * of the same name and asks that one for its seconds.
 */
#include "sim/character/CharacterStateData.h"

#include "sim/character/CharacterHelper.h"
#include "sim/character/CharacterSkinData.h"
#include "sim/character/CustomAnimatorGraph.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan::sim {

bool CharacterStateData::IsSpecialAttack() const {
    switch (StateType) {
        case CharacterStateType::SpecialAttack:
        case CharacterStateType::SpecialAttackCounter:
        case CharacterStateType::SpecialAttackHold:
        case CharacterStateType::SpecialAttackCharge:
        case CharacterStateType::SpecialAttackStopOnHit:
        case CharacterStateType::SpecialAttackAbsorb:
            return true;
        default:
            return false;
    }
}

bool CharacterStateData::IsGroundDodge() const {
    return StateType == CharacterStateType::DodgeForward || StateType == CharacterStateType::DodgeBackward;
}

CharacterMovementStateInfo CharacterStateData::GetMovement(int32_t framesAlive) const {
    // The first matching window wins where several overlap, so their order counts. Outside them
    // all, a default one is returned.
    for (const CharacterMovementStateInfo& window : Movement)
        if (window.FrameData.Execute(framesAlive)) return window;
    return {};
}

Fixed GetAnimationLength(const Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    // Without a state, or an animator state of its name, the length is 0 rather than an error.
    const CustomAnimatorState* played =
        state ? CharacterHelper::GetAnimatorState(character, state->StateName) : nullptr;
    return played ? played->GetLength(character.CustomAnimator) : Fixed(0);
}

// At 60 ticks a second, 0.41 seconds are 24.6 ticks and count as 25, so the last part of the
// animation isn't cut off.
int32_t GetAnimationLengthInFrames(const Frame& frame, const Character& character) {
    return FixedMath::CeilToInt(GetAnimationLength(character) * frame.SimulationRate());
}

int32_t GetEndFrame(const Frame& frame, const Character& character, const FrameData& window) {
    return window.EndFrame != 0 ? int32_t(window.EndFrame) : GetAnimationLengthInFrames(frame, character);
}

void SetAnimatorFixedPoint(Character& character, std::string_view name, Fixed value) {
    SetFixedPoint(character.CustomAnimator, name, value);
}
void SetAnimatorInteger(Character& character, std::string_view name, int32_t value) {
    SetInteger(character.CustomAnimator, name, value);
}
void SetAnimatorBoolean(Character& character, std::string_view name, bool value) {
    SetBoolean(character.CustomAnimator, name, value);
}

const CharacterSkinStateOverride* CharacterSkinData::GetStateOverride(const CharacterStateData& state) const {
    auto found = std::ranges::find(StateDataOverrides, state.Guid, [](const auto& entry) { return entry.State.Guid; });
    // Points into StateDataOverrides and so must not outlive it; null means that the skin has no
    // entry for the state.
    return found == StateDataOverrides.end() ? nullptr : &*found;
}

}  // namespace vorlan::sim
