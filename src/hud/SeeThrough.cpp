#include "hud/SeeThrough.h"

#include "engine/canvas/Canvas.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"
#include "match/view/CameraController.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(SeeThrough, Component, (fadedAlpha, fadeSeconds), ())

bool SeeThrough::CoversFighter() const {
    const CameraController* controller = CameraController::Instance();
    const Camera* camera = Camera::Main();
    if (!controller || !camera) return false;
    constexpr glm::vec3 reach(0.7f, 0.9f, 0);  // of a fighter, from his middle
    const auto corners = Object().GetRectangle()->WorldCorners();
    return std::ranges::any_of(controller->Targets(), [&](const Ref<SceneObject>& fighter) {
        if (!fighter) return false;
        const glm::vec3 middle = fighter->transform.Position();
        const glm::vec3 low = camera->WorldToScreen(middle - reach), high = camera->WorldToScreen(middle + reach);
        return low.x < corners[2].x && high.x > corners[0].x && low.y < corners[2].y && high.y > corners[0].y;
    });
}

void SeeThrough::OnFrame() {
    auto* group = Object().GetComponent<CanvasGroup>();
    if (!group) return;
    const float step = Time().delta * (1 - fadedAlpha) / fadeSeconds;
    const float goal = CoversFighter() ? fadedAlpha : 1;
    group->alpha += std::clamp(goal - group->alpha, -step, step);
}

}  // namespace vorlan
