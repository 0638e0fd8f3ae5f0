/*
 * Runs the game frame by frame: it measures the time since the last frame, sets the engine's
 * clock, steps it, presents the window and sleeps until the next frame is due. Quitting is looked
 * at between frames, so a frame once begun is finished.
 */
#include "engine/drawing/MainLoop.h"

#include "base/Time.h"
#include "engine/drawing/FramePace.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace vorlan {
namespace {

using Milliseconds = std::chrono::milliseconds;

}  // namespace

static UtcTime DeviceTime() { return std::chrono::time_point_cast<Milliseconds>(std::chrono::system_clock::now()); }

void RunUntilQuit(Engine& engine, Window& window) {
    using Clock = FramePace::Clock;
    constexpr double LongestStep = 0.25;  // after the device slept, the game goes on where it was
    engine.random.seed(std::random_device()());
    // Read from the device's clock once; after that UTC follows the time since boot, so setting
    // the clock during play doesn't move it.
    const UtcTime timeOfBoot = DeviceTime() - TimeSinceBoot();
    FramePace pace;
    Clock::time_point last = Clock::now();
    while (!engine.IsQuitting()) {
        const Clock::time_point now = Clock::now();
        const double passed = std::min(std::chrono::duration<double>(now - last).count(), LongestStep);
        last = now;
        // A step that was cut short leaves game time behind the real clock, so the start is worked
        // out anew each frame. With 10 s elapsed and 0.016 passed, it lies 10016 ms before the
        // present UTC.
        const Milliseconds sinceStart(int64_t((engine.time.unscaledElapsed + passed) * 1000));
        engine.time.utcAtStart = timeOfBoot + TimeSinceBoot() + Platform::Current().clockAhead - sinceStart;
        engine.Step(float(passed));
        window.Present();
        int rate = Platform::Current().targetFrameRate;
        if (rate < 0 && !IsWindowSeen()) rate = 60;  // no display sets the pace then
        // A rate of 0, or a negative one while the window is seen, skips the sleep and leaves the
        // pace to Present.
        if (rate > 0) std::this_thread::sleep_until(pace.NextFrame(Clock::now(), rate));
    }
}

}  // namespace vorlan
