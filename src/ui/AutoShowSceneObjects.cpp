/*
 * Switches lists of objects on and off when its own object is enabled. The show and hide lists
 * stay as they were set, while the two sync lists are turned round again on disabling. The timed
 * kind sets its lists from routines after a wait.
 */
#include "ui/AutoShowSceneObjects.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(AutoShowSceneObjects, Component,
    (sceneObjectsToShow, sceneObjectsToHide, sceneObjectsInSync, sceneObjectsOutSync, sceneObjectsToCenter), ())
VORLAN_COMPONENT(
    AutoShowSceneObjectsTime, Component, (timeBeforeHide, sceneObjectsToHide, timeBeforeShow, sceneObjectsToShow), ())

static void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
    for (const Ref<SceneObject>& object : objects) SetShown(object, isActive);
}

void AutoShowSceneObjects::OnEnable() {
    // The last list wins: an object both to show and to hide ends hidden.
    SetAllActive(sceneObjectsToShow, true);
    SetAllActive(sceneObjectsToHide, false);
    SetAllActive(sceneObjectsInSync, true);
    SetAllActive(sceneObjectsOutSync, false);
    for (const Ref<SceneObject>& object : sceneObjectsToCenter)
        if (object) object->transform.SetLocalPosition({0, 0, 0});
}

void AutoShowSceneObjects::OnDisable() {
    SetAllActive(sceneObjectsInSync, false);
    SetAllActive(sceneObjectsOutSync, true);
}

void AutoShowSceneObjectsTime::OnEnable() {
    auto setLater = [this](const std::vector<Ref<SceneObject>>& objects, float seconds, bool isActive) {
        StartRoutine([&objects, seconds, isActive]() -> Routine {
            co_await Seconds(seconds);
            SetAllActive(objects, isActive);
        });
    };
    // Both waits start together: with 2 and 3 seconds the second list appears 3 seconds after
    // enabling, not 5.
    setLater(sceneObjectsToHide, timeBeforeHide, false);
    setLater(sceneObjectsToShow, timeBeforeShow, true);
}

}  // namespace vorlan
