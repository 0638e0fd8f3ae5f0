#pragma once

#include "engine/objects/SceneObject.h"

// Finds objects by their tag or layer. Below an object each one comes after what is below it in turn.
namespace vorlan {

std::vector<SceneObject*> FindChildSceneObjectsWithLayer(const SceneObject& object, std::string_view layer);
// Whose tag contains one of the texts.
std::vector<SceneObject*> FindChildSceneObjectsWithTag(
    const SceneObject& object, const std::vector<std::string>& texts);

// With exactly this tag: the first one below, or the nearest one above. None when there is no such object.
SceneObject* FindChildSceneObjectWithTag(const SceneObject& object, std::string_view tag);
SceneObject* FindParentSceneObjectWithTag(const SceneObject& object, std::string_view tag);

// Of the first object below with this tag; none when that has no such component.
template <class T>
T* FindComponentInChildWithTag(const SceneObject& object, std::string_view tag) {
    const SceneObject* found = FindChildSceneObjectWithTag(object, tag);
    return found ? found->GetComponent<T>() : nullptr;
}

}  // namespace vorlan
