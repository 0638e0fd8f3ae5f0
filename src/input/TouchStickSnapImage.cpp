/*
 * Swaps and turns an image as the stick moves, with one picture for rest and one for use. OnStart
 * also shows the present position, so the image is right before the first change.
 */
#include "input/TouchStickSnapImage.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(TouchStickSnapImage, Component, (touchJoystick, stickImage, idleImage, inUseImage), ())

void TouchStickSnapImage::OnStart() {
    if (!touchJoystick) return;
    moved = touchJoystick->PositionChanged.Add([this](glm::vec2 position) { Show(position); });
    Show(touchJoystick->Value());
}

void TouchStickSnapImage::Show(glm::vec2 position) {
    if (!stickImage) return;
    const bool isIdle = position == glm::vec2(0);
    stickImage->sprite = isIdle ? idleImage : inUseImage;
    stickImage->SetEnabled(bool(stickImage->sprite));
    // Up gives 0 degrees, and right, (1, 0), gives -90.
    const float angle = isIdle ? 0 : -glm::degrees(std::atan2(position.x, position.y));
    stickImage->Object().transform.SetLocalEuler({0, 0, angle});
}

}  // namespace vorlan
