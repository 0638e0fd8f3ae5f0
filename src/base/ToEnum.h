#pragma once

#include "base/Describe.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <string_view>

namespace vorlan {

// The value that a text from outside names, in capitals or not, or gives as a number. None when there is no such value.
template <DescribedEnum E>
std::optional<E> ToEnum(std::string_view text) {
    auto lower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter; };
    std::underlying_type_t<E> number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool isNumber = error == std::errc() && end == text.data() + text.size();

    for (const auto& [value, name] : EnumEntries<E>)
        if (isNumber ? value == E(number) : std::ranges::equal(text, name, {}, lower, lower)) return value;
    return {};
}

}  // namespace vorlan
