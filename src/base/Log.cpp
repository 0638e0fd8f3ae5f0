#include "base/Log.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <utility>

namespace vorlan {

static std::mutex sinkMutex;
static LogSink currentSink;

// "0.0" for one decimal place, "00" for at least two digits. What isn't a number stays as it is.
static std::string FormatNumber(const std::string& text, std::string_view pattern) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    if (text.empty() || *end != '\0' || pattern.size() > 20) return text;
    const size_t point = std::min(pattern.find('.'), pattern.size());
    const int decimals = int(pattern.size() - point) - (point < pattern.size());
    const int width = int(point) + (decimals > 0 ? decimals + 1 : 0) + (number < 0);
    char result[400];
    std::snprintf(result, sizeof(result), "%0*.*f", width, decimals, number);
    return result;
}

std::string Format(std::string_view format, std::initializer_list<LogArgument> arguments) {
    std::string result;
    for (size_t i = 0; i < format.size(); ++i) {
        const size_t end = format[i] == '{' ? format.find('}', i) : std::string_view::npos;
        std::string_view place = end == std::string_view::npos ? "" : format.substr(i + 1, end - i - 1);
        std::string_view pattern;
        if (size_t colon = place.find(':'); colon != std::string_view::npos) {
            pattern = place.substr(colon + 1);
            place = place.substr(0, colon);
        }
        size_t index = 0;
        auto [stop, error] = std::from_chars(place.data(), place.data() + place.size(), index);
        const bool isPlace = !place.empty() && error == std::errc() && stop == place.data() + place.size();
        if (isPlace && index < arguments.size() && pattern.find_first_not_of("0.") == std::string_view::npos) {
            const std::string& text = arguments.begin()[index].text;
            result += pattern.empty() ? text : FormatNumber(text, pattern);
            i = end;
        } else {
            result += format[i];
        }
    }
    return result;
}

// Strangers can give a server a thousand reasons to complain in a second, and its log lies on a disk.
static bool MayPrint(LogLevel level) {
    constexpr int MostInMinute = 100;  // of warnings, and of errors
    static int64_t last = 0;
    static std::array<int, 4> counts;
    if (level != LogLevel::Warning && level != LogLevel::Error) return true;
    const int64_t minute = std::chrono::steady_clock::now().time_since_epoch() / std::chrono::minutes(1);
    if (std::exchange(last, minute) != minute &&
        std::ranges::any_of(std::exchange(counts, {}), [](int count) { return count > MostInMinute; }))
        std::fputs("warning: There was more to say than this log takes.\n", stderr);
    return ++counts[size_t(level)] <= MostInMinute;
}

void Log(LogLevel level, std::string_view message) {
    std::scoped_lock lock(sinkMutex);
    if (currentSink) return currentSink(level, message);
    if (!MayPrint(level)) return;
    static constexpr const char* Prefixes[] = {"", "warning: ", "error: ", "fault: "};
    std::fprintf(stderr, "%s%.*s\n", Prefixes[size_t(level)], int(message.size()), message.data());
}

LogSink SetLogSink(LogSink sink) {
    std::scoped_lock lock(sinkMutex);
    return std::exchange(currentSink, std::move(sink));
}

LogCapture::LogCapture() {
    previous = SetLogSink([this](LogLevel level, std::string_view message) {
        text.append(message).append("\n");
        if (level >= LogLevel::Error) errors.append(message).append("\n");
    });
}

LogCapture::~LogCapture() { SetLogSink(std::move(previous)); }

}  // namespace vorlan
