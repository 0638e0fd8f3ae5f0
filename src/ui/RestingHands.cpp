/*
 * Keeps a group closed from OnEnable until enough time has passed both since then and since the
 * last press, then opens it. OnFrame counts new presses in as well. It reads the unscaled clock,
 * so a change of the time scale doesn't stretch the wait.
 */
#include "ui/RestingHands.h"

#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

#include <algorithm>
#include <array>

namespace vorlan {

VORLAN_COMPONENT(RestingHands, Component, (group, timeToSee), ())

void RestingHands::OnEnable() {
    shownAt = Time().unscaledElapsed;
    lastBlow = Devices::Current().LastPress();
    group->interactable = false;
}

// Keys that only lead somewhere press nothing.
static bool MayPressSomething() {
    InputMap& inputs = InputMap::Current();
    const InputPlayer& everybody = inputs.Player(inputs.PlayerCount() - 1);
    const auto wentDown = [&](const char* action) { return everybody.WentDown(action); };
    const bool hasPressedKey =
        inputs.IsReady() && std::ranges::any_of(std::array{"Submit", "NextStep", "ChooseFighter"}, wentDown);
    return hasPressedKey || std::ranges::any_of(Devices::Current().Touches(), &TouchPoint::isNew);
}

void RestingHands::OnFrame() {
    constexpr double Rest = 0.7;  // nobody strikes more slowly
    const double now = Time().unscaledElapsed;
    if (MayPressSomething()) lastBlow = now;
    // Shown at 10 s after a press at 9.8, it opens just after 10.5, not 10.25. Nothing closes it
    // again before the next OnEnable.
    if (now - shownAt > timeToSee && now - lastBlow > Rest) group->interactable = true;
}

}  // namespace vorlan
