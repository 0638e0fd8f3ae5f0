/*
 * Plays a sand effect at a point in the world. A value runs from 0 to 1, and each step of it sets
 * numbers of the chosen material, drives the animator and, at listed moments, fires a particle
 * blast. SpawnEffect and OnFrame both end in UpdateValues, which turns the value into what is
 * seen.
 */
#include "match/view/spare/HandGrab.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(HandGrab, Component,
    (animator, sandMaterial, playbackSpeed, materialPropertiesCurve, materialProperties, sandBlasts,
        sandBlastPartcileSystem),
    (GrabRelease, Reset))

void HandGrab::SpawnEffect(glm::vec3 worldPosition) {
    Object().transform.SetPosition(worldPosition);
    SetMaterial("_YPosition", worldPosition.y);
    animationValue = 0;
    UpdateValues();
}

void HandGrab::Reset() {
    // SpawnEffect rewinds the value alone, so blasts that have been fired come again only after
    // this.
    sandBlastIndex = 0;
    animationValue = 0;
}

void HandGrab::OnFrame() {
    // At the default speed of 0.6 the value needs about 1.67 seconds to reach 1, where it stays.
    animationValue = std::min(animationValue + Time().delta * playbackSpeed, 1.0f);
    UpdateValues();
}

float HandGrab::NextTimestamp() const {
    // Above anything the value can reach, so no blast is due once the list is used up.
    constexpr float Never = 100;
    return sandBlastIndex < sandBlasts.size() ? sandBlasts[sandBlastIndex].x : Never;
}

void HandGrab::UpdateValues() {
    // Only the next blast is looked at, so the list has to be in order of time. One blast at most
    // is fired in a call; a second that is due waits for the next frame. A blast set at exactly 1
    // never comes, as the value stops there.
    if (animationValue > NextTimestamp()) {
        const float angle = sandBlasts[sandBlastIndex++].y;
        if (sandBlastPartcileSystem) {
            sandBlastPartcileSystem->Object().transform.SetLocalEuler({angle, -90, 0});
            sandBlastPartcileSystem->Play();
        }
    }
    const float share = std::clamp(materialPropertiesCurve.Evaluate(animationValue), 0.0f, 1.0f);
    for (const MaterialFloatValue& each : materialProperties)
        SetMaterial(each.property_id, glm::mix(each.from, each.to, share));
    if (animator) animator->SetFloat("animTime", animationValue);
}

void HandGrab::SetMaterial(const std::string& property, float value) {
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true)) {
        for (const auto& material : renderer->Materials())
            if (material && material->name == sandMaterial) material->SetFloat(property, value);
    }
}

}  // namespace vorlan
