#pragma once

#include "sim/kernel/Serialize.h"

// A number that changes with the name, type and place of each field of a described record and with the values of its
// enumerations: programs in which it is the same read the same from the same bytes.
namespace vorlan::sim {

constexpr uint64_t MixShape(uint64_t shape, uint64_t part) { return (shape ^ part) * 0x100000001b3; }

constexpr uint64_t MixShape(uint64_t shape, std::string_view name) {
    for (char letter : name) shape = MixShape(shape, uint64_t(letter));
    return MixShape(shape, name.size());
}

template <class T>
constexpr uint64_t FindShape();

template <class T>
inline constexpr uint64_t RecordShape = FindShape<T>();

template <class T>
constexpr uint64_t FindShape() {
    uint64_t shape = 0xcbf29ce484222325;
    if constexpr (DescribedEnum<T>) {
        for (const auto& entry : EnumEntries<T>) shape = MixShape(MixShape(shape, entry.Name), uint64_t(entry.Value));
    } else if constexpr (IsPlainField<T>) {
        shape = MixShape(MixShape(shape, sizeof(T)), std::is_integral_v<T> + 2 * std::is_floating_point_v<T>);
    } else if constexpr (IsList<T>) {
        shape = MixShape(MixShape(shape, "list"), RecordShape<typename T::value_type>);
    } else if constexpr (IsArray<T>) {
        shape = MixShape(MixShape(shape, std::tuple_size_v<T>), RecordShape<typename T::value_type>);
    } else if constexpr (IsMap<T>) {
        shape = MixShape(MixShape(shape, RecordShape<typename T::key_type>), RecordShape<typename T::mapped_type>);
    } else if constexpr (DescribedRecord<T>) {
        [&]<template <class...> class List, class... Field>(List<Field...>) {
            ((shape = MixShape(MixShape(shape, Field::name),
                  RecordShape<std::remove_cvref_t<decltype(std::declval<T&>().*Field::pointer)>>)),
                ...);
        }(FieldsOf<T>());
    }
    return shape;
}

}  // namespace vorlan::sim
