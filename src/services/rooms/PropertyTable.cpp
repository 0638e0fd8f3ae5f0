/*
 * Sends a property value as a byte for its kind followed by the value itself, estimates a table's
 * size, and merges changes into a table, where an empty value deletes its key.
 */
#include "services/rooms/PropertyTable.h"

#include "sim/kernel/Serialize.h"

namespace vorlan {

// Steps through the kinds until Kind equals the byte: 5 stops at the string, while 6 or more runs
// past the last kind and fails the stream.
template <size_t Kind = 0>
static void SerializeKind(sim::SimBitStream& stream, PropertyValue& value, uint8_t kind) {
    if constexpr (Kind == std::variant_size_v<PropertyValue::variant>) {
        stream.Fail();
    } else if (kind != Kind) {
        SerializeKind<Kind + 1>(stream, value, kind);
    } else if constexpr (Kind > 0) {
        if (stream.Reading()) value.emplace<Kind>();
        sim::Serialize(stream, std::get<Kind>(value));
    }
}

void PropertyValue::Serialize(sim::SimBitStream& stream) {
    auto kind = uint8_t(index());
    sim::Serialize(stream, kind);
    SerializeKind(stream, *this, kind);
}

size_t BytesOf(const PropertyTable& table) {
    size_t bytes = 0;
    for (const auto& [key, value] : table) {
        const auto* text = std::get_if<std::string>(&value);
        bytes += key.size() + (text ? text->size() : sizeof(double));
    }
    return bytes;
}

void ChangeProperties(PropertyTable& table, const PropertyTable& changed) {
    for (const auto& [key, value] : changed)
        if (value.IsNone()) table.erase(key);
        else table[key] = value;
}

}  // namespace vorlan
