#include "base/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace vorlan {
namespace {

std::mutex sinkMutex;
LogSink currentSink;

}  // namespace

std::string Format(std::string_view format, std::initializer_list<LogArgument> arguments) {
    std::string result;
    for (size_t i = 0; i < format.size(); ++i) {
        size_t end = format[i] == '{' ? format.find('}', i) : std::string_view::npos;
        size_t index = 0;
        bool isPlace = end != std::string_view::npos && end > i + 1 && end <= i + 3;
        for (size_t k = i + 1; isPlace && k < end; ++k) {
            isPlace = format[k] >= '0' && format[k] <= '9';
            index = index * 10 + size_t(format[k] - '0');
        }
        if (isPlace && index < arguments.size()) {
            result += arguments.begin()[index].text;
            i = end;
        } else {
            result += format[i];
        }
    }
    return result;
}

void Log(LogLevel level, std::string_view message) {
    std::scoped_lock lock(sinkMutex);
    if (currentSink) return currentSink(level, message);
    const char* prefix = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    std::fprintf(stderr, "%s%.*s\n", prefix, int(message.size()), message.data());
}

LogSink SetLogSink(LogSink sink) {
    std::scoped_lock lock(sinkMutex);
    return std::exchange(currentSink, std::move(sink));
}

LogCapture::LogCapture() {
    previous = SetLogSink([this](LogLevel, std::string_view message) { text.append(message).append("\n"); });
}

LogCapture::~LogCapture() { SetLogSink(std::move(previous)); }

}  // namespace vorlan
