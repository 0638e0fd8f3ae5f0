/*
 * Keeps the tree of objects, in which a parent owns its children and each child points back to its
 * parent. Moving an object means Detach and then Attach, which change only the tree; SetParent,
 * SetActive and AddComponent also tell the engine through UpdateLife when something may have
 * become active or inactive. Destroy only marks and queues, and the removal comes later. A scene
 * is itself the root object of its tree, which Parent and Path hide.
 */
#include "engine/objects/SceneObject.h"

#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>

namespace vorlan {

SceneObject::~SceneObject() = default;

SceneObject* SceneObject::Parent() const { return parent && !parent->isScene ? parent : nullptr; }

void SceneObject::SetParent(SceneObject* newParent, bool staysInWorld) {
    // IsInside also holds for the object itself, so it can't become its own parent.
    if (newParent && newParent->IsInside(*this)) throw std::logic_error(Path() + " can't be put inside itself");
    SceneObject* owner = newParent ? newParent : parent;
    if (!newParent)
        while (owner && owner->parent) owner = owner->parent;  // the scene
    if (owner == parent) return;

    // Read before the move, since the same local values mean another place under a new parent.
    glm::vec3 position = transform.Position();
    glm::quat rotation = transform.Rotation();
    glm::vec3 scale = transform.Scale();
    std::unique_ptr<SceneObject> self = parent ? Detach() : nullptr;
    if (!self) throw std::logic_error(Path() + " is a scene and can't be put elsewhere");
    owner->Attach(std::move(self));
    if (staysInWorld) {
        transform.SetPosition(position);
        transform.SetRotation(rotation);
        transform.SetScale(scale);
    }
    Engine::Current().UpdateLife(*this);
}

std::unique_ptr<SceneObject> SceneObject::Detach() {
    // Needs a parent, and asks for the index while the parent is still set.
    auto place = parent->children.begin() + SiblingIndex();
    std::unique_ptr<SceneObject> self = std::move(*place);
    parent->children.erase(place);
    parent = nullptr;
    return self;
}

SceneObject& SceneObject::Attach(std::unique_ptr<SceneObject> child, size_t index) {
    child->parent = this;
    return **children.insert(children.begin() + ptrdiff_t(std::min(index, children.size())), std::move(child));
}

std::vector<SceneObject*> SceneObject::Children() const {
    std::vector<SceneObject*> list;
    for (const auto& child : children) list.push_back(child.get());
    return list;
}

int SceneObject::SiblingIndex() const {
    if (!parent) return 0;
    auto isThis = [this](const auto& child) { return child.get() == this; };
    return int(std::find_if(parent->children.begin(), parent->children.end(), isThis) - parent->children.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!parent) return;
    SceneObject* owner = parent;
    // The index counts after the removal: moving A in A, B, C to 1 leaves B, C and gives B, A, C.
    // Detach clears parent, hence the saved owner.
    owner->Attach(Detach(), size_t(std::max(index, 0)));
}

SceneObject* SceneObject::Find(std::string_view path) const {
    // The whole text is compared first, so a name that itself contains a slash is found.
    for (const auto& child : children)
        if (child->name == path) return child.get();
    size_t slash = path.find('/');
    if (slash == std::string_view::npos) return nullptr;
    for (const auto& child : children) {
        if (child->name != path.substr(0, slash)) continue;
        // Several children may share the first name. If one has nothing that matches below it, the
        // next is tried.
        if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

bool SceneObject::IsInside(const SceneObject& ancestor) const {
    const SceneObject* object = this;
    while (object && object != &ancestor) object = object->parent;
    return object;
}

const SceneObject& SceneObject::Root() const {
    const SceneObject* root = this;
    while (root->parent) root = root->parent;
    return *root;
}

std::string SceneObject::Path() const { return Parent() ? Parent()->Path() + "/" + name : name; }

bool SceneObject::IsActiveInHierarchy() const {
    if (!active || isDying) return false;
    // The topmost object must be a scene, so nothing in a loose tree or a template counts as
    // active.
    return parent ? parent->IsActiveInHierarchy() : isScene;
}

void SceneObject::SetActive(bool value) {
    if (active == value) return;
    active = value;
    Engine::Current().UpdateLife(*this);
}

Component& SceneObject::AddComponent(std::unique_ptr<Component> component) {
    component->object = this;
    component->SetKind();
    if (auto* area = dynamic_cast<Rectangle*>(component.get())) {
        if (rectangle) throw std::logic_error(Path() + " has a rectangle already");
        rectangle = area;
    }
    Component& added = *components.emplace_back(std::move(component));
    if (IsActiveInHierarchy()) Engine::Current().UpdateLife({Ref<Component>(added)});
    return added;
}

void SceneObject::Drop(Component& component) {
    // The pointer would dangle once the component is freed below.
    if (rectangle == &component) rectangle = nullptr;
    std::erase_if(components, [&](const auto& other) { return other.get() == &component; });
}

SceneObject& NewObject(std::string name, SceneObject* parent) {
    auto object = std::make_unique<SceneObject>(std::move(name));
    return Engine::Current().Adopt(std::move(object), parent);
}

void Destroy(SceneObject* object) {
    // A second call before the removal does nothing, so an object is queued once.
    if (!object || object->isDoomed) return;
    if (!object->parent) throw std::logic_error(object->Path() + " is a scene or a template and can't be destroyed");
    object->isDoomed = true;
    Engine::Current().doomed.emplace_back(object);
}

void Destroy(Component* component) {
    if (!component || component->isDoomed) return;
    component->isDoomed = true;
    Engine::Current().doomed.emplace_back(component);
}

void KeepAcrossScenes(SceneObject& object) {
    SceneObject& kept = *Engine::Current().kept;
    // Objects anywhere below kept stay with their parent there.
    if (&object.Root() == &kept) return;
    object.SetParent(&kept);
}

}  // namespace vorlan
