#include "engine/drawing/MainLoop.h"

#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace vorlan {

void RunUntilQuit(Engine& engine, Window& window) {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    constexpr double LongestStep = 0.25;  // after the device slept, the game goes on where it was
    engine.random.seed(std::random_device()());
    Clock::time_point last = Clock::now();
    while (!engine.IsQuitting()) {
        const Clock::time_point now = Clock::now();
        const double passed = std::min(Seconds(now - last).count(), LongestStep);
        last = now;
        const auto sinceStart = std::chrono::milliseconds(int64_t((engine.time.unscaledElapsed + passed) * 1000));
        engine.time.utcAtStart =
            std::chrono::time_point_cast<std::chrono::milliseconds>(std::chrono::system_clock::now()) +
            Platform::Current().clockAhead - sinceStart;
        engine.Step(float(passed));
        window.Present();
        const int rate = Platform::Current().targetFrameRate;
        if (rate > 0)
            std::this_thread::sleep_until(now + std::chrono::duration_cast<Clock::duration>(Seconds(1.0 / rate)));
    }
}

}  // namespace vorlan
