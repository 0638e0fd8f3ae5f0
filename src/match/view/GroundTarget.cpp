/*
 * Keeps the object under the mean x of the camera's other targets and makes it a target too.
 */
#include "match/view/GroundTarget.h"

#include "engine/objects/AuthoredType.h"
#include "match/view/CameraController.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(GroundTarget, Component, (reach), ())

void GroundTarget::OnFrame() {
    CameraController* camera = CameraController::Instance();
    if (!camera) return;
    // Taken out before the mean is formed, so that its own place has no part in it.
    camera->RemoveTarget(Object());
    float sum = 0;
    int count = 0;
    for (const auto& fighter : camera->Targets()) {
        if (!fighter) continue;
        sum += fighter->transform.Position().x;
        ++count;
    }
    if (count == 0) return;
    glm::vec3 place = Object().transform.Position();
    // Fighters at 6 and 10 give 8, which a reach of 7 cuts to 7.
    place.x = std::clamp(sum / float(count), -reach, reach);
    Object().transform.SetPosition(place);
    camera->AddTarget(Object());
}

}  // namespace vorlan
