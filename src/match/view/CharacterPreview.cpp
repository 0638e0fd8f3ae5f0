#include "match/view/CharacterPreview.h"

#include "engine/objects/AuthoredType.h"
#include "progression/characters/CharacterConfig.h"

namespace vorlan {

VORLAN_COMPONENT(CharacterPreview, Component, (debug, animator, forceApplyScaling, offset, rotation, scale), ())

void CharacterPreview::OnCreate() {
    if (!animator) animator = Object().GetComponentInChildren<Animator>();
}

void CharacterPreview::Stand(bool applyScaling) {
    Transform& place = Object().transform;
    place.SetLocalPosition({offset.x, 0, offset.z});
    place.SetLocalRotation(glm::quat(glm::radians(rotation)));
    place.SetLocalScale(applyScaling || forceApplyScaling ? scale : glm::vec3(1));
    if (animator) animator->Play("Idle");
}

bool CharacterPreview::IsIdle() const { return animator && animator->StateName() == "Idle"; }

void CharacterPreview::UpdateColorPalette(const CharacterConfig& config, int colorPalette, bool showLocked) {
    const CharacterColorPalettes* palette = config.GetColorPalette(colorPalette, {}, showLocked);
    if (!palette || !palette->materials) return;
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true)) renderer->Wear(*palette->materials);
}

}  // namespace vorlan
