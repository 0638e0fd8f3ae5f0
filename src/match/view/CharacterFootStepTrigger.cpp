/*
 * Follows the height of both ankles and reports a step when a raised foot comes down.
 */
#include "match/view/CharacterFootStepTrigger.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(CharacterFootStepTrigger, Component, (effectsController), ())

void CharacterFootStepTrigger::OnLateFrame() {
    constexpr float Down = 0.16f, Up = 0.26f;  // an ankle over the ground
    auto* renderer = Object().GetComponentInParents<ModelRenderer>();
    if (!renderer || !effectsController) return;
    for (size_t i = 0; i < isUp.size(); ++i) {
        const float height = renderer->JointToWorld(i == 0 ? "FootL" : "FootR")[3].y - renderer->floor.x;
        if (isUp[i] && height < Down) effectsController->OnFootStep();
        // Between the two heights the flag stays as it is, so a trembling foot isn't heard twice:
        // 0.30 raises it, 0.20 changes nothing, 0.15 makes the step.
        if (height < Down || height > Up) isUp[i] = height > Up;
    }
}

}  // namespace vorlan
