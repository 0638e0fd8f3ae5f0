#pragma once

#include "base/Json.h"
#include "engine/objects/Asset.h"
#include "engine/objects/SceneObject.h"

#include <memory>

// Scenes and templates as text:
//
//     {
//       "name": "Door", "tag": "Exit", "layer": "Arena", "active": false,
//       "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": [1, 1, 1],
//       "components": [{"type": "Door", "guard": "Hall/Guard", "onOpen": [{"object": "Hall", "call": "OnDoorOpen"}]}],
//       "children": [{"name": "Handle"}, {"template": "props/Lamp", "position": [0, 2, 0]}]
//     }
//
// An object with "template" starts as a copy of that template. Whatever else stands there is changed in the copy:
// components are found by their type and children by their name, others are added.
namespace vorlan {

class Template : public Asset {
public:
    std::unique_ptr<SceneObject> object;  // never part of a scene
};

class SceneText : public Asset {
public:
    JsonDocument document;
};

// A loose tree, for Engine::Adopt or Engine::ReplaceScene. Throws JsonError with place and reason.
std::unique_ptr<SceneObject> ReadObjectTree(const JsonDocument& document);
boost::json::object WriteObjectTree(const SceneObject& object);  // the same form, without templates

// A copy outside all scenes, see Instantiate.
std::unique_ptr<SceneObject> CopyObjectTree(const SceneObject& original);

}  // namespace vorlan
