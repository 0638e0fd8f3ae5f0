#pragma once

#include "base/Json.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Layers.h"
#include "engine/objects/SceneObject.h"

#include <glm/glm.hpp>

#include <optional>
#include <string_view>
#include <unordered_map>

// How the engine's own kinds of fields look in scene files, and what happens to references when objects are copied.
namespace vorlan {

// Reads a reference to an object: null, a path as "Menu/Play" that is looked up from the object that holds the field
// outwards, or {"template": "ui/Card"}. Throws JsonError when there is no such thing.
SceneObject* ReadObjectReference(const JsonPlace& place);
// Reads the name of an asset and loads it. `fits` tells whether an asset is of the field's type.
Asset* ReadAssetReference(const JsonPlace& place, bool (*fits)(const Asset&));
boost::json::value WriteObjectReference(const SceneObject& target);

// As long as it lives, paths in the fields being read are looked up from this object.
class ReferenceScope {
public:
    explicit ReferenceScope(SceneObject& object);
    ~ReferenceScope();
    ReferenceScope(const ReferenceScope&) = delete;
    ReferenceScope& operator=(const ReferenceScope&) = delete;

private:
    SceneObject* previous;
};

template <class T>
struct JsonFormat<Ref<T>> {
    static void Read(const JsonPlace& place, Ref<T>& value) {
        if constexpr (std::is_base_of_v<Asset, T>) {
            auto fits = [](const Asset& asset) { return dynamic_cast<const T*>(&asset) != nullptr; };
            value = static_cast<T*>(ReadAssetReference(place, fits));
        } else if constexpr (std::is_same_v<SceneObject, T>) {
            value = ReadObjectReference(place);
        } else {
            SceneObject* object = ReadObjectReference(place);
            value = object ? object->GetComponent<T>() : nullptr;
            if (object && !value) place.Fail("\"" + object->name + "\" has no such component");
        }
    }
    static boost::json::value Write(const Ref<T>& value) {
        if (!value) return nullptr;
        if constexpr (std::is_base_of_v<Asset, T>) return boost::json::value(value->name);
        else if constexpr (std::is_same_v<SceneObject, T>) return WriteObjectReference(*value);
        else return WriteObjectReference(value->Object());
    }
};

// Colours are vectors of red, green, blue and opacity, each 0..1. Files may also write them as "#FFD65A" or, with
// opacity, as "#FFD65A80".
std::optional<glm::vec4> ParseColour(std::string_view text);

template <int N>
struct JsonFormat<glm::vec<N, float>> {
    static void Read(const JsonPlace& place, glm::vec<N, float>& value) {
        if constexpr (N == 4) {
            if (place.Value().is_string()) return ReadColour(place, value);
        }
        if (place.Array().size() != N) place.Fail("expected " + std::to_string(N) + " numbers");
        for (int i = 0; i < N; ++i) value[i] = float(place.At(size_t(i)).Number());
    }
    static boost::json::value Write(const glm::vec<N, float>& value) {
        boost::json::array array;
        for (int i = 0; i < N; ++i) array.push_back(value[i]);
        return array;
    }

private:
    static void ReadColour(const JsonPlace& place, glm::vec4& value) {
        const std::optional<glm::vec4> colour = ParseColour(place.Text());
        if (!colour) place.Fail("expected a colour as \"#FFD65A\"");
        value = *colour;
    }
};

template <>
struct JsonFormat<glm::quat> {  // as angles in degrees
    static void Read(const JsonPlace& place, glm::quat& value) {
        glm::vec3 degrees;
        ReadJson(place, degrees);
        value = Transform::FromEuler(degrees);
    }
    static boost::json::value Write(const glm::quat& value) { return WriteJson(Transform::ToEuler(value)); }
};

template <>
struct JsonFormat<Layer> {
    static void Read(const JsonPlace& place, Layer& value) { value = Layer(place.Text()); }
    static boost::json::value Write(const Layer& value) { return boost::json::value(value.Name()); }
};

template <>
struct JsonFormat<LayerMask> {
    static void Read(const JsonPlace& place, LayerMask& value) {
        value.bits = 0;
        for (size_t i = 0; i < place.Array().size(); ++i) value.bits |= 1u << Layer(place.At(i).Text()).Index();
    }
    static boost::json::value Write(const LayerMask& value) {
        boost::json::array names;
        for (int i = 0; i < 32; ++i)
            if (value.bits >> i & 1 && !Layer::NameOf(i).empty()) names.emplace_back(Layer::NameOf(i));
        return names;
    }
};

// From the originals of a copied tree to their copies.
using CopyMap = std::unordered_map<const Referable*, Referable*>;

// Makes references inside a copied value point to the copies.
template <class T>
void FollowCopies(T& value, const CopyMap& copies) {
    if constexpr (requires { value.FollowCopies(copies); }) {
        value.FollowCopies(copies);
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string>) {
        return;
    } else if constexpr (DescribedRecord<T>) {
        ForEachField(value, [&](std::string_view, auto& field) { FollowCopies(field, copies); });
    } else if constexpr (requires { typename T::mapped_type; }) {
        for (auto& [key, entry] : value) FollowCopies(entry, copies);
    } else if constexpr (requires { value.begin(); }) {
        for (auto&& element : value)
            if constexpr (!std::is_same_v<T, std::vector<bool>>) FollowCopies(element, copies);
    } else if constexpr (requires { value.has_value(); }) {
        if (value) FollowCopies(*value, copies);
    }
}
template <class T>
void FollowCopies(Ref<T>& value, const CopyMap& copies) {
    auto copy = copies.find(value.Get());
    if (copy != copies.end()) value = static_cast<T*>(copy->second);
}

}  // namespace vorlan
