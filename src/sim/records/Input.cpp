#include "sim/records/Input.h"

#include "base/Log.h"
#include "sim/kernel/Serialize.h"

#include <stdexcept>

namespace vorlan::sim {
namespace {

constexpr SimButton Input::* Buttons[] = {
    &Input::Jump, &Input::SpecialAttack, &Input::NormalAttack, &Input::Defend, &Input::Grab, &Input::HeavyAttack};

std::string ToText(FixedVector2 vector) { return Format("({0}, {1})", {vector.X.ToDouble(), vector.Y.ToDouble()}); }

}  // namespace

std::string Input::ToString() const {
    return Format(
        "Directional: {0}, Defend: {1}, Jump: {2}, NormalAttack: {3}, HeavyAttack: {4}, SpecialAttack: {5}, Grab: {6}",
        {ToText(Directional), Defend.IsDown(), Jump.IsDown(), NormalAttack.IsDown(), HeavyAttack.IsDown(),
            SpecialAttack.IsDown(), Grab.IsDown()});
}

std::vector<uint8_t> WriteInput(const Input& input) {
    SimBitStream stream = SimBitStream::ForWriting(17);
    FixedVector2 directional = input.Directional;
    Serialize(stream, directional);
    for (auto button : Buttons) stream.Write((input.*button).IsDown(), 1);
    return stream.TakeBytes();
}

Input ReadInput(std::span<const uint8_t> bytes) {
    SimBitStream stream(bytes);
    Input input{};
    Serialize(stream, input.Directional);
    for (auto button : Buttons) input.*button = SimButton(stream.Read(1) != 0);
    return stream.Failed() ? Input{} : input;
}

bool InputInfo::ActionIsEnabled(InputActions action) const {
    switch (action) {
        case InputActions::Directional:
            return Directional;
        case InputActions::Jump:
            return Jump;
        case InputActions::SpecialAttack:
            return SpecialAttack;
        case InputActions::NormalAttack:
            return NormalAttack;
        case InputActions::Defend:
            return Defend;
        case InputActions::Grab:
            return Grab;
        case InputActions::HeavyAttack:
            return HeavyAttack;
    }
    throw std::logic_error(
        "Action " + std::to_string(int(action)) + " has not been implemented inside the InputInfo object!");
}

std::vector<InputActions> InputInfo::GetAllowedActions() const {
    std::vector<InputActions> allowed;
    for (InputActions action : {InputActions::Directional, InputActions::Defend, InputActions::Jump,
             InputActions::NormalAttack, InputActions::HeavyAttack, InputActions::SpecialAttack, InputActions::Grab})
        if (ActionIsEnabled(action)) allowed.push_back(action);
    return allowed;
}

Input InputInfo::CheckAllowedInput(Input input) const {
    if (!Directional) input.Directional = {0, 0};
    if (!Jump) input.Jump = false;
    if (!SpecialAttack) input.SpecialAttack = false;
    if (!NormalAttack) input.NormalAttack = false;
    if (!Defend) input.Defend = false;
    if (!Grab) input.Grab = false;
    if (!HeavyAttack) input.HeavyAttack = false;
    return input;
}

std::string InputInfo::ToString() const {
    return Format("Directional: {0}, Defend: {1}, Jump: {2}, NormalAttack: {3}, SpecialAttack: {4}, Grab: {5}",
        {bool(Directional), bool(Defend), bool(Jump), bool(NormalAttack), bool(SpecialAttack), bool(Grab)});
}

}  // namespace vorlan::sim
