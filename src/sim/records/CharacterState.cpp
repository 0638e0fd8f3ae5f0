#include "sim/records/CharacterState.h"

#include <algorithm>
#include <span>

namespace vorlan::sim {

bool CharacterState::HasExecutedEffect(AssetRefEffectConfig effect) const {
    return std::ranges::count(std::span(ExecutedEffects).first(size_t(ExecutedEffectsCount)), effect) > 0;
}

bool CharacterState::AddExecutedEffect(AssetRefEffectConfig effect) {
    if (size_t(ExecutedEffectsCount) == ExecutedEffects.size()) return false;
    ExecutedEffects[size_t(ExecutedEffectsCount++)] = effect;
    return true;
}

void CharacterState::RemoveExecutedEffect(AssetRefEffectConfig effect) {
    auto removed = std::ranges::remove(ExecutedEffects, effect);
    ExecutedEffectsCount -= int32_t(removed.size());
    std::ranges::fill(removed, AssetRefEffectConfig::None());
}

void CharacterState::ClearExecutedEffects() {
    ExecutedEffects = {};
    ExecutedEffectsCount = 0;
}

}  // namespace vorlan::sim
