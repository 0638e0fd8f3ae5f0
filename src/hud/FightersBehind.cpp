#include "hud/FightersBehind.h"

#include "engine/drawing/Camera.h"
#include "hud/CharacterHUD.h"
#include "match/view/CameraController.h"
#include "match/view/CameraTarget.h"
#include "match/view/FighterOutline.h"
#include "match/view/GroundTarget.h"

#include <algorithm>

namespace vorlan {

int FightersBehind(const Rectangle& area) {
    const CameraController* controller = CameraController::Instance();
    const Camera* camera = Camera::Main();
    if (!controller || !camera) return 0;
    const auto corners = area.WorldCorners();
    return int(std::ranges::count_if(controller->Targets(), [&](const Ref<SceneObject>& fighter) {
        if (!fighter || fighter->GetComponent<GroundTarget>() || fighter->GetComponent<CameraTarget>()) return false;
        const glm::vec3 middle = fighter->transform.Position();
        const glm::vec3 low = camera->WorldToScreen(middle + glm::vec3(FighterFeet, 0));
        glm::vec3 high = camera->WorldToScreen(middle + glm::vec3(FighterArrow, 0));
        if (const auto* signs = fighter->GetComponent<CharacterHUD>()) high.y = signs->TopOnScreen().value_or(high.y);
        return low.x < corners[2].x && high.x > corners[0].x && low.y < corners[2].y && high.y > corners[0].y;
    }));
}

}  // namespace vorlan
