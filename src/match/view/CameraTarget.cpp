#include "match/view/CameraTarget.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "match/view/CameraController.h"

namespace vorlan {

VORLAN_COMPONENT(CameraTarget, Component, (seconds), ())

void CameraTarget::OnEnable() {
    shownFor = 0;
    if (CameraController* camera = CameraController::Instance()) camera->AddTarget(Object());
}

void CameraTarget::OnFrame() {
    shownFor += Time().delta;
    if (seconds > 0 && shownFor >= seconds) OnDisable();
}

void CameraTarget::OnDisable() {
    if (CameraController* camera = CameraController::Instance()) camera->RemoveTarget(Object());
}

}  // namespace vorlan
