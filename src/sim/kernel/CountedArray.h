#pragma once

#include <array>
#include <cstdint>
#include <span>

// The lists in the records of a frame: an array and, as a field beside it, how many of its places are in use.
namespace vorlan::sim {

template <class Entry, size_t Size>
constexpr bool IsCountOf(const std::array<Entry, Size>&, int32_t count) {
    return count >= 0 && count <= int32_t(Size);
}

template <class Array>
constexpr auto Used(Array& places, int32_t count) {
    return std::span(places).first(size_t(count));
}

// False when every place is taken.
template <class Entry, size_t Size>
constexpr bool Append(std::array<Entry, Size>& places, int32_t& count, const std::type_identity_t<Entry>& entry) {
    if (count == int32_t(Size)) return false;
    places[size_t(count++)] = entry;
    return true;
}

}  // namespace vorlan::sim
