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

    std::optional<E> found;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto entry) {
        const bool isMeant = isNumber ? entry.value == E(number)
                                      : std::ranges::equal(text, std::string_view(entry.name), {}, lower, lower);
        if (isMeant && !found) found = entry.value;
    });
    return found;
}

}  // namespace vorlan
