#pragma once

#include "base/Describe.h"
#include "sim/kernel/Serialize.h"

#include <algorithm>
#include <functional>
#include <string>
#include <variant>

namespace vorlan {

// Fills whatever a record leaves empty: each text, list and table grows as long as `isAccepted` says so of the whole. What it
// holds already stays, since that is what the record is about.
class Largest {
public:
    explicit Largest(std::function<bool()> isAccepted) : isAccepted(std::move(isAccepted)) {}

    template <class T>
    void Fill(T& value) const {
        if constexpr (IsText<T>) {
            if (value == T()) Grow([&](size_t length) { value = Text<T>(0, length); });
        } else if constexpr (sim::IsMap<T>) {
            const T known = value;
            const auto add = [&](size_t count, size_t length) {
                value = known;
                for (size_t i = 0; i < count; ++i)
                    value.try_emplace("key " + std::to_string(i), Text<typename T::mapped_type>(i, length));
            };
            const size_t count = Grow([&](size_t some) { add(some, 1); });
            Grow([&](size_t length) { add(count, length); });
        } else if constexpr (sim::IsList<T>) {
            if (!value.empty()) return;
            const size_t count = Grow([&](size_t some) { value.resize(some); });
            if constexpr (IsText<typename T::value_type>)
                Grow([&](size_t length) {
                    for (size_t i = 0; i < count; ++i) value[i] = Text<typename T::value_type>(i, length);
                });
            else
                for (auto& element : value) Fill(element);
        } else if constexpr (DescribedRecord<T>) {
            ForEachField(value, [&](std::string_view name, auto& field) {
                if (name != "Lobby" && name != "Start" && name != "HashOfSources") Fill(field);
            });
        }
    }

    // Changes all that was filled in, so that no two requests say the same.
    template <class T>
    static void Change(T& value, int number) {
        if constexpr (std::is_same_v<T, std::vector<uint8_t>>) {
            if (value.empty() || value[0] != Filling) return;
            for (size_t i = 1; i < value.size(); ++i) value[i] = uint8_t((size_t(number) + i) * 2654435761 >> 16);
        } else if constexpr (std::is_base_of_v<std::string, T>) {
            const std::string digits = std::to_string(number);
            if (value.size() > digits.size() && value[0] == Filling) value.replace(1, digits.size(), digits);
        } else if constexpr (IsText<T>) {
            if (auto* text = std::get_if<std::string>(&value)) Change(*text, number);
        } else if constexpr (sim::IsMap<T>) {
            for (auto& [key, each] : value) Change(each, number);
        } else if constexpr (sim::IsList<T>) {
            for (auto& each : value) Change(each, number++);
        } else if constexpr (DescribedRecord<T>) {
            ForEachField(value, [&](std::string_view, auto& field) { Change(field, number); });
        }
    }

private:
    static constexpr char Filling = '~';

    template <class T>  // or a property that may be one
    static constexpr bool IsText =
        std::is_same_v<T, std::vector<uint8_t>> || (std::is_assignable_v<T&, std::string> && !std::is_arithmetic_v<T>);

    template <class T>
    static T Text(size_t number, size_t length) {
        std::string text = std::to_string(number);
        std::ranges::reverse(text);
        text.resize(length, Filling);
        std::ranges::reverse(text);
        if constexpr (std::is_same_v<T, std::vector<uint8_t>>) return T(text.begin(), text.end());
        else return text;
    }

    // Returns the last size with which the record was accepted. No message can hold a longer text.
    size_t Grow(const std::function<void(size_t)>& resize) const {
        const auto fits = [&](size_t size) { return size <= UINT16_MAX && (resize(size), isAccepted()); };
        size_t size = 0, step = 1;
        for (; fits(size + step); step *= 2) size += step;
        for (; step > 0; step /= 2)
            if (fits(size + step)) size += step;
        resize(size);
        return size;
    }

    std::function<bool()> isAccepted;
};

}  // namespace vorlan
