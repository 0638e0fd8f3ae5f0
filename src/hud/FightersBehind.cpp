/*
 * Finds out which bodies of the scene overlap a rectangle on the screen. FightersBehind goes
 * through the camera's targets and weighs those for which IsBehind holds. Without a camera or its
 * controller, nothing counts as hidden.
 */
#include "hud/FightersBehind.h"

#include "hud/CharacterHUD.h"
#include "hud/ScreenArea.h"
#include "match/view/CameraController.h"
#include "match/view/CameraTarget.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/FighterOutline.h"

namespace vorlan {

bool IsBehind(const Rectangle& area, const SceneObject& body) {
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    ScreenArea seen(*camera, body.transform.Position(), FighterFeet, FighterArrow);
    // Signs raise the upper edge to their own top. If they have none on the screen, the edge taken
    // from the body stays.
    if (const auto* signs = body.GetComponent<CharacterHUD>()) seen.high.y = signs->TopOnScreen().value_or(seen.high.y);
    return seen.Touches(ScreenArea(area));
}

int FightersBehind(const Rectangle& area) {
    const CameraController* controller = CameraController::Instance();
    if (!controller) return 0;
    int count = 0;
    for (const Ref<SceneObject>& each : controller->Targets()) {
        if (!each || each->GetComponent<CameraTarget>()) continue;
        if (!IsBehind(area, *each)) continue;
        const auto* fighter = each->GetComponent<CharacterEventHandler>();
        count += fighter && fighter->IsLocalPlayer() ? 2 : 1;
    }
    return count;
}

}  // namespace vorlan
