#pragma once

#include "engine/objects/FrameTime.h"

#include <chrono>
#include <string>

// Weeks and waiting times as the store, chests and seasons count them.
namespace vorlan {

std::string ToUserString(std::chrono::milliseconds span, bool alwaysShowDays = false);  // "1d 02:03:04"

UtcTime StartOfWeek(UtcTime date, std::chrono::weekday firstDay);  // at midnight
// The same time of day on that weekday: the last one before, or the date itself.
UtcTime GetLastDateOfWeekDay(UtcTime date, std::chrono::weekday day);
UtcTime GetNextDateOfWeekDay(UtcTime date, std::chrono::weekday day, bool includeCurrent);

}  // namespace vorlan
