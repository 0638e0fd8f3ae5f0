/*
 * Turns amounts, time spans and IDs into the strings players read. Signs and unit words come from
 * LocalizationManager, with English signs to fall back on.
 */
#include "app/Numbers.h"

#include "app/LocalizationManager.h"
#include "base/Log.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>

namespace vorlan {

std::string InThousands(int64_t number) {
    const std::string sign = LocalizationManager::GetLocalizedValue("general.thousands_sign", ",");
    std::string text = std::to_string(number);
    const ptrdiff_t first = number < 0 ? 1 : 0;
    // Goes from the right, so an insertion doesn't shift the places still to come. For -1000 the
    // place is 2, beyond `first`, giving "-1,000"; for -100 it is 1 and no sign goes in.
    for (ptrdiff_t place = ptrdiff_t(text.size()) - 3; place > first; place -= 3) text.insert(size_t(place), sign);
    return text;
}

std::string ToUserString(std::chrono::milliseconds span, bool alwaysShowDays) {
    // Cuts off fractions of a second and shows a span that is over as zero.
    const int64_t seconds = std::max<int64_t>(span.count() / 1000, 0);
    const int64_t wholeDays = seconds / 86400;
    const std::string time = Format("{0:00}:{1:00}:{2:00}", {seconds / 3600 % 24, seconds / 60 % 60, seconds % 60});
    if (wholeDays == 0 && !alwaysShowDays) return time;
    return Format("{0}{1} {2}", {wholeDays, LocalizationManager::GetLocalizedValue("general.day_sign", "d"), time});
}

static std::string Count(int64_t number, const std::string& unit) {
    // Only 1 takes the singular key: 0 and 15 both use "general.minutes".
    return LocalizationManager::FormatLocalizedValue("general." + unit + (number == 1 ? "" : "s"), {number});
}

std::string InWords(std::chrono::minutes span) {
    const int64_t hours = span.count() / 60, minutes = span.count() % 60;
    if (hours == 0) return Count(minutes, "minute");
    return Count(hours, "hour") + (minutes == 0 ? "" : " " + Count(minutes, "minute"));
}

std::string ToUserString(double number) {
    char digits[32];
    // Fifteen significant digits hide binary rounding: 0.1 + 0.2 reads "0.3". to_chars writes no
    // terminator, so the end pointer bounds the text.
    std::string text(
        digits, std::to_chars(std::begin(digits), std::end(digits), number, std::chars_format::general, 15).ptr);
    if (const size_t point = text.find('.'); point != text.npos)
        text.replace(point, 1, LocalizationManager::GetLocalizedValue("general.decimal_sign", "."));
    return text;
}

int WholeDamage(float percent) {
    constexpr float Most = 1e9f;  // others write into their records what they like
    // Clamped before the cast, because converting a float beyond int's range is undefined.
    return int(std::ceil(std::clamp(percent, 0.0f, Most)));
}

std::string InFours(std::string_view playerId) {
    std::string text(playerId);
    // Steps by five, as the inserted blank counts too. Eight digits become nine characters, so
    // place 9 is past the end and no blank trails.
    for (size_t place = 4; place < text.size(); place += 5) text.insert(place, 1, ' ');
    return text;
}

}  // namespace vorlan
