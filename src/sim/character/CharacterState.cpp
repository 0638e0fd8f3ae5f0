/*
 * Resolves the state's asset references and keeps the list of executed effects, a fixed array
 * whose first ExecutedEffectsCount entries are in use.
 */
#include "sim/character/CharacterState.h"

#include "sim/character/CharacterStateChange.h"
#include "sim/character/CharacterStateData.h"

#include <algorithm>
#include <span>

namespace vorlan::sim {

const CharacterStateData* CharacterState::CurrentState() const { return CurrentState_.Asset(); }

const CharacterStateData* CharacterStateChangeData::StateData() const { return StateData_.Asset(); }

bool CharacterState::HasExecutedEffect(AssetRefEffectConfig effect) const {
    return std::ranges::count(std::span(ExecutedEffects).first(size_t(ExecutedEffectsCount)), effect) > 0;
}

// False means that the array is full and nothing was added.
bool CharacterState::AddExecutedEffect(AssetRefEffectConfig effect) {
    if (size_t(ExecutedEffectsCount) == ExecutedEffects.size()) return false;
    ExecutedEffects[size_t(ExecutedEffectsCount++)] = effect;
    return true;
}

void CharacterState::RemoveExecutedEffect(AssetRefEffectConfig effect) {
    // The kept entries move forward in order: removing A from A, B, A leaves B, lowers the count
    // by 2 and fills the freed end with None.
    auto removed = std::ranges::remove(ExecutedEffects, effect);
    ExecutedEffectsCount -= int32_t(removed.size());
    std::ranges::fill(removed, AssetRefEffectConfig::None());
}

void CharacterState::ClearExecutedEffects() {
    ExecutedEffects = {};
    ExecutedEffectsCount = 0;
}

}  // namespace vorlan::sim
