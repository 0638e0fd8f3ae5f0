/*
 * Uses up a limit, moves the clock back, forward or not at all, and checks who may go on.
 */
#include "net/Limit.h"

#include <gtest/gtest.h>

using namespace vorlan;
using namespace std::chrono_literals;

// Three at once, and then one a minute.
TEST(Limit, LastsNoLongerThanItsSpanWhateverTheClockDoes) {
    for (const auto step : {-24h, -1h, 0h, 24h}) {
        SCOPED_TRACE(step.count());
        Limit limit(3, 1min);
        UtcTime now{1000h};
        for (int i = 0; i < 3; ++i) EXPECT_TRUE(limit.Take("one", now));
        EXPECT_FALSE(limit.Take("one", now));
        EXPECT_TRUE(limit.IsSpent("one", now));
        // Four would reach 4 min ahead, beyond the span of 3. A refusal takes nothing, so three
        // still fit.
        EXPECT_FALSE(limit.Take("another", now, 4));
        EXPECT_TRUE(limit.Take("another", now, 3));
        now += step;
        // After -1h the mark lies 63 min ahead, which only a clock set back explains, so it's
        // dropped.
        EXPECT_EQ(limit.IsSpent("one", now), step == 0h);
        EXPECT_EQ(limit.Take("one", now), step != 0h);
        now += 1min;
        EXPECT_TRUE(limit.Take("one", now));
    }
}
