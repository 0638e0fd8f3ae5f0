#pragma once

#include "base/Describe.h"

#include <boost/json.hpp>

#include <array>
#include <concepts>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

// Reads and writes described records as JSON: field names are the keys, in the order of declaration. An absent key
// keeps the field's value, an unknown one is ignored unless the document asks otherwise.
namespace vorlan {

// What is wrong, and where: "content/ruin.json:12: spawns[2].position: expected a number".
struct JsonError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A text with what was parsed from it. Comments and trailing commas are allowed.
struct JsonDocument {
    std::string Name;  // the file's, for errors
    std::string Text;
    boost::json::value Root;
    bool RefuseUnknownKeys = false;
};

JsonDocument ParseJson(std::string name, std::string text);  // throws JsonError

// A value inside a document that knows the way to itself. It must not outlive the one it came from.
class JsonPlace {
public:
    explicit JsonPlace(const JsonDocument& document) : document(document), value(&document.Root) {}

    const boost::json::value& Value() const { return *value; }
    const boost::json::object& Object() const;  // each throws JsonError for a value of another kind
    const boost::json::array& Array() const;
    const boost::json::string& Text() const;
    double Number() const;

    bool Has(std::string_view key) const;
    JsonPlace At(std::string_view key) const;  // throws JsonError when absent
    JsonPlace At(size_t index) const;

    bool RefusesUnknownKeys() const { return document.RefuseUnknownKeys; }
    void RefuseKeysBeside(std::span<const std::string_view> known) const;
    [[noreturn]] void Fail(std::string_view reason) const;

private:
    JsonPlace(const JsonPlace& parent, std::string_view key, size_t index, const boost::json::value& value)
        : document(parent.document), parent(&parent), key(key), index(index), value(&value) {}
    void AppendPath(std::string& path, size_t& offset) const;

    const JsonDocument& document;
    const JsonPlace* parent = nullptr;
    std::string_view key;  // empty for an element of a list
    size_t index = 0;
    const boost::json::value* value;
};

// How a type that is no described record looks in JSON: specialise with `Read(const JsonPlace&, T&)` and
// `boost::json::value Write(const T&)`.
template <class T>
struct JsonFormat;

// Enumerations are written as numbers, unless this is true for them. Both forms are read.
template <class E>
inline constexpr bool JsonEnumByName = false;

template <class T>
void ReadJson(const JsonPlace& place, T& value);

template <class T>
boost::json::value WriteJson(const T& value);

template <class T>
concept HasJsonFormat = requires(const JsonPlace& place, T& value) { JsonFormat<T>::Read(place, value); };

template <std::integral T>
T ReadWholeNumber(const JsonPlace& place) {
    boost::system::error_code error;
    const T number = place.Value().to_number<T>(error);
    if (error) place.Fail("expected a whole number");
    return number;
}

template <DescribedEnum E>
void ReadJsonEnum(const JsonPlace& place, E& value) {
    using Number = std::underlying_type_t<E>;
    if (place.Value().is_array()) {  // flags, one name each
        Number flags = 0;
        for (size_t i = 0; i < place.Array().size(); ++i) {
            E flag{};
            ReadJsonEnum(place.At(i), flag);
            flags |= Number(flag);
        }
        value = E(flags);
    } else if (place.Value().is_number()) {
        value = E(ReadWholeNumber<Number>(place));
        if (place.RefusesUnknownKeys() && EnumName(value).empty()) place.Fail("this number has no meaning");
    } else if (!EnumFromName(std::string_view(place.Text()), value)) {
        place.Fail("unknown name \"" + std::string(place.Text()) + "\"");
    }
}

// Fields are read and written through functions that don't know their types. That keeps the code of each record small,
// of which there are hundreds.
template <class T>
void ReadJsonAs(const JsonPlace& place, void* value) {
    ReadJson(place, *static_cast<T*>(value));
}
template <class T>
boost::json::value WriteJsonAs(const void* value) {
    return WriteJson(*static_cast<const T*>(value));
}
bool ReadJsonField(const JsonPlace& record, std::string_view name, void* field, void (*read)(const JsonPlace&, void*));
void WriteJsonField(
    boost::json::object& record, std::string_view name, const void* field, boost::json::value (*write)(const void*));

template <class T>
void ReadJsonRecord(const JsonPlace& place, T& record) {
    const size_t size = place.Object().size();
    size_t known = 0;
    ForEachField(record, [&]<class Field>(std::string_view name, Field& field) {
        known += ReadJsonField(place, name, &field, ReadJsonAs<Field>);
    });
    if (place.RefusesUnknownKeys() && known < size) place.RefuseKeysBeside(FieldNames<T>);
}

template <class T>
void ReadJson(const JsonPlace& place, T& value) {
    if constexpr (HasJsonFormat<T>) {
        JsonFormat<T>::Read(place, value);
    } else if constexpr (std::is_same_v<T, bool>) {
        if (!place.Value().is_bool()) place.Fail("expected true or false");
        value = place.Value().get_bool();
    } else if constexpr (std::is_floating_point_v<T>) {
        value = T(place.Number());
    } else if constexpr (std::is_integral_v<T>) {
        value = ReadWholeNumber<T>(place);
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = std::string_view(place.Text());
    } else if constexpr (DescribedEnum<T>) {
        ReadJsonEnum(place, value);
    } else if constexpr (requires { value.emplace_back(); }) {
        value.clear();
        for (size_t i = 0; i < place.Array().size(); ++i) ReadJson(place.At(i), value.emplace_back());
    } else if constexpr (requires { std::tuple_size<T>::value; }) {
        if (place.Array().size() > value.size()) place.Fail("more than " + std::to_string(value.size()) + " values");
        for (size_t i = 0; i < place.Array().size(); ++i) ReadJson(place.At(i), value[i]);
    } else if constexpr (requires { typename T::mapped_type; }) {
        value.clear();
        for (const auto& entry : place.Object()) ReadJson(place.At(entry.key()), value[std::string(entry.key())]);
    } else if constexpr (requires { value.emplace(); }) {  // optional
        if (place.Value().is_null()) return value.reset();
        ReadJson(place, value ? *value : value.emplace());
    } else {
        ReadJsonRecord(place, value);
    }
}

template <class T>
boost::json::value WriteJson(const T& value) {
    if constexpr (HasJsonFormat<T>) {
        return JsonFormat<T>::Write(value);
    } else if constexpr (std::is_arithmetic_v<T>) {
        return value;
    } else if constexpr (std::is_same_v<T, std::string>) {
        return boost::json::value(value);
    } else if constexpr (DescribedEnum<T>) {
        if (JsonEnumByName<T> && !EnumName(value).empty()) return boost::json::value(EnumName(value));
        return int64_t(value);
    } else if constexpr (requires { typename T::mapped_type; }) {
        boost::json::object object;
        for (const auto& [key, entry] : value) object[key] = WriteJson(entry);
        return object;
    } else if constexpr (requires { value.begin(); }) {
        boost::json::array array;
        for (const auto& element : value) array.push_back(WriteJson(element));
        return array;
    } else if constexpr (requires { value.has_value(); }) {
        return value ? WriteJson(*value) : boost::json::value(nullptr);
    } else {
        boost::json::object object;
        ForEachField(value, [&]<class Field>(std::string_view name, const Field& field) {
            WriteJsonField(object, name, &field, WriteJsonAs<Field>);
        });
        return object;
    }
}

}  // namespace vorlan
