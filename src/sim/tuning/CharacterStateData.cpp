/*
 * Answers questions about a character's state: links kept in the running records lead to the
 * state's asset, and the asset tells its kind, its movement on a frame and, together with a skin,
 * the override that applies.
 */
#include "sim/tuning/CharacterStateData.h"

#include "sim/records/CharacterStateChange.h"
#include "sim/tuning/CharacterSkinData.h"

#include <algorithm>

namespace vorlan::sim {

const CharacterStateData* CharacterState::CurrentState() const { return CurrentState_.Asset(); }

const CharacterStateData* CharacterStateChangeData::StateData() const { return StateData_.Asset(); }

bool CharacterStateData::IsSpecialAttack() const {
    // Listed one by one, so a new kind of special attack does not count until it has a case here.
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
    for (const CharacterMovementStateInfo& window : Movement)
        if (window.FrameData.Execute(framesAlive)) return window;
    // No window holds on this frame.
    return {};
}

const CharacterSkinStateOverride* CharacterSkinData::GetStateOverride(const CharacterStateData& state) const {
    // Compares Guids, so the entry's link need not be followed to its asset. Of two entries for
    // one state the first wins.
    auto found = std::ranges::find(StateDataOverrides, state.Guid, [](const auto& entry) { return entry.State.Guid; });
    return found == StateDataOverrides.end() ? nullptr : &*found;
}

}  // namespace vorlan::sim
