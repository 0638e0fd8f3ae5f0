#pragma once

#include <chrono>
#include <cstdint>
#include <string>

// Amounts and times as players read them.
namespace vorlan {

std::string InThousands(int64_t number);                                                // "14 000"
std::string ToUserString(std::chrono::milliseconds span, bool alwaysShowDays = false);  // "1d 02:03:04"

}  // namespace vorlan
