/*
 * Lets a skin bring its own effects to chosen states: it keeps a list of overrides, each tied to a
 * state by a link, and GetStateOverride looks up the entry for a given state.
 */
#pragma once

#include "sim/tuning/CharacterEffectData.h"

#include <string>
#include <vector>

namespace vorlan::sim {

struct PlayerConfig;

struct CharacterSkinEffectOverride {
    bool OverrideEffects = false;
    std::vector<CharacterEffectData> Effects;  // run before the state's own
};
VORLAN_DESCRIBE(CharacterSkinEffectOverride, (), (OverrideEffects, Effects))

struct CharacterSkinStateOverride {
    CharacterStateDataLink State;
    CharacterSkinEffectOverride Effects;
};
VORLAN_DESCRIBE(CharacterSkinStateOverride, (), (State, Effects))

struct CharacterSkinData : SimAsset {
    std::string TemplateSkin;  // of the view
    std::vector<CharacterSkinStateOverride> StateDataOverrides;

    // Null when the skin has no entry for the state. The pointer leads into StateDataOverrides, so
    // it must not outlive a change to that list.
    const CharacterSkinStateOverride* GetStateOverride(const CharacterStateData& state) const;
};
VORLAN_DESCRIBE(CharacterSkinData, (SimAsset), (TemplateSkin, StateDataOverrides))

const CharacterSkinData* SkinOf(const CharacterData& data, const PlayerConfig& config);  // that he wears, or none

}  // namespace vorlan::sim
