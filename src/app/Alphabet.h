#pragma once

#include <string>
#include <string_view>

namespace vorlan {

// Sorted by these, texts stand as in a dictionary: "Özlem" among those with O.
std::string PlaceInAlphabet(std::string_view text);

}  // namespace vorlan
