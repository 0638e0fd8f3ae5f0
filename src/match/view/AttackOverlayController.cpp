/*
 * Once, at the start, it goes from its object's attack to the character who made it and on to that
 * one's team, then writes the team's colour and the opacity into the overlay materials.
 */
#include "match/view/AttackOverlayController.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/EntityTemplateRoot.h"

namespace vorlan {

VORLAN_COMPONENT(AttackOverlayController, Component, (overlayColorAlpha, renderers), ())

void AttackOverlayController::OnStart() {
    const auto* root = Object().GetComponent<EntityTemplateRoot>();
    const sim::Attack* attack = root ? root->Attack() : nullptr;
    const sim::Character* source = attack ? GameManager::CurrentFrame()->GetCharacter(attack->Fields.Source) : nullptr;
    if (!source) return;
    const glm::vec4 colour = VorlanManager::TeamConfigurationOf(source->Fields.TeamId).color;
    for (const auto& renderer : renderers) {
        Material* overlay = renderer ? renderer->FindMaterial("CharacterOverlay") : nullptr;
        // Models without this material keep their look; the others are still coloured.
        if (!overlay) continue;
        overlay->SetColour("_Color", colour);
        overlay->SetFloat("_Alpha", overlayColorAlpha);
    }
}

}  // namespace vorlan
