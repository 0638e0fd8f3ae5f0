#include "match/view/CameraTarget.h"

#include "engine/objects/AuthoredType.h"
#include "match/view/CameraController.h"

namespace vorlan {

VORLAN_COMPONENT(CameraTarget, Component, (), ())

void CameraTarget::OnStart() {
    if (auto* camera = CameraController::Instance()) camera->AddTarget(Object());
}

void CameraTarget::OnDisable() {
    if (auto* camera = CameraController::Instance()) camera->RemoveTarget(Object());
}

}  // namespace vorlan
