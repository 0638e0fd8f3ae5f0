#include "match/view/AttackOverlayController.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/EntityTemplateRoot.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(AttackOverlayController, Component, (overlayColorAlpha, renderers), ())

void AttackOverlayController::OnStart() {
    const auto* root = Object().GetComponent<EntityTemplateRoot>();
    const sim::Attack* attack = root ? root->Attack() : nullptr;
    const sim::Character* source = attack ? GameManager::CurrentFrame()->GetCharacter(attack->Fields.Source) : nullptr;
    if (!source) return;
    const glm::vec4 colour = VorlanManager::TeamConfigurationOf(source->Fields.TeamId).color;
    for (const auto& renderer : renderers) {
        if (!renderer) continue;
        auto& materials = renderer->Materials();
        auto overlay = std::ranges::find_if(materials, [](const auto& material) {
            return material && material->name.find("CharacterOverlay") != std::string::npos;
        });
        if (overlay == materials.end()) continue;
        const float gloss = (*overlay)->Colour("_Color").a;
        (*overlay)->SetColour("_Color", glm::vec4(glm::vec3(colour), gloss));
        (*overlay)->SetFloat("_Alpha", overlayColorAlpha);
    }
}

}  // namespace vorlan
