#pragma once

#include "engine/objects/SceneObject.h"

#include <vector>

namespace vorlan {

// Objects that come and go together with a page.
class AutoShowSceneObjects : public Component {
public:
    std::vector<Ref<SceneObject>> sceneObjectsToShow;
    std::vector<Ref<SceneObject>> sceneObjectsToHide;
    std::vector<Ref<SceneObject>> sceneObjectsInSync;   // shown only as long as the page is
    std::vector<Ref<SceneObject>> sceneObjectsOutSync;  // hidden as long
    std::vector<Ref<SceneObject>> sceneObjectsToCenter;

private:
    void OnEnable() override;
    void OnDisable() override;
};

// Hides some objects after a while, and shows others.
class AutoShowSceneObjectsTime : public Component {
public:
    float timeBeforeHide = 0;
    std::vector<Ref<SceneObject>> sceneObjectsToHide;
    float timeBeforeShow = 0;
    std::vector<Ref<SceneObject>> sceneObjectsToShow;

private:
    void OnEnable() override;
};

}  // namespace vorlan
