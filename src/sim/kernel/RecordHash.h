/*
 * Reduces a value to 32 bits, choosing the method by its type at compile time. Single values are
 * converted directly, while lists, texts, arrays and records call RecordHash for their parts and
 * combine the results in order, so a swap of two parts usually changes the hash.
 */
#pragma once

#include "sim/kernel/Serialize.h"

// The 32-bit hash of a described record: from the type's seed, times 31 plus the hash of each field in turn.
namespace vorlan::sim {

template <class T>
int32_t RecordHash(const T& value) {
    auto fold = [](int64_t raw) { return int32_t(uint32_t(uint64_t(raw)) ^ uint32_t(uint64_t(raw) >> 32)); };
    // Multiplies as unsigned because signed overflow is undefined, while unsigned wraps alike
    // everywhere. The list {1, 2} gives 17 * 31 + 1 = 528, then 528 * 31 + 2 = 16370.
    auto next = [](int32_t hash, int32_t field) { return int32_t(uint32_t(hash) * 31u + uint32_t(field)); };
    if constexpr (std::is_same_v<T, Fixed>) {
        return fold(value.raw);
    } else if constexpr (std::is_same_v<T, UInt64>) {
        return fold(int64_t(uint64_t(value)));
    } else if constexpr (std::is_same_v<T, Bool32> || std::is_same_v<T, bool>) {
        return value ? 1 : 0;
    } else if constexpr (std::is_same_v<T, UInt16>) {
        return int(value);
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
        return sizeof(T) == 8 ? fold(int64_t(value)) : int32_t(value);
    } else if constexpr (std::is_same_v<T, std::string> || IsList<T> || IsArray<T>) {
        int32_t hash = 17;
        for (const auto& element : value) hash = next(hash, RecordHash(element));
        return hash;
    } else {
        int32_t hash = 17;
        if constexpr (requires { T::HashSeed; }) hash = T::HashSeed;
        ForEachField(value, [&](std::string_view, const auto& field) { hash = next(hash, RecordHash(field)); });
        return hash;
    }
}

}  // namespace vorlan::sim
