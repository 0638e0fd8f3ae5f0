/*
 * Packs one player's input into a few bytes, unpacks it again, and filters inputs by a set of
 * allowed actions. Writing and reading go through the same steps in the same order, direction
 * first and then the buttons of one shared table, so the two sides agree without any field tags.
 * Filtering is separate from this and works on an unpacked Input.
 */
#include "sim/records/Input.h"

#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimRelayMessages.h"

#include <stdexcept>

namespace vorlan::sim {

// The order here is the order of the bits on the wire. Moving an entry makes old and new bytes
// disagree, and a new button has to be added here to travel at all.
static constexpr SimButton Input::* Buttons[] = {
    &Input::Jump, &Input::SpecialAttack, &Input::NormalAttack, &Input::Defend, &Input::Grab, &Input::HeavyAttack};

std::vector<uint8_t> WriteInput(const Input& input) {
    // Two 64-bit coordinates and six buttons make 134 bits, so MaxInputBytes must be at least 17.
    static_assert(2 * 64 + std::size(Buttons) <= 8 * MaxInputBytes);
    SimBitStream stream = SimBitStream::ForWriting(MaxInputBytes);
    // A copy, since Serialize also does the reading and wants a value it may change, while input
    // is const.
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
    // Checked once, after all reads: a failure drops the fields already read too, so nobody acts
    // on half an input.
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
    // Reached only by a number outside the enum, such as 7 cast to InputActions.
    throw std::logic_error(
        "Action " + std::to_string(int(action)) + " has not been implemented inside the InputInfo object!");
}

// Changes its own copy, so the caller keeps the unfiltered input. A forbidden direction becomes a
// centred stick.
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

}  // namespace vorlan::sim
