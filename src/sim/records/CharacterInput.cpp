#include "sim/records/CharacterInput.h"

#include "base/Log.h"
#include "sim/records/Input.h"

namespace vorlan::sim {

CharacterInput CharacterInput::FromInput(const Input& input) {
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

std::string CharacterInput::ToString() const {
    std::string stick = Format("({0}, {1})", {Directional.X.ToDouble(), Directional.Y.ToDouble()});
    return Format(
        "Directional: {0}, Defend: {1}, Jump: {2}, NormalAttack: {3}, SpecialAttack: {4}, Grab: {5}, HeavyAttack: {6}",
        {stick, bool(Defend), bool(Jump), bool(NormalAttack), bool(SpecialAttack), bool(Grab), bool(HeavyAttack)});
}

}  // namespace vorlan::sim
