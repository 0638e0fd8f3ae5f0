#include "hud/FightersBehind.h"

#include "engine/drawing/Camera.h"
#include "hud/CharacterHUD.h"
#include "match/view/CameraController.h"
#include "match/view/CameraTarget.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/FighterOutline.h"
#include "match/view/GroundTarget.h"

namespace vorlan {

bool IsBehind(const Rectangle& area, const SceneObject& body) {
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const auto corners = area.WorldCorners();
    const glm::vec3 middle = body.transform.Position();
    const glm::vec3 low = camera->WorldToScreen(middle + glm::vec3(FighterFeet, 0));
    glm::vec3 high = camera->WorldToScreen(middle + glm::vec3(FighterArrow, 0));
    if (const auto* signs = body.GetComponent<CharacterHUD>()) high.y = signs->TopOnScreen().value_or(high.y);
    return low.x < corners[2].x && high.x > corners[0].x && low.y < corners[2].y && high.y > corners[0].y;
}

int FightersBehind(const Rectangle& area) {
    const CameraController* controller = CameraController::Instance();
    if (!controller) return 0;
    int count = 0;
    for (const Ref<SceneObject>& each : controller->Targets()) {
        if (!each || each->GetComponent<GroundTarget>() || each->GetComponent<CameraTarget>()) continue;
        if (!IsBehind(area, *each)) continue;
        const auto* fighter = each->GetComponent<CharacterEventHandler>();
        count += fighter && fighter->IsLocalPlayer() ? 2 : 1;
    }
    return count;
}

}  // namespace vorlan
