#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Layers.h"
#include "engine/objects/Transform.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

class Rectangle;

// A thing in a scene: a place in the tree of objects, and components that make it something.
class SceneObject final : public Referable {
public:
    explicit SceneObject(std::string name) : name(std::move(name)) {}
    ~SceneObject() override;

    std::string name;
    std::string tag;
    Layer layer;
    Transform transform{*this};

    SceneObject* Parent() const;                   // none for the uppermost objects of a scene
    SceneObject* Owner() const { return parent; }  // the same, but the scene for its uppermost objects
    // Without a parent the object goes to the top of its scene. It stays where it is in the world, or else keeps its
    // place relative to its parent.
    void SetParent(SceneObject* parent, bool staysInWorld = true);
    int ChildCount() const { return int(children.size()); }
    SceneObject& Child(int index) const { return *children.at(size_t(index)); }
    std::vector<SceneObject*> Children() const;  // a copy, so that the loop over it may move them
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                   // beyond the end means last
    SceneObject* Find(std::string_view path) const;    // a child by its exact name, or further down by "a/b"
    bool IsInside(const SceneObject& ancestor) const;  // or is the same
    const SceneObject& Root() const;                   // the scene, or the uppermost object of a loose tree
    std::string Path() const;                          // "Canvas/Menu/Play", for messages
    // For building a loose tree. Engine::Adopt brings a tree into a scene.
    SceneObject& Attach(std::unique_ptr<SceneObject> child, size_t index = size_t(-1));

    bool IsActive() const { return active; }
    bool IsActiveInHierarchy() const;
    void SetActive(bool value);  // all OnEnable or OnDisable below have run when it returns

    // T may be any class that components derive from. Searches go through the tree in its order.
    template <class T>
    T* GetComponent() const;
    template <class T>
    T* GetComponentInParents() const;  // on this object or its nearest ancestor
    template <class T>
    T* GetComponentInChildren(bool withInactive = false) const;  // on this object or below
    template <class T>
    std::vector<T*> GetComponentsInChildren(bool withInactive = false) const;
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }
    Rectangle* GetRectangle() const { return rectangle; }

    // On an active object the component's OnCreate and OnEnable have run when it returns.
    template <std::derived_from<Component> T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(std::make_unique<T>()));
    }
    Component& AddComponent(std::unique_ptr<Component> component);

private:
    friend class Engine;
    friend class Component;
    friend void Destroy(SceneObject* object);

    template <class T, class Visitor>
    bool VisitComponents(bool withInactive, Visitor&& visit) const;  // until `visit` returns true
    std::unique_ptr<SceneObject> Detach();
    void Drop(Component& component);

    SceneObject* parent = nullptr;
    std::vector<std::unique_ptr<SceneObject>> children;
    std::vector<std::unique_ptr<Component>> components;
    Rectangle* rectangle = nullptr;
    bool active = true;
    bool isScene = false;
    bool isDoomed = false;  // will be gone at the end of the frame
    bool isDying = false;   // is being removed right now and can't become active again
};

template <class T>
T* SceneObject::GetComponent() const {
    for (const auto& component : components)
        if (T* found = component->As<T>()) return found;
    return nullptr;
}

template <class T>
T* SceneObject::GetComponentInParents() const {
    for (const SceneObject* object = this; object; object = object->Parent())
        if (T* found = object->GetComponent<T>()) return found;
    return nullptr;
}

template <class T, class Visitor>
bool SceneObject::VisitComponents(bool withInactive, Visitor&& visit) const {
    if (!withInactive && !active) return false;
    for (const auto& component : components) {
        T* found = component->As<T>();
        if (found && visit(found)) return true;
    }
    for (const auto& child : children)
        if (child->VisitComponents<T>(withInactive, visit)) return true;
    return false;
}

template <class T>
T* SceneObject::GetComponentInChildren(bool withInactive) const {
    T* first = nullptr;
    if (withInactive || IsActiveInHierarchy())
        VisitComponents<T>(withInactive, [&](T* found) { return first = found; });
    return first;
}

template <class T>
std::vector<T*> SceneObject::GetComponentsInChildren(bool withInactive) const {
    std::vector<T*> all;
    if (withInactive || IsActiveInHierarchy()) {
        VisitComponents<T>(withInactive, [&](T* found) {
            all.push_back(found);
            return false;
        });
    }
    return all;
}

// Makes an empty object, at the top of the active scene or below a parent.
SceneObject& NewObject(std::string name, SceneObject* parent = nullptr);

// Copies an object with all below it, as it was authored: described fields are copied and references among the copied
// objects point to the copies, but nothing that only running code knows. Its name ends in "(Clone)", its place relative
// to the parent stays, and the copy's OnCreate and OnEnable have run when this returns.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
SceneObject& Instantiate(
    const SceneObject& original, glm::vec3 position, glm::quat rotation, SceneObject* parent = nullptr);

// Copies the component's whole object and returns the copy of the component.
template <std::derived_from<Component> T>
T& Instantiate(const T& original, SceneObject* parent = nullptr) {
    SceneObject& copy = Instantiate(original.Object(), parent);
    const auto& components = original.Object().Components();
    size_t index = 0;
    while (components[index].get() != &original) ++index;
    return static_cast<T&>(*copy.Components()[index]);
}

// Takes effect at the end of the frame. Until then children still count and references still hold.
void Destroy(SceneObject* object);
void Destroy(Component* component);

void KeepAcrossScenes(SceneObject& object);  // moves it to the top and out of the scene

}  // namespace vorlan
