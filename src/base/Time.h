#pragma once

#include "base/Json.h"

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

namespace vorlan {

using UtcTime = std::chrono::sys_time<std::chrono::milliseconds>;

// By a clock that goes on while the device sleeps, and that nobody can set.
std::chrono::milliseconds TimeSinceBoot();

// Times travel as text in whole seconds: 2024-05-06T10:00:00Z.
std::string FormatTime(UtcTime time);

// Reads that text, also one with fractions of a second, with an offset in place of the "Z", or with the date alone.
std::optional<UtcTime> ParseTime(std::string_view text);

template <>
struct JsonFormat<UtcTime> {
    static void Read(const JsonPlace& place, UtcTime& time);
    static boost::json::value Write(const UtcTime& time);
};

}  // namespace vorlan
