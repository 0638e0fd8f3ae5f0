/*
 * Checks that the accepted spellings of one moment give the same time, and that broken ones give
 * none.
 */
#include "base/Time.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(Time, IsReadInAllItsForms) {
    const UtcTime ten = std::chrono::sys_days(std::chrono::year(2024) / 5 / 6) + std::chrono::hours(10);
    EXPECT_EQ(FormatTime(ten), "2024-05-06T10:00:00Z");
    EXPECT_EQ(ParseTime("2024-05-06T10:00:00Z"), ten);
    EXPECT_EQ(ParseTime("2024-05-06T10:00:00.25Z"), ten + std::chrono::milliseconds(250));
    EXPECT_EQ(ParseTime("2024-05-06T12:30:00+02:30"), ten);
    // 23:00 and 11 hours make 34, which is 10:00 on the next day.
    EXPECT_EQ(ParseTime("2024-05-05T23:00:00-11:00"), ten);
    EXPECT_EQ(ParseTime("2024-05-06"), ten - std::chrono::hours(10));
    // Among these are a time without its "Z", a sign too many, and a minus where a digit belongs.
    for (const char* wrong : {"", "today", "2024-02-30", "2024-05-06T25:00:00Z", "2024-05-06T10:00:00", "2024-5-6",
             "2024-05-06T10:00:00Z!", "2024-05-06T-1:00:00Z"})
        EXPECT_EQ(ParseTime(wrong), std::nullopt) << wrong;
}

}  // namespace
}  // namespace vorlan
