/*
 * Does arithmetic on the attribute sets field by field, driven by their descriptions, so a field
 * added to a described set takes part without a change here. Each and Combine are the base: the
 * operators for a single set are built on Combine, and those for PlayerAttributes apply them to
 * its three groups. Average and AsDictionary walk the same fields to give a single figure or a
 * list of named values.
 */
#pragma once

#include "sim/records/PlayerAttributes.h"

#include <cctype>
#include <string>
#include <utility>
#include <vector>

// How the screens outside a match show attribute sets and put them together.
namespace vorlan::sim {

// Lists the three groups by name so that the operator templates below don't offer themselves for
// other types in the namespace.
template <class T>
concept AttributeSet = std::is_same_v<T, PlayerAttackAttributes> || std::is_same_v<T, PlayerDefenceAttributes> ||
                       std::is_same_v<T, PlayerAgilityAttributes>;

// Sets every field to the same number of points.
template <AttributeSet Set>
constexpr Set Each(Fixed points) {
    Set set{};
    ForEachField(set, [=](std::string_view, Fixed& value) { value = points; });
    return set;
}

// Takes a by value and uses it as the result, so neither operand of the caller changes.
template <AttributeSet Set, class Operation>
constexpr Set Combine(Set a, const Set& b, Operation&& operation) {
    boost::mp11::mp_for_each<FieldsOf<Set>>(
        [&](auto field) { a.*field.pointer = operation(a.*field.pointer, b.*field.pointer); });
    return a;
}
template <AttributeSet Set>
constexpr Set operator+(const Set& a, const Set& b) {
    return Combine(a, b, [](Fixed x, Fixed y) { return x + y; });
}
// Nothing is clamped: where b has more points, the difference is negative.
template <AttributeSet Set>
constexpr Set operator-(const Set& a, const Set& b) {
    return Combine(a, b, [](Fixed x, Fixed y) { return x - y; });
}

// Counts the fields while summing, so the divisor follows the description: 7 for attack, 9 for
// defence and for agility.
template <AttributeSet Set>
constexpr Fixed Average(const Set& set) {
    Fixed sum = 0;
    int count = 0;
    ForEachField(set, [&](std::string_view, Fixed value) {
        sum += value;
        ++count;
    });
    return sum / count;
}

// Names as "damage_ground", in the order of the fields.
template <AttributeSet Set>
std::vector<std::pair<std::string, double>> AsDictionary(const Set& set) {
    std::vector<std::pair<std::string, double>> entries;
    ForEachField(set, [&](std::string_view name, Fixed value) {
        std::string key;
        for (char letter : name) {
            // An underscore goes before each capital but the first: "DamageGround" gives
            // "damage_ground" and not "_damage_ground".
            if (std::isupper(letter) && !key.empty()) key += '_';
            key += char(std::tolower(letter));
        }
        entries.emplace_back(std::move(key), value.ToDouble());
    });
    return entries;
}

constexpr PlayerAttributes AllAttributes(Fixed points) {
    return {Each<PlayerAttackAttributes>(points), Each<PlayerDefenceAttributes>(points),
        Each<PlayerAgilityAttributes>(points)};
}
constexpr PlayerAttributes operator+(const PlayerAttributes& a, const PlayerAttributes& b) {
    return {a.Attack + b.Attack, a.Defence + b.Defence, a.Agility + b.Agility};
}
constexpr PlayerAttributes operator-(const PlayerAttributes& a, const PlayerAttributes& b) {
    return {a.Attack - b.Attack, a.Defence - b.Defence, a.Agility - b.Agility};
}
// Averages the three averages, so each group weighs a third however many fields it has. With 10 in
// all attack fields and 0 elsewhere the result is about 3.33, while a mean over all 25 fields
// would be 2.8.
constexpr Fixed Average(const PlayerAttributes& set) {
    return (Average(set.Attack) + Average(set.Defence) + Average(set.Agility)) / 3;
}

}  // namespace vorlan::sim
