#pragma once

#include <cstdint>
#include <string>

namespace vorlan {

std::string InThousands(int64_t number);  // as players read it: "14 000"

}  // namespace vorlan
