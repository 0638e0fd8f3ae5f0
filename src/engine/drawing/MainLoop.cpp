#include "engine/drawing/MainLoop.h"

#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

namespace vorlan {
namespace {

using Milliseconds = std::chrono::milliseconds;

}  // namespace

// It goes on while the device sleeps, and players can't turn it.
static Milliseconds TimeSinceBoot() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return std::chrono::duration_cast<Milliseconds>(
        std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec));
}

static UtcTime DeviceTime() { return std::chrono::time_point_cast<Milliseconds>(std::chrono::system_clock::now()); }

void RunUntilQuit(Engine& engine, Window& window) {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    constexpr double LongestStep = 0.25;  // after the device slept, the game goes on where it was
    engine.random.seed(std::random_device()());
    const UtcTime timeOfBoot = DeviceTime() - TimeSinceBoot();
    Clock::time_point last = Clock::now();
    while (!engine.IsQuitting()) {
        const Clock::time_point now = Clock::now();
        const double passed = std::min(Seconds(now - last).count(), LongestStep);
        last = now;
        const Milliseconds sinceStart(int64_t((engine.time.unscaledElapsed + passed) * 1000));
        engine.time.utcAtStart = timeOfBoot + TimeSinceBoot() + Platform::Current().clockAhead - sinceStart;
        engine.Step(float(passed));
        window.Present();
        const int rate = Platform::Current().targetFrameRate;
        if (rate > 0)
            std::this_thread::sleep_until(now + std::chrono::duration_cast<Clock::duration>(Seconds(1.0 / rate)));
    }
}

}  // namespace vorlan
