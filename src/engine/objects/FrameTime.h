#pragma once

#include <chrono>
#include <cstdint>

namespace vorlan {

using UtcTime = std::chrono::sys_time<std::chrono::milliseconds>;

// The clocks of the game. They stand still during a frame and move when the engine is stepped.
struct FrameTime {
    int64_t frame = 0;  // counts rendered frames
    float delta = 0;    // seconds since the last frame, times `scale`
    float unscaledDelta = 0;
    double elapsed = 0;  // the sum of all `delta`
    double unscaledElapsed = 0;
    float scale = 1;
    float fixedStep = 0.02f;
    UtcTime utcAtStart{std::chrono::sys_days{std::chrono::year{2024} / 1 / 1}};  // whoever has a real clock sets it

    UtcTime Utc() const { return utcAtStart + std::chrono::milliseconds(int64_t(unscaledElapsed * 1000)); }

    void Advance(float seconds) {
        ++frame;
        unscaledDelta = seconds;
        delta = seconds * scale;
        unscaledElapsed += unscaledDelta;
        elapsed += delta;
    }
};

}  // namespace vorlan
