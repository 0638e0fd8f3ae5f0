#include "engine/objects/Authored.h"

#include "engine/objects/AssetLibrary.h"
#include "engine/objects/SceneFile.h"

#include <charconv>

namespace vorlan {

static SceneObject* scope = nullptr;

ReferenceScope::ReferenceScope(SceneObject& object) : previous(std::exchange(scope, &object)) {}
ReferenceScope::~ReferenceScope() { scope = previous; }

// "Menu/Play" may stand for the object itself or one beside or below any object above it; the nearest one counts.
static SceneObject* FindOutwards(SceneObject* from, std::string_view path) {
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

void ReadColour(const JsonPlace& place, float* value) {
    std::string_view text = place.Text();
    uint32_t bits = 0;
    bool isColour = text.starts_with('#') && (text.size() == 7 || text.size() == 9);
    if (isColour) {
        auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
        isColour = error == std::errc() && end == text.data() + text.size();
    }
    if (!isColour) place.Fail("expected a colour as \"#FFD65A\"");
    if (text.size() == 7) bits = bits << 8 | 0xff;
    for (int i = 0; i < 4; ++i) value[i] = float(bits >> (24 - 8 * i) & 0xff) / 255;
}

}  // namespace vorlan
