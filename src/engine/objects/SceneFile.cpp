/*
 * Turns JSON into trees of objects and back, copies such trees, and registers the loaders for
 * template, scene and asset files. Reading and copying both take two passes: the shape comes
 * first, with maps from each JSON value or original to what was made for it, and the component
 * fields follow, so that a reference may point forward. A template is loaded, copied and then
 * changed by the JSON that names it. The trees belong to no scene until the engine takes them,
 * which both Instantiate functions see to themselves.
 */
#include "engine/objects/SceneFile.h"

#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/ContentSource.h"
#include "engine/objects/Engine.h"

#include <set>

namespace vorlan {
namespace {

// Builds all objects and components first, so that fields may refer to any of them, and reads the fields then.
class TreeReader {
public:
    std::unique_ptr<SceneObject> Read(const JsonPlace& place) {
        std::unique_ptr<SceneObject> root = Build(place);
        ReadFields(place, *root);
        return root;
    }

private:
    std::unique_ptr<SceneObject> Build(const JsonPlace& place) {
        std::unique_ptr<SceneObject> object;
        if (place.Has("template")) {
            std::string name(place.At("template").Text());
            auto* original = AssetLibrary::Current().Load<Template>(name);
            if (!original) place.At("template").Fail("there is no template \"" + name + "\"");
            // A copy, so that whatever Shape changes below leaves the loaded template as it was.
            object = CopyObjectTree(*original->object);
            object->name = original->object->name;
        } else {
            object = std::make_unique<SceneObject>("");
        }
        Shape(place, *object, place.Has("template"));
        return object;
    }

    // Starts from the values the object already has, so a key that is missing keeps what the
    // template said. With isCopy, children are matched by name before new ones are added.
    void Shape(const JsonPlace& place, SceneObject& object, bool isCopy) {
        glm::vec3 position = object.transform.LocalPosition(), scale = object.transform.LocalScale();
        glm::quat rotation = object.transform.LocalRotation();
        bool isActive = object.IsActive();
        for (const auto& entry : place.Object()) {
            JsonPlace value = place.At(entry.key());
            if (entry.key() == "name") ReadJson(value, object.name);
            else if (entry.key() == "tag") ReadJson(value, object.tag);
            else if (entry.key() == "layer") ReadJson(value, object.layer);
            else if (entry.key() == "active") ReadJson(value, isActive);
            else if (entry.key() == "position") ReadJson(value, position);
            else if (entry.key() == "rotation") ReadJson(value, rotation);
            else if (entry.key() == "scale") ReadJson(value, scale);
            else if (entry.key() == "components") ShapeComponents(value, object);
            else if (entry.key() == "children") ShapeChildren(value, object, isCopy);
            else if (entry.key() != "template") value.Fail("objects have no such key");
        }
        // Set only when given, whereas rotation and scale are written back even if unchanged.
        // WriteObjectTree omits the position of an object with a rectangle, and reading that back
        // leaves the position alone.
        if (place.Has("position")) object.transform.SetLocalPosition(position);
        object.transform.SetLocalRotation(rotation);
        object.transform.SetLocalScale(scale);
        object.SetActive(isActive);
    }

    void ShapeComponents(const JsonPlace& list, SceneObject& object) {
        // Each component answers to one entry at most. If a template has two Bells, the first Bell
        // entry changes the first, the second entry the second, and a third entry adds a new one.
        std::set<const Component*> taken;
        for (size_t i = 0; i < list.Array().size(); ++i) {
            JsonPlace place = list.At(i);
            std::string name(place.At("type").Text());
            const AuthoredType* type = AuthoredTypes::Find(name);
            Component* component = nullptr;
            for (const auto& existing : object.Components()) {
                bool isMeant = type && AuthoredTypes::Find(*existing) == type && !taken.contains(existing.get());
                if (isMeant && !component) component = existing.get();
            }
            if (!component) {
                // An unknown name, a type that can't be created and a type that is no component
                // all leave the cast below null and end in the same error.
                std::unique_ptr<Referable> made = type && type->create ? type->create() : nullptr;
                if (!dynamic_cast<Component*>(made.get()))
                    place.At("type").Fail("there is no component \"" + name + "\"");
                component = &object.AddComponent(std::unique_ptr<Component>(static_cast<Component*>(made.release())));
            }
            taken.insert(component);
            // The address of the JSON value is the key under which ReadFields finds the component
            // again, so the document must stay in place until reading ends.
            components[&place.Value()] = component;
        }
    }

    void ShapeChildren(const JsonPlace& list, SceneObject& object, bool isCopy) {
        for (size_t i = 0; i < list.Array().size(); ++i) {
            JsonPlace place = list.At(i);
            SceneObject* existing = nullptr;
            // Entries with a template or without a name add a child. In a copy, a name also
            // matches a child that an earlier entry of this list added, so naming Price twice
            // gives one child there, but two in a plain object.
            if (isCopy && place.Has("name") && !place.Has("template")) existing = object.Find(place.At("name").Text());
            if (existing) Shape(place, *existing, true);
            else existing = &object.Attach(Build(place));
            children[&place.Value()] = existing;
        }
    }

    void ReadFields(const JsonPlace& place, SceneObject& object) {
        ReferenceScope scope(object);
        if (place.Has("components")) {
            JsonPlace list = place.At("components");
            for (size_t i = 0; i < list.Array().size(); ++i) {
                Component& component = *components.at(&list.At(i).Value());
                AuthoredTypes::Of(component).Read(list.At(i), component);
            }
        }
        if (place.Has("children")) {
            JsonPlace list = place.At("children");
            for (size_t i = 0; i < list.Array().size(); ++i) ReadFields(list.At(i), *children.at(&list.At(i).Value()));
        }
    }

    // Neither map owns anything. The root is not in children, since Read passes it to ReadFields
    // directly.
    std::unordered_map<const boost::json::value*, Component*> components;
    std::unordered_map<const boost::json::value*, SceneObject*> children;
};

std::unique_ptr<SceneObject> CopyShape(const SceneObject& original, CopyMap& copies) {
    auto copy = std::make_unique<SceneObject>(original.name);
    copies[&original] = copy.get();
    copy->tag = original.tag;
    copy->layer = original.layer;
    copy->SetActive(original.IsActive());
    copy->transform.SetLocalPosition(original.transform.LocalPosition());
    copy->transform.SetLocalRotation(original.transform.LocalRotation());
    copy->transform.SetLocalScale(original.transform.LocalScale());
    // The order must stay the same: Instantiate for a component finds its copy by the index of the
    // original.
    for (const auto& component : original.Components()) {
        std::unique_ptr<Referable> made = AuthoredTypes::Of(*component).create();
        // Has to come before release, after which made is null.
        copies[component.get()] = made.get();
        copy->AddComponent(std::unique_ptr<Component>(static_cast<Component*>(made.release())));
    }
    for (const SceneObject* child : original.Children()) copy->Attach(CopyShape(*child, copies));
    return copy;
}

JsonDocument ReadDocument(const AssetFile& file) {
    JsonDocument document = ParseJson(file.path, file.bytes);
    // Unknown keys are tolerated only if the engine's ContentAge says that the content may be
    // newer. It is asked at each load, so a change affects documents parsed later.
    document.RefuseUnknownKeys = !Engine::Current().Part<ContentAge>().MayBeNewer;
    return document;
}

// Nobody reads these constants; initialising them is what registers the loaders.
[[maybe_unused]] const bool loadsTemplates =
    AssetLibrary::AddLoader(".template.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
        auto asset = std::make_unique<Template>();
        asset->object = ReadObjectTree(ReadDocument(file));
        return asset;
    });

[[maybe_unused]] const bool loadsScenes =
    AssetLibrary::AddLoader(".scene.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
        // Keeps the parsed text rather than a tree, so each load of the scene can build fresh
        // objects from it.
        auto asset = std::make_unique<SceneText>();
        asset->document = ReadDocument(file);
        return asset;
    });

// Everything a VORLAN_ASSET line describes: {"type": "Sprite", "density": 2}
[[maybe_unused]] const bool loadsAssets =
    AssetLibrary::AddLoader(".asset.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
        JsonDocument document = ReadDocument(file);
        JsonPlace place(document);
        std::string name(place.At("type").Text());
        const AuthoredType* type = AuthoredTypes::Find(name);
        std::unique_ptr<Referable> made = type && type->create ? type->create() : nullptr;
        if (!dynamic_cast<Asset*>(made.get())) place.At("type").Fail("there is no asset type \"" + name + "\"");
        type->Read(place, *made);
        return std::unique_ptr<Asset>(static_cast<Asset*>(made.release()));
    });

}  // namespace

std::unique_ptr<SceneObject> ReadObjectTree(const JsonDocument& document) {
    return TreeReader().Read(JsonPlace(document));
}

// Apart from name and position, the object's own values are written only where they differ from
// the defaults. Copies of templates are written out in full.
boost::json::object WriteObjectTree(const SceneObject& object) {
    boost::json::object json{{"name", object.name}};
    if (!object.tag.empty()) json["tag"] = object.tag;
    if (object.layer != Layer()) json["layer"] = object.layer.Name();
    if (!object.IsActive()) json["active"] = false;
    const Transform& transform = object.transform;
    if (!object.GetRectangle()) json["position"] = WriteJson(transform.LocalPosition());
    if (transform.LocalRotation() != glm::quat(1, 0, 0, 0)) json["rotation"] = WriteJson(transform.LocalRotation());
    if (transform.LocalScale() != glm::vec3(1)) json["scale"] = WriteJson(transform.LocalScale());
    boost::json::array components, children;
    for (const auto& component : object.Components())
        components.push_back(AuthoredTypes::Of(*component).Write(*component));
    for (const SceneObject* child : object.Children()) children.push_back(WriteObjectTree(*child));
    if (!components.empty()) json["components"] = components;
    if (!children.empty()) json["children"] = children;
    return json;
}

std::unique_ptr<SceneObject> CopyObjectTree(const SceneObject& original) {
    CopyMap copies;
    std::unique_ptr<SceneObject> copy = CopyShape(original, copies);
    // The order doesn't matter, as every copy exists by now. Objects are skipped because CopyShape
    // has copied their values already.
    for (auto [from, to] : copies)
        if (dynamic_cast<const Component*>(from)) AuthoredTypes::Of(*from).Copy(*from, *to, copies);
    return copy;
}

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent) {
    std::unique_ptr<SceneObject> copy = CopyObjectTree(original);
    copy->name += "(Clone)";
    return Engine::Current().Adopt(std::move(copy), parent);
}

SceneObject& Instantiate(const SceneObject& original, glm::vec3 position, glm::quat rotation, SceneObject* parent) {
    std::unique_ptr<SceneObject> copy = CopyObjectTree(original);
    copy->name += "(Clone)";
    // Position and rotation are meant in the world, but are stored relative to the parent. With an
    // unrotated, unscaled parent at (10, 0, 0), the position (12, 0, 0) becomes (2, 0, 0). The
    // world rotation is parent times local, hence the inverse on the left.
    if (parent) {
        position = parent->transform.ToLocal(position);
        rotation = glm::inverse(parent->transform.Rotation()) * rotation;
    }
    copy->transform.SetLocalPosition(position);
    copy->transform.SetLocalRotation(rotation);
    return Engine::Current().Adopt(std::move(copy), parent);
}

}  // namespace vorlan
