#pragma once

#include "base/ForEachArgument.h"

#include <boost/describe.hpp>
#include <boost/mp11.hpp>

#include <array>
#include <string_view>
#include <type_traits>

// A record names its fields once; JSON, bit stream, hash and text dump all follow from that line:
//
//     struct FreezeFrameData {
//         int32_t TotalFrames;  // ticks of freeze left
//         Bool32 LastFrameFrozen;
//     };
//     VORLAN_DESCRIBE(FreezeFrameData, (), (TotalFrames, LastFrameFrozen))
//
// The macros stand in the namespace of their type and take up to 64 fields or values.

#define VORLAN_PP_UNPACK(...) __VA_ARGS__

#define VORLAN_DESCRIBE(Type, Bases, Fields)                                                    \
    static_assert(std::is_class_v<Type>);                                                       \
    [[maybe_unused]] BOOST_DESCRIBE_BASES_(Type BOOST_DESCRIBE_PP_UNPACK Bases)                 \
        [[maybe_unused]] inline auto boost_public_member_descriptor_fn(Type**) {                \
        return boost::describe::detail::member_descriptor_fn_impl<boost::describe::mod_public>( \
            0 VORLAN_FOR_EACH(BOOST_DESCRIBE_MEMBER_IMPL, Type, VORLAN_PP_UNPACK Fields));      \
    }                                                                                           \
    [[maybe_unused]] BOOST_DESCRIBE_PROTECTED_MEMBERS_(Type) [[maybe_unused]] BOOST_DESCRIBE_PRIVATE_MEMBERS_(Type)

#define VORLAN_DESCRIBE_ENUM(Type, ...)                                       \
    [[maybe_unused]] inline auto boost_enum_descriptor_fn(Type**) {           \
        return boost::describe::detail::enum_descriptor_fn_impl(              \
            0 VORLAN_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, Type, __VA_ARGS__)); \
    }

namespace vorlan {

template <class T>
concept DescribedRecord = boost::describe::has_describe_members<T>::value && !std::is_union_v<T>;

template <class T>
concept DescribedEnum = std::is_enum_v<T> && boost::describe::has_describe_enumerators<T>::value;

template <class T, class Bases = decltype(boost_base_descriptor_fn(static_cast<T**>(nullptr)))>
struct GatherFields;
template <class T, template <class...> class List, class... Base>
struct GatherFields<T, List<Base...>> {
    using Type = boost::mp11::mp_append<typename GatherFields<typename Base::type>::Type...,
        decltype(boost_public_member_descriptor_fn(static_cast<T**>(nullptr)))>;
};

// Those of its bases first. Boost's describe_members gives the same, but takes compilers long.
template <class T>
using FieldsOf = typename GatherFields<T>::Type;

// Calls `visit(name, field)` for every field in declaration order, those of base records first.
template <class Record, class Visitor>
constexpr void ForEachField(Record& record, Visitor&& visit) {
    [&]<template <class...> class List, class... Field>(List<Field...>) {
        (visit(std::string_view(Field::name), record.*Field::pointer), ...);
    }(FieldsOf<std::remove_const_t<Record>>());
}

template <class Record>
inline constexpr auto FieldNames = []<template <class...> class List, class... Field>(List<Field...>) {
    return std::array<std::string_view, sizeof...(Field)>{Field::name...};
}(FieldsOf<Record>());

template <DescribedEnum E>
struct EnumEntry {
    E Value;
    std::string_view Name;
};

template <DescribedEnum E>
inline constexpr auto EnumEntries = []<template <class...> class List, class... Entry>(List<Entry...>) {
    return std::array<EnumEntry<E>, sizeof...(Entry)>{{{Entry::value, Entry::name}...}};
}(boost::describe::describe_enumerators<E>());

// The name of an enumeration's value, or nothing when it has none.
template <DescribedEnum E>
constexpr std::string_view EnumName(E value) {
    for (const auto& entry : EnumEntries<E>)
        if (entry.Value == value) return entry.Name;
    return {};
}

// Finds the value by its name and reports whether there is one.
template <DescribedEnum E>
constexpr bool EnumFromName(std::string_view name, E& value) {
    for (const auto& entry : EnumEntries<E>) {
        if (entry.Name != name) continue;
        value = entry.Value;
        return true;
    }
    return false;
}

}  // namespace vorlan
