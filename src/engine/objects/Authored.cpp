/*
 * Turns references and colours in authored JSON into objects, assets and numbers. Objects are
 * looked up from the one that the innermost ReferenceScope names, assets in the current library.
 * Null gives no target, while a name that isn't found fails at its place in the file.
 */
#include "engine/objects/Authored.h"

#include "engine/objects/AssetLibrary.h"
#include "engine/objects/SceneFile.h"

#include <charconv>

namespace vorlan {

static SceneObject* scope = nullptr;

// Scopes may be nested: each puts back the one before it, so they have to end in reverse order.
ReferenceScope::ReferenceScope(SceneObject& object) : previous(std::exchange(scope, &object)) {}
ReferenceScope::~ReferenceScope() { scope = previous; }

// "Menu/Play" may stand for the object itself or one beside or below any object above it; the nearest one counts.
static SceneObject* FindOutwards(SceneObject* from, std::string_view path) {
    // From an object below "Menu", "Menu/Play" is found once the walk reaches "Menu", by looking
    // for "Play" in it. Without a scope nothing is found.
    std::string_view first = path.substr(0, path.find('/'));
    for (SceneObject* object = from; object; object = object->Owner()) {
        if (SceneObject* found = object->Find(path)) return found;
        if (object->name != first) continue;
        if (first == path) return object;
        if (SceneObject* found = object->Find(path.substr(first.size() + 1))) return found;
    }
    return nullptr;
}

SceneObject* ReadObjectReference(const JsonPlace& place) {
    if (place.Value().is_null()) return nullptr;
    if (place.Value().is_object()) {
        std::string name(place.At("template").Text());
        auto asset = AssetLibrary::Current().Load<Template>(name);
        if (!asset) place.Fail("there is no template \"" + name + "\"");
        // The template's own object, not a copy.
        return asset->object.get();
    }
    std::string path(place.Text());
    SceneObject* found = FindOutwards(scope, path);
    if (!found) place.Fail("there is no object \"" + path + "\"");
    return found;
}

boost::json::value WriteObjectReference(const SceneObject& target) { return boost::json::value(target.Path()); }

Asset* ReadAssetReference(const JsonPlace& place, bool (*fits)(const Asset&)) {
    if (place.Value().is_null()) return nullptr;
    std::string name(place.Text());
    Asset* asset = AssetLibrary::Current().Load(name, fits);
    if (!asset) place.Fail("there is no asset \"" + name + "\" of that type");
    return asset;
}

std::optional<glm::vec4> ParseColour(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
    uint32_t bits = 0;
    const char* last = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data() + 1, last, bits, 16);
    // Parsing stops at the first character that isn't a hex digit, so "#12345g" is refused here.
    if (error != std::errc() || end != last) return {};
    // "#ff8000" becomes ff8000ff, which is opaque.
    if (text.size() == 7) bits = bits << 8 | 0xff;
    return glm::vec4(bits >> 24, bits >> 16 & 0xff, bits >> 8 & 0xff, bits & 0xff) / 255.0f;
}

}  // namespace vorlan
