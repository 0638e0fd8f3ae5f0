#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace vorlan {

// A place in a text where another one is to stand: "{general.ok}" or "upper({general.ok})". A word that touches the brace
// counts as a function.
struct TextTag {
    size_t start = 0;
    size_t end = 0;
    std::string_view function;
    std::string_view key;
};
std::optional<TextTag> FindTag(std::string_view text, size_t from = 0);

// lower, upper, initcap, initcapfull or titlecase. With any other name the text stays as it is.
std::string ApplyTagFunction(const std::string& text, std::string_view functionName);

}  // namespace vorlan
