#pragma once

#include "sim/kernel/SimBitStream.h"

#include <map>
#include <string>
#include <variant>

namespace vorlan {

// One value of a room's or player's table. The kinds are told apart: a number that was written as double doesn't read
// as an integer. The first kind is no value, which deletes a key.
struct PropertyValue : std::variant<std::monostate, int32_t, int64_t, double, bool, std::string> {
    using variant::variant;
    bool IsNone() const { return index() == 0; }
    void Serialize(sim::SimBitStream& stream);
};

using PropertyTable = std::map<std::string, PropertyValue, std::less<>>;

size_t BytesOf(const PropertyTable& table);  // about so many in a message
void ChangeProperties(PropertyTable& table, const PropertyTable& changed);

// The value when the key is there with exactly that kind.
template <class T>
const T* FindProperty(const PropertyTable& table, std::string_view key) {
    auto found = table.find(key);
    return found == table.end() ? nullptr : std::get_if<T>(&found->second);
}

}  // namespace vorlan
