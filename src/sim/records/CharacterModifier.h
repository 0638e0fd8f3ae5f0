/*
 * Describes timed changes to a character as factors, flat amounts and lists of effects. New values
 * are folded in through MergeModifier: factors multiply up to a cap, amounts add up. The modifier
 * itself is a flat block of fixed arrays without padding, while the form that designers write
 * wraps it together with effect links in vectors.
 */
#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/kernel/Described.h"
#include "sim/records/References.h"

#include <array>
#include <vector>

namespace vorlan::sim {

// The effects that something has started, in that order.
struct EffectConfigInfo {
    std::array<AssetRefEffectConfig, 20> ExecutedEffects;
    int32_t ExecutedEffectsCount;

    bool IsSound() const { return IsCountOf(ExecutedEffects, ExecutedEffectsCount); }
};
VORLAN_DESCRIBE(EffectConfigInfo, (), (ExecutedEffects, ExecutedEffectsCount))

// A factor; 1 while it is not active.
struct CharacterModifierValue {
    Bool32 Active;
    Fixed Multiplier;

    // Multiplier is ignored while inactive, so a zeroed record gives 1 and not 0.
    Fixed GetValue() const { return Active ? Multiplier : Fixed(1); }
    void MergeModifier(Fixed value, Fixed maxMultiplier) {
        // The first merge takes the value itself, since multiplying by a zeroed Multiplier would
        // give 0. With a cap of 2, merging 1.5 gives 1.5, and merging 1.5 again gives 2 instead of
        // 2.25. The cap holds for the first merge too.
        Multiplier = FixedMath::Min(Active ? Multiplier * value : value, maxMultiplier);
        Active = true;
    }
};
VORLAN_DESCRIBE(CharacterModifierValue, (), (Active, Multiplier))

// An amount.
struct CharacterModifierFlatValue {
    Bool32 Active;
    Fixed Value;

    // Active needs no check here: a zeroed record gives 0, which adds nothing.
    Fixed GetValue() const { return Value; }
    void MergeModifier(Fixed value) {
        Value += value;
        // Merging 0 into an empty record leaves it inactive. Once set, Active stays: +5 and then
        // -5 leave Value at 0 with Active still true.
        if (Value != 0) Active = true;
    }
};
VORLAN_DESCRIBE(CharacterModifierFlatValue, (), (Active, Value))

struct CharacterModifierAdvanced {
    Bool32 ResurrectOnFinalDeath;  // once
};
VORLAN_DESCRIBE(CharacterModifierAdvanced, (), (ResurrectOnFinalDeath))

// A change to one character for some time.
struct CharacterModifier {
    EffectConfigInfo Effects;             // from its start to its end
    EffectConfigInfo DeactivatedEffects;  // at its end
    int32_t FramesAlive;                  // ticks left
    Bool32 DestroyOnStateChange;
    CharacterModifierAdvanced Advanced;
    CharacterModifierValue Speed;
    CharacterModifierValue Weight;
    CharacterModifierValue Size;
    CharacterModifierFlatValue Damage;
    CharacterModifierFlatValue DamagePerSecond;
    CharacterModifierFlatValue AttackDamageGround;  // dealt, by the category of the attack
    CharacterModifierFlatValue AttackDamageAir;
    CharacterModifierFlatValue AttackDamageHeavy;
    CharacterModifierFlatValue AttackDamageSpecial;
    CharacterModifierFlatValue AttackDamageThrow;
    CharacterModifierFlatValue DefendDamageGround;  // taken
    CharacterModifierFlatValue DefendDamageAir;
    CharacterModifierFlatValue DefendDamageHeavy;
    CharacterModifierFlatValue DefendDamageSpecial;
    CharacterModifierFlatValue DefendDamageThrow;

    // Also true for a modifier that starts with 0 ticks.
    bool LastFrameAlive() const { return FramesAlive <= 0; }
};
VORLAN_DESCRIBE(CharacterModifier, (),
    (Effects, DeactivatedEffects, FramesAlive, DestroyOnStateChange, Advanced, Speed, Weight, Size, Damage,
        DamagePerSecond, AttackDamageGround, AttackDamageAir, AttackDamageHeavy, AttackDamageSpecial, AttackDamageThrow,
        DefendDamageGround, DefendDamageAir, DefendDamageHeavy, DefendDamageSpecial, DefendDamageThrow))
static_assert(std::has_unique_object_representations_v<CharacterModifier>);

// A modifier as designers write it into states, attacks and perks.
struct CharacterModifierData {
    bool Enabled = false;
    CharacterModifier Modifier{};
    // This list can grow as needed, while the one inside Modifier has room for 20.
    std::vector<EffectConfigLink> Effects;
    std::vector<EffectConfigLink> DeactivatedEffects;
};
VORLAN_DESCRIBE(CharacterModifierData, (), (Enabled, Modifier, Effects, DeactivatedEffects))

}  // namespace vorlan::sim
