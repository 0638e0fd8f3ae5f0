#pragma once

#include "base/Time.h"

#include <string>

// Days as players' records and this device keep them: the steps of 100 nanoseconds since the year 1, as text. The two
// highest bits say whose clock it was.
namespace vorlan {

std::string ToBinaryDate(UtcTime time);
UtcTime FromBinaryDate(const std::string& text);  // of nothing readable the year 1

}  // namespace vorlan
