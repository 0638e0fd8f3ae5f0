/*
 * Walks the object tree down through the children or up along the parents and hands back plain
 * pointers to what fits. The object a search starts from is not tested itself. The two list
 * searches share one recursive walk and differ only in the test they pass to it, while the single
 * searches stop at their first match.
 */
#include "engine/objects/Searches.h"

#include <algorithm>

namespace vorlan {

template <class Fits>
static void AddBelow(const SceneObject& object, const Fits& fits, std::vector<SceneObject*>& found) {
    for (SceneObject* child : object.Children()) {
        AddBelow(*child, fits, found);
        if (fits(*child)) found.push_back(child);
    }
}

std::vector<SceneObject*> FindChildSceneObjectsWithLayer(const SceneObject& object, std::string_view layer) {
    std::vector<SceneObject*> found;
    AddBelow(object, [&](const SceneObject& each) { return each.layer.Name() == layer; }, found);
    return found;
}

std::vector<SceneObject*> FindChildSceneObjectsWithTag(
    const SceneObject& object, const std::vector<std::string>& texts) {
    std::vector<SceneObject*> found;
    const auto fits = [&](const SceneObject& each) {
        // A part of the tag is enough here, unlike in the single searches. An empty list of texts
        // fits nothing.
        return std::ranges::any_of(texts, [&](const std::string& text) { return each.tag.find(text) != text.npos; });
    };
    AddBelow(object, fits, found);
    return found;
}

SceneObject* FindChildSceneObjectWithTag(const SceneObject& object, std::string_view tag) {
    for (int i = 0; i < object.ChildCount(); ++i) {
        SceneObject& child = object.Child(i);
        // Looks below the child before testing the child itself, which keeps to the order of the
        // lists: a match deep under the first child wins over the second child.
        if (SceneObject* below = FindChildSceneObjectWithTag(child, tag)) return below;
        if (child.tag == tag) return &child;
    }
    return nullptr;
}

SceneObject* FindParentSceneObjectWithTag(const SceneObject& object, std::string_view tag) {
    for (SceneObject* parent = object.Parent(); parent; parent = parent->Parent())
        if (parent->tag == tag) return parent;
    return nullptr;
}

}  // namespace vorlan
