/*
 * Keeps its object on the camera controller's list of targets while it is enabled; without a
 * controller it does nothing.
 */
#include "match/view/CameraTarget.h"

#include "engine/objects/AuthoredType.h"
#include "match/view/CameraController.h"

namespace vorlan {

VORLAN_COMPONENT(CameraTarget, Component, (), ())

void CameraTarget::OnEnable() {
    if (CameraController* camera = CameraController::Instance()) camera->AddTarget(Object());
}

void CameraTarget::OnDisable() {
    if (CameraController* camera = CameraController::Instance()) camera->RemoveTarget(Object());
}

}  // namespace vorlan
