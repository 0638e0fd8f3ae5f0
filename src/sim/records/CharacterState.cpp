/*
 * Keeps the effects that a character's state has started in a fixed array with a count.
 */
#include "sim/records/CharacterState.h"

#include <algorithm>

namespace vorlan::sim {

bool CharacterState::HasExecutedEffect(AssetRefEffectConfig effect) const {
    return std::ranges::count(Used(ExecutedEffects, ExecutedEffectsCount), effect) > 0;
}

bool CharacterState::AddExecutedEffect(AssetRefEffectConfig effect) {
    return Append(ExecutedEffects, ExecutedEffectsCount, effect);
}

void CharacterState::RemoveExecutedEffect(AssetRefEffectConfig effect) {
    // Drops every copy and keeps the order of the rest: [A, B, A] without A becomes [B].
    auto removed = std::ranges::remove(ExecutedEffects, effect);
    ExecutedEffectsCount -= int32_t(removed.size());
    // The algorithm leaves unspecified values in the freed slots.
    std::ranges::fill(removed, AssetRefEffectConfig::None());
}

void CharacterState::ClearExecutedEffects() {
    ExecutedEffects = {};
    ExecutedEffectsCount = 0;
}

}  // namespace vorlan::sim
