/*
 * Converts between UTC times and decimal text that holds 100-nanosecond steps since the year 1 and
 * a mark for UTC.
 */
#include "player/account/BinaryDate.h"

#include <charconv>

namespace vorlan {
namespace {

using Steps = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
// Bit 62 is the mark; the mask keeps the 62 bits below it.
constexpr int64_t Utc = int64_t(1) << 62, WithoutClock = Utc - 1;
constexpr std::chrono::sys_days YearOne(std::chrono::year(1) / 1 / 1);

}  // namespace

std::string ToBinaryDate(UtcTime time) {
    return std::to_string(std::chrono::duration_cast<Steps>(time - YearOne).count() | Utc);
}

UtcTime FromBinaryDate(const std::string& text) {
    // Stays 0 for unreadable text.
    int64_t steps = 0;
    std::from_chars(text.data(), text.data() + text.size(), steps);
    return YearOne + std::chrono::duration_cast<std::chrono::milliseconds>(Steps(steps & WithoutClock));
}

}  // namespace vorlan
