#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

// Amounts, times and IDs as players read them.
namespace vorlan {

std::string InThousands(int64_t number);                                                // "14,000"
std::string ToUserString(std::chrono::milliseconds span, bool alwaysShowDays = false);  // "1d 02:03:04"
std::string InWords(std::chrono::minutes span);                                         // "3 hours 15 minutes"
std::string ToUserString(double number);                                                // "1.5", or "1,5" in German
int WholeDamage(float percent);                                                         // a scratch counts as 1
std::string InFours(std::string_view playerId);                                         // "4827 1930"

}  // namespace vorlan
