#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

namespace vorlan {

enum class LogLevel {
    Info,
    Warning,
    Error,
    Fault  // of the program or its content, which it has outlived. Whoever tests it counts it as a failure
};

// What replaces a "{0}" in a message.
class LogArgument {
public:
    LogArgument(std::string_view text) : text(text) {}
    LogArgument(const std::string& text) : text(text) {}
    LogArgument(const char* text) : text(text) {}
    LogArgument(bool value) : text(value ? "true" : "false") {}
    template <class Number>
        requires std::is_arithmetic_v<Number>
    LogArgument(Number value) : text(std::to_string(value)) {}

    std::string text;
};

// Puts the arguments in the places of "{0}", "{1}" and so on; "{0:0.0}" and "{0:00}" say how a number looks. Formats also
// come from translations and servers: a place without an argument stays as it stands.
std::string Format(std::string_view format, std::initializer_list<LogArgument> arguments);

// Of a kind are messages that only differ by their arguments.
void Log(LogLevel level, std::string_view message, std::string_view kind = {});

template <class... Arguments>
void LogInfo(std::string_view format, const Arguments&... arguments) {
    Log(LogLevel::Info, Format(format, {arguments...}), format);
}
template <class... Arguments>
void LogWarning(std::string_view format, const Arguments&... arguments) {
    Log(LogLevel::Warning, Format(format, {arguments...}), format);
}
template <class... Arguments>
void LogError(std::string_view format, const Arguments&... arguments) {
    Log(LogLevel::Error, Format(format, {arguments...}), format);
}
template <class... Arguments>
void LogFault(std::string_view format, const Arguments&... arguments) {
    Log(LogLevel::Fault, Format(format, {arguments...}), format);
}

// Sends the log elsewhere, for a test or a window of the game. Without a sink it goes to the standard error stream.
using LogSink = std::function<void(LogLevel, std::string_view)>;
LogSink SetLogSink(LogSink sink);

// Collects the log as long as it lives.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::string text;    // a line a message
    std::string errors;  // the same of errors and faults

private:
    LogSink previous;
};

}  // namespace vorlan
