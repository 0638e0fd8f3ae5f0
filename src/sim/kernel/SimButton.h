/*
 * Works out held and just pressed from tick stamps: the later stamp wins, and a press counts as
 * new only until Update moves on to another tick.
 */
#pragma once

#include "base/Describe.h"

#include <cstdint>

namespace vorlan::sim {

// A button with the ticks at which it last went up and down.
struct SimButton {
    int32_t frameUp;
    int32_t frameDown;
    int32_t frameCurrent;

    SimButton() = default;
    constexpr SimButton(bool down) : frameUp(down ? 0 : 1), frameDown(down ? 1 : 0), frameCurrent(1) {}

    constexpr bool IsDown() const { return frameDown > frameUp; }
    constexpr bool WasPressed() const { return frameDown > 0 && frameDown == frameCurrent; }
    constexpr operator bool() const { return IsDown(); }

    constexpr void Update(int32_t tick, bool down) {
        frameCurrent = tick;
        // A zeroed button has equal stamps, so without this its first press, say at tick 7, would
        // not register.
        bool isFresh = frameUp == 0 && frameDown == 0;
        if (down && (frameUp > frameDown || isFresh)) frameDown = tick;
        if (!down && frameDown > frameUp) frameUp = tick;
    }
};
VORLAN_DESCRIBE(SimButton, (), (frameUp, frameDown, frameCurrent))

}  // namespace vorlan::sim
