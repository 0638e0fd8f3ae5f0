/*
 * Checks the texts of waiting times and the weekday searches on fixed dates, with 15:00 as the
 * time of day to show which functions keep it and which go back to midnight.
 */
#include "app/Dates.h"

#include <gtest/gtest.h>

namespace vorlan {

using namespace std::chrono;
using namespace std::chrono_literals;

TEST(Dates, TellWaitingTimes) {
    EXPECT_EQ(ToUserString(days(1) + 2h + 3min + 4s), "1d 02:03:04");
    EXPECT_EQ(ToUserString(59s), "00:00:59");
    EXPECT_EQ(ToUserString(59s, true), "0d 00:00:59");
    EXPECT_EQ(ToUserString(-5s), "00:00:00");
}

TEST(Dates, FindWeekdays) {
    const UtcTime sunday = sys_days(2026y / March / 1) + 15h, friday = sys_days(2026y / March / 6) + 15h;
    // Sunday is six days after Monday, so the week began in the month before.
    EXPECT_EQ(StartOfWeek(sunday, Monday), sys_days(2026y / February / 23));
    EXPECT_EQ(StartOfWeek(friday, Friday), sys_days(2026y / March / 6));
    EXPECT_EQ(GetLastDateOfWeekDay(friday, Sunday), sunday);
    EXPECT_EQ(GetNextDateOfWeekDay(friday, Friday, true), friday);
    EXPECT_EQ(GetNextDateOfWeekDay(friday, Friday, false), friday + days(7));
    EXPECT_EQ(GetNextDateOfWeekDay(friday, Saturday, false), friday + days(1));
}

}  // namespace vorlan
