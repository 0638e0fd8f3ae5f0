/*
 * A plain record of a direction and six held buttons, filled from an Input by FromInput and turned
 * back into one by ToInput.
 */
#pragma once

#include "sim/kernel/Described.h"
#include "sim/kernel/Plain.h"

#include <type_traits>

namespace vorlan::sim {

struct Input;

// An input as a character remembers it: which buttons are held.
struct CharacterInput {
    FixedVector2 Directional;
    Bool32 Jump;
    Bool32 SpecialAttack;
    Bool32 NormalAttack;
    Bool32 Defend;
    Bool32 Grab;
    Bool32 HeavyAttack;

    static CharacterInput FromInput(const Input& input);
    Input ToInput() const;

    // Grab counts as an attack here, while Jump and Defend do not.
    bool HasAttack() const { return SpecialAttack || NormalAttack || Grab || HeavyAttack; }
};
VORLAN_DESCRIBE(CharacterInput, (), (Directional, Jump, SpecialAttack, NormalAttack, Defend, Grab, HeavyAttack))
static_assert(std::has_unique_object_representations_v<CharacterInput>);

}  // namespace vorlan::sim
