#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/records/CharacterModifier.h"

namespace vorlan::sim {

// A perk that has reached a character, with the ticks left of each of its running instances.
struct PlayerModifier {
    AssetRefPlayerModifierConfiguration Asset_;
    std::array<int32_t, 20> FramesAlives;  // 0: free
};
VORLAN_DESCRIBE(PlayerModifier, (), (Asset_, FramesAlives))

// Everything that modifiers do to a character.
struct CharacterModifierInfo {
    Bool32 ResurrectOnFinalDeathDone;
    Bool32 SpawnedLastFrame;
    Bool32 TransformedLastFrame;
    CharacterModifier ActiveModifier;             // all running ones merged; the one that others read
    std::array<CharacterModifier, 20> Modifiers;  // from states and attacks, in the order of their start
    int32_t ModifiersCount;
    std::array<PlayerModifier, 20> PlayerModifiers;  // in the order of their first start
    int32_t PlayerModifiersCount;

    bool IsSound() const {
        return IsCountOf(Modifiers, ModifiersCount) && IsCountOf(PlayerModifiers, PlayerModifiersCount);
    }
};
VORLAN_DESCRIBE(CharacterModifierInfo, (),
    (ResurrectOnFinalDeathDone, SpawnedLastFrame, TransformedLastFrame, ActiveModifier, Modifiers, ModifiersCount,
        PlayerModifiers, PlayerModifiersCount))
static_assert(std::has_unique_object_representations_v<CharacterModifierInfo>);

}  // namespace vorlan::sim
