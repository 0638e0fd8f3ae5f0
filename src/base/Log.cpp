/*
 * Fills the places of message formats and writes messages to the sink, or to the standard error
 * stream when there is none. One mutex guards the sink, the printing and the counts by kind, so
 * whole messages from several threads follow each other. LogCapture puts itself in as the sink and
 * hands the former one back at its end.
 */
#include "base/Log.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <mutex>
#include <utility>

namespace vorlan {

static std::mutex sinkMutex;
static LogSink currentSink;

// "0.0" for one decimal place, "00" for at least two digits. What isn't a number stays as it is.
static std::string FormatNumber(const std::string& text, std::string_view pattern) {
    char* end = nullptr;
    // The whole text has to be a number: "3.14159" passes, "Thor" leaves the end at the T and
    // comes back unchanged. An empty text would pass that test, so it is asked about separately.
    const double number = std::strtod(text.c_str(), &end);
    if (text.empty() || *end != '\0' || pattern.size() > 20) return text;
    const size_t point = std::min(pattern.find('.'), pattern.size());
    const int decimals = int(pattern.size() - point) - (point < pattern.size());
    // The width counts the point and the minus too: "00" with -7 gives 2 + 0 + 1 = 3 and so "-07".
    // "0.0" gives 1 decimal and width 3.
    const int width = int(point) + (decimals > 0 ? decimals + 1 : 0) + (number < 0);
    // Room for the largest double, 309 digits, with the few decimals that a pattern of at most 20
    // signs can ask for.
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
            // Only this one sign is copied, and the search goes on right behind it. So in "{{0}}"
            // the first brace stays and the "{0}" after it is still filled.
            result += format[i];
        }
    }
    return result;
}

// Strangers can give a server a thousand reasons to complain in a second. Its log lies on a disk, and whoever reads it looks
// for what else went wrong.
static size_t& PrintedInMinute(std::string_view kind) {
    static int64_t last = 0;
    static std::map<std::string, size_t, std::less<>> bytes;
    const int64_t minute = std::chrono::steady_clock::now().time_since_epoch() / std::chrono::minutes(1);
    // A new minute forgets the counts of the last one. These statics have no lock of their own:
    // the caller must hold sinkMutex.
    if (std::exchange(last, minute) != minute) bytes.clear();
    return bytes[std::string(kind)];
}

void Log(LogLevel level, std::string_view message, std::string_view kind) {
    constexpr size_t MostOfKind = 5'000;
    static constexpr const char* Prefixes[] = {"", "warning: ", "error: ", "fault: "};
    std::scoped_lock lock(sinkMutex);
    // A sink gets everything, without the limit below. It runs under the lock, so it must neither
    // log nor call SetLogSink.
    if (currentSink) return currentSink(level, message);
    const char* note = "";
    if (level != LogLevel::Info) {
        size_t& printed = PrintedInMinute(kind);
        // The message that crosses the limit is still printed whole, with the note; those after it
        // are dropped. Messages logged without a kind share one count.
        if (printed > MostOfKind) return;
        printed += message.size();
        if (printed > MostOfKind) note = " (What else there is of this is left out for a minute.)";
    }
    std::fprintf(stderr, "%s%.*s%s\n", Prefixes[size_t(level)], int(message.size()), message.data(), note);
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

// Captures must end in the reverse order of their beginning, or one would put back a sink whose
// capture is gone.
LogCapture::~LogCapture() { SetLogSink(std::move(previous)); }

}  // namespace vorlan
