#pragma once

#include <string_view>
#include <vector>

namespace vorlan {

// The parts of "1.4.12", which compare as versions do: 1.4 comes before 1.4.0. Empty for any other text.
using Version = std::vector<int>;
Version ReadVersion(std::string_view text);

}  // namespace vorlan
