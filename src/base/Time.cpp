/*
 * Turns points in time into text and back, and lets JSON use the same text. ParseTime goes through
 * its text once with a Reader, which remembers the first misfit, so most steps need no check of
 * their own and the verdict falls at the end.
 */
#include "base/Time.h"

#include <charconv>
#include <cstdio>
#include <ctime>

namespace vorlan {
namespace {

using namespace std::chrono;

// Takes a text apart from its beginning; once something doesn't fit, nothing fits any more.
class Reader {
public:
    explicit Reader(std::string_view text) : rest(text) {}

    int Number(size_t digits) {
        int value = 0;
        const char* end = rest.data() + std::min(digits, rest.size());
        auto [stop, error] = std::from_chars(rest.data(), end, value);
        // from_chars may stop early or accept a minus, so "5-" and "-1" are refused here, where
        // two digits are due. The size is compared first, because rest[0] needs a text that isn't
        // empty.
        isGood = isGood && rest.size() >= digits && error == std::errc() && stop == end && rest[0] != '-';
        rest.remove_prefix(size_t(end - rest.data()));
        return value;
    }
    bool Take(char sign) {
        if (rest.empty() || rest[0] != sign) return false;
        rest.remove_prefix(1);
        return true;
    }
    void Expect(char sign) { isGood = Take(sign) && isGood; }
    milliseconds Fraction() {
        int value = 0, unit = 100;
        // Digits count 100, 10 and 1 milliseconds, and from the fourth on nothing: "25" gives 200
        // + 50 = 250.
        for (; !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; rest.remove_prefix(1), unit /= 10)
            value += (rest[0] - '0') * unit;
        return milliseconds(value);
    }
    bool IsDone() const { return isGood && rest.empty(); }
    bool HasMore() const { return !rest.empty(); }

private:
    std::string_view rest;
    bool isGood = true;
};

}  // namespace

milliseconds TimeSinceBoot() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return duration_cast<milliseconds>(seconds(time.tv_sec) + nanoseconds(time.tv_nsec));
}

std::string FormatTime(UtcTime time) {
    // floor, not a cast towards zero, keeps times before 1970 right: one millisecond before it is
    // 23:59:59 of the day before, not a negative clock.
    const auto day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(floor<seconds>(time - day));
    char text[48];
    std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02dZ", int(date.year()), unsigned(date.month()),
        unsigned(date.day()), int(clock.hours().count()), int(clock.minutes().count()), int(clock.seconds().count()));
    return text;
}

std::optional<UtcTime> ParseTime(std::string_view text) {
    Reader reader(text);
    const year year(reader.Number(4));
    reader.Expect('-');
    const month month(unsigned(reader.Number(2)));
    reader.Expect('-');
    const year_month_day date(year, month, day(unsigned(reader.Number(2))));
    milliseconds clock{0};
    if (reader.HasMore()) {
        reader.Expect('T');
        const int hour = reader.Number(2);
        reader.Expect(':');
        const int minute = reader.Number(2);
        reader.Expect(':');
        const int second = reader.Number(2);
        // Second 60 is let through for leap seconds and becomes the first second of the next
        // minute.
        if (hour > 23 || minute > 59 || second > 60) return std::nullopt;
        clock = hours(hour) + minutes(minute) + seconds(second);
        if (reader.Take('.')) clock += reader.Fraction();
        const bool isAhead = reader.Take('+');
        if (isAhead || reader.Take('-')) {
            minutes offset = hours(reader.Number(2));
            reader.Expect(':');
            offset += minutes(reader.Number(2));
            // A clock that is ahead of UTC has to go back: 12:30 at +02:30 is 10:00. The result
            // may be negative or longer than a day; adding it to the date moves the day along.
            clock += isAhead ? -offset : offset;
        } else {
            reader.Expect('Z');
        }
    }
    // The date is checked before it is converted: 30 February has good digits but is no day.
    if (!reader.IsDone() || !date.ok()) return std::nullopt;
    return sys_days(date) + clock;
}

void JsonFormat<UtcTime>::Read(const JsonPlace& place, UtcTime& time) {
    const auto read = ParseTime(place.Text());
    // Fail must not return, since the next line needs a value.
    if (!read) place.Fail("expected a time like 2024-05-06T10:00:00Z");
    time = *read;
}

boost::json::value JsonFormat<UtcTime>::Write(const UtcTime& time) { return boost::json::value(FormatTime(time)); }

}  // namespace vorlan
