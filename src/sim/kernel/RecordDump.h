/*
 * Turns a value into text by walking it recursively, with the branch for each type chosen at
 * compile time. Dump makes the object and starts Add, which unrolls arrays, gives a plain field
 * one line through AddPlain, and for a record prints the name and calls itself for the fields one
 * level deeper. The growing string is the only state, so lines appear in the order of the walk.
 */
#pragma once

#include "sim/kernel/Serialize.h"

#include <charconv>
#include <string>

// A record as text: one line for each value, two spaces deeper for each record around it. Arrays appear as numbered
// fields.
namespace vorlan::sim {

class RecordDump {
public:
    template <class T>
    static std::string Dump(std::string_view name, const T& value) {
        RecordDump dump;
        dump.text.reserve(1 << 20);
        dump.Add(0, name, value);
        // The move is needed because a member, unlike a local variable, isn't moved from on return
        // by itself.
        return std::move(dump.text);
    }

private:
    template <class T>
    void Add(int depth, std::string_view name, const T& value) {
        if constexpr (IsArray<T>) {
            int index = 0;
            // An array gets no line of its own and its elements stay at its depth: a field `pair`
            // of two shows as pair0 and pair1.
            for (const auto& element : value) Add(depth, std::string(name) + std::to_string(index++), element);
        } else if constexpr (IsPlainField<T>) {
            Begin(depth, name);
            text += ": ";
            AddPlain(value);
            text += '\n';
        } else {
            Begin(depth, name);
            text += '\n';
            ForEachField(value, [&](std::string_view field, const auto& inner) { Add(depth + 1, field, inner); });
        }
    }

    void Begin(int depth, std::string_view name) { text.append(size_t(depth) * 2, ' ').append(name); }

    template <class T>
    void AddPlain(const T& value) {
        if constexpr (std::is_same_v<T, FixedVector2>) {
            text += '(';
            AddPlain(value.X);
            text += ", ";
            AddPlain(value.Y);
            text += ')';
        } else if constexpr (std::is_same_v<T, Fixed>) {
            AddNumber(value.ToDouble());
        } else if constexpr (std::is_same_v<T, Bool32> || std::is_same_v<T, bool>) {
            text += value ? "true" : "false";
        } else if constexpr (std::is_same_v<T, UInt16>) {
            AddNumber(int(value));
        } else if constexpr (std::is_same_v<T, UInt64>) {
            AddNumber(uint64_t(value));
        } else if constexpr (DescribedEnum<T>) {
            std::string_view entry = EnumName(value);
            if (entry.empty()) AddNumber(int64_t(value));
            else text += entry;
        } else {
            AddNumber(value);
        }
    }

    void AddNumber(auto number) {
        // Room for the longest number: 20 characters for a 64-bit integer, 24 for the shortest
        // exact form of a double. No terminator is written, so the end comes from the returned
        // pointer.
        char digits[32];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
    }

    std::string text;
};

}  // namespace vorlan::sim
