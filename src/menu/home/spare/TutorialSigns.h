#pragma once

#include "engine/canvas/Label.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

// Counts the steps of the tutorial: "3/8".
class TutorialTextStepIndex : public Component {
public:
    int currentStepIndex = 0;

private:
    void OnStart() override;
};

// A circle around something on a canvas: another one where that lies over everything else than where it stands in the scene.
class TutorialCircle : public Component {
public:
    Ref<SceneObject> showWhenScreenSpace, showWhenCameraOverlay;

private:
    void OnStart() override;
};

}  // namespace vorlan
