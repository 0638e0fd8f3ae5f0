#include "engine/drawing/FramePace.h"

#include <gtest/gtest.h>

#include <vector>

namespace vorlan {
namespace {

using namespace std::chrono_literals;
using Time = FramePace::Clock::time_point;

// Plays for a minute on a display that shows a picture at each of its refreshes, and holds whoever has drawn one until then.
// Without any it only tells when frames begin.
std::vector<Time> Play(int rate, std::chrono::nanoseconds refresh = 0ns) {
    constexpr std::chrono::microseconds Drawing = 4ms, TimeToWakeUp = 80us, LongFrame = 300ms;
    FramePace pace;
    std::vector<Time> times;
    for (Time now{1h}; now < Time(1h + 1min);) {
        if (refresh == 0ns) times.push_back(now);
        now += times.size() == 100 ? LongFrame : Drawing;
        if (refresh > 0ns) {
            now += refresh - now.time_since_epoch() % refresh;
            times.push_back(now);
            now += times.size() % 2 * TimeToWakeUp;
        }
        const Time next = pace.NextFrame(now, rate);
        if (next > now) now = next + TimeToWakeUp;
    }
    return times;
}

TEST(FramePaceTest, MissesNoRefreshOfADisplayThatIsAboutAsFast) {
    for (const auto refresh : {16'683'350ns, 16'666'667ns, 16'661'113ns}) {  // 59.94, 60 and 60.02 Hz
        const std::vector<Time> shown = Play(60, refresh);
        for (size_t i = 101; i < shown.size(); ++i)
            ASSERT_EQ(shown[i] - shown[i - 1], refresh) << i << " at " << refresh.count();
    }
}

TEST(FramePaceTest, KeepsTheRateAndNeverHurriesAfterALongFrame) {
    for (int rate : {30, 60, 120}) {
        const std::vector<Time> begun = Play(rate);
        const auto usual = std::chrono::nanoseconds(1s) / rate;
        EXPECT_NEAR(double(begun.size()), 60 * rate - 0.3 * rate, 2);
        for (size_t i = 2; i < begun.size(); ++i) ASSERT_GT(begun[i] - begun[i - 1], usual - 100us) << i;
    }
}

}  // namespace
}  // namespace vorlan
