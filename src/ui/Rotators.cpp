/*
 * Turns objects by speed times frame time in each frame, so the pace doesn't depend on the frame
 * rate.
 */
#include "ui/Rotators.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

VORLAN_COMPONENT(UIRotator, Component, (RotationSpeed, direction), ())
VORLAN_COMPONENT(LoadingSpinner, Component, (rotateSpeed, clockwise), ())

static void Turn(SceneObject& object, glm::vec3 degrees) {
    object.transform.SetLocalRotation(object.transform.LocalRotation() * Transform::FromEuler(degrees));
}

void UIRotator::OnFrame() { Turn(Object(), direction * RotationSpeed * Time().delta); }

// At 200 degrees a second, a frame of 0.05 s turns it by -10 degrees when clockwise.
void LoadingSpinner::OnFrame() { Turn(Object(), {0, 0, (clockwise ? -1 : 1) * rotateSpeed * Time().delta}); }

}  // namespace vorlan
