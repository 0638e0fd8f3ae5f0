/*
 * Turns an Input into the plain record of held buttons that a character keeps, and back again.
 */
#include "sim/records/CharacterInput.h"

#include "sim/records/Input.h"

namespace vorlan::sim {

CharacterInput CharacterInput::FromInput(const Input& input) {
    // These values are positional, so they must follow the order of the struct's fields; two
    // swapped buttons would still compile.
    return {input.Directional, input.Jump.IsDown(), input.SpecialAttack.IsDown(), input.NormalAttack.IsDown(),
        input.Defend.IsDown(), input.Grab.IsDown(), input.HeavyAttack.IsDown()};
}

Input CharacterInput::ToInput() const {
    return {.Directional = Directional,
        .Jump = bool(Jump),
        .SpecialAttack = bool(SpecialAttack),
        .NormalAttack = bool(NormalAttack),
        .Defend = bool(Defend),
        .Grab = bool(Grab),
        .HeavyAttack = bool(HeavyAttack)};
}

}  // namespace vorlan::sim
