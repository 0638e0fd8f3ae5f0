#include "hud/FightersBehind.h"

#include "engine/drawing/Camera.h"
#include "match/view/CameraController.h"
#include "match/view/GroundTarget.h"

#include <algorithm>

namespace vorlan {

int FightersBehind(const Rectangle& area) {
    const CameraController* controller = CameraController::Instance();
    const Camera* camera = Camera::Main();
    if (!controller || !camera) return 0;
    constexpr glm::vec3 ToFeet(-0.7f, -0.9f, 0), ToSigns(0.7f, 1.8f, 0);  // from a fighter's middle
    const auto corners = area.WorldCorners();
    return int(std::ranges::count_if(controller->Targets(), [&](const Ref<SceneObject>& fighter) {
        if (!fighter || fighter->GetComponent<GroundTarget>()) return false;
        const glm::vec3 middle = fighter->transform.Position();
        const glm::vec3 low = camera->WorldToScreen(middle + ToFeet), high = camera->WorldToScreen(middle + ToSigns);
        return low.x < corners[2].x && high.x > corners[0].x && low.y < corners[2].y && high.y > corners[0].y;
    }));
}

}  // namespace vorlan
