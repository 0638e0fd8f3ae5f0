#include "input/LocalInput.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "match/flow/GameManager.h"

#include <utility>

namespace vorlan {

VORLAN_COMPONENT(LocalInput, Component, (inputControlManager), ())

sim::Input LocalInput::GetInput(int) const {
    const InputControlManager* manager =
        inputControlManager ? inputControlManager.Get() : InputControlManager::Instance();
    return manager ? manager->DeliverInput() : sim::Input{};
}

static void AddButtons(sim::Input& input, const sim::Input& others) {
    using sim::Input;
    for (auto button :
        {&Input::Jump, &Input::SpecialAttack, &Input::NormalAttack, &Input::Defend, &Input::Grab, &Input::HeavyAttack})
        if ((others.*button).IsDown()) input.*button = true;
}

// Two thumbs are never quite at once. The stick says what a special does, so one at rest gets a moment to follow.
void LocalInput::AwaitDirection(sim::Input& input) {
    constexpr double Patience = 0.03;  // seconds
    const double now = Time().unscaledElapsed;
    const bool wasDown = std::exchange(isSpecialDown, input.SpecialAttack.IsDown());
    if (isSpecialDown && !wasDown) specialSince = now;
    if (!specialSince) return;
    const bool isOver = input.Directional != sim::FixedVector2{0, 0} || now - *specialSince > Patience;
    input.SpecialAttack = isOver;  // also if it was let go since
    if (isOver) specialSince.reset();
}

std::pair<sim::Input, sim::SimInputFlags> LocalInput::PollInput(int player) {
    isHeard = true;
    sim::Input input = GetInput(player);
    AddButtons(input, missed);
    AwaitDirection(input);
    return {input, sim::SimInputFlags::Repeatable};
}

void LocalInput::OnLateFrame() {
    if (std::exchange(isHeard, false) || !GameManager::SimRunning()) missed = {};
    else AddButtons(missed, GetInput(0));
}

}  // namespace vorlan
