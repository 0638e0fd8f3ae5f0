/*
 * Formats waiting times and finds weekdays by calendar arithmetic in UTC, where chrono's weekday
 * differences are 0 to 6 days.
 */
#include "app/Dates.h"

#include "base/Log.h"

#include <algorithm>

namespace vorlan {

using std::chrono::days;

std::string ToUserString(std::chrono::milliseconds span, bool alwaysShowDays) {
    // Parts of a second are cut off, and a time that has run out shows as zero.
    const int64_t seconds = std::max<int64_t>(span.count() / 1000, 0);
    const int64_t wholeDays = seconds / 86400;
    const std::string time = Format("{0:00}:{1:00}:{2:00}", {seconds / 3600 % 24, seconds / 60 % 60, seconds % 60});
    return wholeDays > 0 || alwaysShowDays ? Format("{0}d {1}", {wholeDays, time}) : time;
}

UtcTime GetLastDateOfWeekDay(UtcTime date, std::chrono::weekday day) {
    return date - (std::chrono::weekday(std::chrono::floor<days>(date)) - day);  // a difference is never negative
}

UtcTime GetNextDateOfWeekDay(UtcTime date, std::chrono::weekday day, bool includeCurrent) {
    // Without the current day the search starts a day later: from a Friday to Friday that is 1 + 6
    // = 7 days.
    const UtcTime first = includeCurrent ? date : date + days(1);
    return first + (day - std::chrono::weekday(std::chrono::floor<days>(first)));
}

UtcTime StartOfWeek(UtcTime date, std::chrono::weekday firstDay) {
    return std::chrono::floor<days>(GetLastDateOfWeekDay(date, firstDay));
}

}  // namespace vorlan
