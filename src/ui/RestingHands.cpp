#include "ui/RestingHands.h"

#include "engine/devices/Devices.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

namespace vorlan {

VORLAN_COMPONENT(RestingHands, Component, (group), ())

void RestingHands::OnEnable() {
    shownAt = Time().unscaledElapsed;
    group->interactable = false;
}

void RestingHands::OnFrame() {
    constexpr double TimeToSee = 0.25, Rest = 0.7;  // nobody strikes more slowly
    const double now = Time().unscaledElapsed;
    if (now - shownAt > TimeToSee && now - Devices::Current().LastPress() > Rest) group->interactable = true;
}

}  // namespace vorlan
