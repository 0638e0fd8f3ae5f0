/*
 * Moves values between memory and a bit stream, with the same code for both directions so that the
 * two can't drift apart. ToBytes and FromBytes are the way in; they call Serialize, which picks a
 * branch by type at compile time and comes back to itself for the parts of lists, maps, arrays and
 * records. The stream holds the direction and remembers a failure, so functions in between return
 * no result and FromBytes asks once at the end. There are no field names or tags in the bytes:
 * both sides must have the same types in the same order.
 */
#pragma once

#include "base/Describe.h"
#include "sim/kernel/Described.h"
#include "sim/kernel/Plain.h"
#include "sim/kernel/SimBitStream.h"

#include <algorithm>
#include <array>
#include <bit>
#include <string>
#include <vector>

// One function writes and reads every described record: first its plain fields, then the compound ones, both in
// the order of their declaration. A type with a layout of its own has a member `void Serialize(SimBitStream&)`.
namespace vorlan::sim {

template <class T>
concept SerializesItself = requires(T& value, SimBitStream& stream) { value.Serialize(stream); };

// Also decides where a field lies in the stream of its record, since plain ones go first. Adding a
// type here moves its fields in the bytes of the records that have them.
template <class T>
inline constexpr bool IsPlainField =
    std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, Bool32> || std::is_same_v<T, UInt16> ||
    std::is_same_v<T, UInt64> || std::is_same_v<T, Fixed> || std::is_same_v<T, FixedVector2>;

// Declared ahead because the list and map functions below call it for their elements, which may be
// lists or records again.
template <class T>
void Serialize(SimBitStream& stream, T& value);

template <class T>
    requires IsPlainField<T>
void SerializePlain(SimBitStream& stream, T& value) {
    // Hands back the bits in both directions, so each branch below needs only one assignment. When
    // writing, that assignment puts the same value back.
    auto pass = [&](auto raw, int bits) {
        if (stream.Writing()) stream.Write(uint64_t(raw), bits);
        return stream.Writing() ? uint64_t(raw) : stream.Read(bits);
    };
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, Bool32>) {
        value = pass(value ? 1 : 0, 1) != 0;
    } else if constexpr (std::is_same_v<T, UInt16>) {
        value = UInt16(int(pass(value.raw, 16)));
    } else if constexpr (std::is_same_v<T, UInt64>) {
        value = pass(uint64_t(value), 64);
    } else if constexpr (std::is_same_v<T, Fixed>) {
        value = Fixed::FromRaw(int64_t(pass(value.raw, 64)));
    } else if constexpr (std::is_same_v<T, FixedVector2>) {
        SerializePlain(stream, value.X);
        SerializePlain(stream, value.Y);
    } else if constexpr (std::is_enum_v<T>) {
        // Enumerations take 32 bits whatever their underlying type.
        value = T(int32_t(pass(int32_t(value), 32)));
    } else if constexpr (std::is_floating_point_v<T>) {  // in assets only
        using Raw = std::conditional_t<sizeof(T) == 4, uint32_t, uint64_t>;
        // The bit pattern is passed on, not the number, so nothing is rounded on the way.
        value = std::bit_cast<T>(Raw(pass(std::bit_cast<Raw>(value), int(sizeof(T)) * 8)));
    } else {
        value = T(pass(value, int(sizeof(T)) * 8));
    }
}

// An empty text is a single set bit. Others have a clear bit, 16 bits of length and then their
// bytes.
inline void SerializeText(SimBitStream& stream, std::string& text) {
    bool isNull = text.empty();
    SerializePlain(stream, isNull);
    if (isNull) return text.clear();
    if (stream.Writing()) {
        // The length field ends at 65535. A longer text fails the stream instead of being cut.
        if (text.size() > UINT16_MAX) return stream.Fail();
        stream.Write(text.size(), 16);
    } else {
        size_t length = stream.Read(16);
        // Checked before the resize, so that a false length takes no memory: 65535 bytes would
        // need 524280 bits, and with ten bytes left there are only 80.
        if (length * 8 > stream.BitsLeft()) return stream.Fail();
        text.resize(length);
    }
    stream.SerializeBytes({reinterpret_cast<uint8_t*>(text.data()), text.size()});
}

template <class Element>
void SerializeList(SimBitStream& stream, std::vector<Element>& list) {
    // Even the smallest element takes a bit; bytes take eight.
    int32_t count = stream.SerializeLength(list.size(), sizeof(Element) == 1 ? 8 : 1);
    if constexpr (std::is_same_v<Element, uint8_t>) {
        list.resize(size_t(count));
        stream.SerializeBytes(list);
    } else if (stream.Reading()) {
        list.clear();
        list.reserve(std::min(size_t(count), stream.BitsLeft() / sizeof(Element)));  // a false count takes no memory
        // A stream that fails midway ends the loop and leaves a partly filled list, which
        // FromBytes discards with the rest of the value.
        for (int32_t i = 0; i < count && !stream.Failed(); ++i) Serialize(stream, list.emplace_back());
    } else {
        for (Element& element : list) Serialize(stream, element);
    }
}

template <class Element>
inline constexpr bool IsList = false;
template <class Element>
inline constexpr bool IsList<std::vector<Element>> = true;

template <class T>
concept IsMap = requires { typename T::mapped_type; };

template <class Map>
void SerializeMap(SimBitStream& stream, Map& map) {
    int32_t count = stream.SerializeLength(map.size(), 1);
    if (stream.Reading()) {
        map.clear();
        for (int32_t i = 0; i < count && !stream.Failed(); ++i) {
            typename Map::key_type key{};
            Serialize(stream, key);
            // A key that comes twice is read into the entry that is already there, so the map can
            // end up smaller than the count.
            Serialize(stream, map[key]);
        }
    } else {
        // The bytes follow the map's own order. A sorted map gives the same bytes for the same
        // content, which a hashed one doesn't promise.
        for (auto& [key, value] : map) {
            // Keys are const inside a map and Serialize takes a reference it could change, hence
            // the copy.
            auto copy = key;
            Serialize(stream, copy);
            Serialize(stream, value);
        }
    }
}

template <class Element>
inline constexpr bool IsArray = false;
template <class Element, size_t Count>
inline constexpr bool IsArray<std::array<Element, Count>> = true;

template <class T>
void Serialize(SimBitStream& stream, T& value) {
    if constexpr (IsPlainField<T>) {
        SerializePlain(stream, value);
    } else if constexpr (SerializesItself<T>) {
        value.Serialize(stream);
    } else if constexpr (std::is_same_v<T, std::string>) {
        SerializeText(stream, value);
    } else if constexpr (IsList<T>) {
        SerializeList(stream, value);
    } else if constexpr (IsMap<T>) {
        SerializeMap(stream, value);
    } else if constexpr (IsArray<T>) {
        for (auto& element : value) Serialize(stream, element);
    } else {
        // Two walks over the same fields, the first for plain ones and the second for the others.
        // A record of (inner, number, pair, value) is laid out as number, value, inner, pair.
        // Moving a field in the description can therefore change the bytes, and both sides have to
        // agree on it.
        ForEachField(value, [&](std::string_view, auto& field) {
            if constexpr (IsPlainField<std::remove_cvref_t<decltype(field)>>) SerializePlain(stream, field);
        });
        ForEachField(value, [&](std::string_view, auto& field) {
            if constexpr (!IsPlainField<std::remove_cvref_t<decltype(field)>>) Serialize(stream, field);
        });
    }
}

// What a message tells only since some version. It is the last of its message: older games end theirs before it, and read no
// further.
template <class T>
struct Newer : T {
    Newer() = default;
    Newer(T value) : T(std::move(value)) {}

    void Serialize(SimBitStream& stream) {
        constexpr size_t MostBitsBehind = 7;  // of a last byte that isn't full
        // The cast to T matters: Serialize on the Newer itself would find this member again and
        // never end. When a message stops before this part, the value stays as it was.
        if (stream.BitsLeft() > MostBitsBehind) sim::Serialize(stream, static_cast<T&>(*this));
    }
};

template <class T>
std::vector<uint8_t> ToBytes(const T& value) {
    SimBitStream stream = SimBitStream::ForWriting(sizeof(T));
    Serialize(stream, const_cast<T&>(value));  // a writing stream changes nothing
    return stream.TakeBytes();
}

// Reads the value from bytes of another client. What is refused leaves it as it was.
template <class T>
bool FromBytes(std::span<const uint8_t> bytes, T& value) {
    SimBitStream stream(bytes);
    T incoming{};
    Serialize(stream, incoming);
    // Bytes left unread are no failure. That lets an older game accept a message that ends in a
    // Newer part it doesn't know.
    if (stream.Failed()) return false;
    value = std::move(incoming);
    return true;
}

}  // namespace vorlan::sim
