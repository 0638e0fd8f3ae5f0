/*
 * Adds the buttons pressed in frames without a poll to the next input. PollInput marks the frame
 * as heard, and OnLateFrame then drops or extends the collection.
 */
#include "input/LocalInput.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"

#include <utility>

namespace vorlan {

VORLAN_COMPONENT(LocalInput, Component, (inputControlManager), ())

sim::Input LocalInput::GetInput(int) const {
    const InputControlManager* manager =
        inputControlManager ? inputControlManager.Get() : InputControlManager::Instance();
    return manager ? manager->DeliverInput() : sim::Input{};
}

// A button that is down in either input ends up down; this takes none away.
static void AddButtons(sim::Input& input, const sim::Input& others) {
    using sim::Input;
    for (auto button :
        {&Input::Jump, &Input::SpecialAttack, &Input::NormalAttack, &Input::Defend, &Input::Grab, &Input::HeavyAttack})
        if ((others.*button).IsDown()) input.*button = true;
}

std::pair<sim::Input, sim::SimInputFlags> LocalInput::PollInput(int player) {
    isHeard = true;
    sim::Input input = GetInput(player);
    AddButtons(input, missed);
    return {input, sim::SimInputFlags::Repeatable};
}

void LocalInput::OnLateFrame() {
    // The exchange stands first so the mark is cleared in any case.
    if (std::exchange(isHeard, false) || !GameManager::SimRunning()) missed = {};
    else AddButtons(missed, GetInput(0));
}

}  // namespace vorlan
