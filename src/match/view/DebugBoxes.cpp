/*
 * Gives the debug boxes of fighters and attacks the size of their simulated bodies. A fighter's
 * box asks in every frame whether it is wanted and which material fits his state, so it can be
 * switched during a match. An attack's box decides both once, in OnStart, and afterwards only
 * follows the size.
 */
#include "match/view/DebugBoxes.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Searches.h"
#include "match/view/SimToView.h"
#include "sim/character/Invulnerability.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(HitboxObjectSizer, Component, (), ())
VORLAN_COMPONENT(AttackObjectSizer, Component, (attackDebugTransform, material), ())

static glm::vec3 BoxOf(const sim::Entity& entity) {
    constexpr float Depth = 0.05f;
    // BoxExtents are halves: extents of 0.5 and 1 give a box 1 wide and 2 high.
    return {2.0f * ToView(entity.DynamicBody.Shape.BoxExtents), Depth};
}

static const Material* MaterialFor(const sim::Character& character, const DebugConfiguration& config) {
    const sim::CharacterStateData* state = character.CharacterState.CurrentState();
    const bool isBlocking = state && state->StateType == sim::CharacterStateType::Block;
    // The order matters: a blocker with some shield left shows the block material even while he is
    // invulnerable. With the shield at 0 he falls through to the other two.
    if (isBlocking && character.CharacterInfo.GeneralInfo.ShieldAmount > 0) return config.blockBoxMaterial.Get();
    if (sim::IsInvurnable(character)) return config.invurnableBoxMaterial.Get();
    return config.hitboxMaterial.Get();
}

static void Wear(ModelRenderer& renderer, const Material& material) {
    auto& worn = renderer.Materials();
    // The name tells whether the material is already worn, so frames without a change make no
    // copy.
    if (worn.empty() || worn[0]->name == material.name) return;
    auto copy = std::make_shared<Material>();
    // Without the name the check above would fail each time, and a new copy would be made in every
    // frame.
    copy->name = material.name;
    copy->floats = material.floats;
    copy->colours = material.colours;
    std::ranges::fill(worn, copy);
}

void HitboxObjectSizer::OnCreate() {
    characterEventHandler = Object().GetComponent<CharacterEventHandler>();
    hitboxGO = FindComponentInChildWithTag<ModelRenderer>(Object(), "Hitbox");
}

void HitboxObjectSizer::OnFrame() {
    const sim::Character* character = characterEventHandler ? characterEventHandler->Character() : nullptr;
    if (!character || !hitboxGO) return;
    const bool isShown = characterEventHandler->CharacterDebugEnabled();
    hitboxGO->Object().SetActive(isShown);
    if (!isShown) return;
    hitboxGO->Object().transform.SetLocalScale(BoxOf(*character));
    const VorlanManager* manager = VorlanManager::Instance();
    const Material* material = manager ? MaterialFor(*character, manager->debugConfig) : nullptr;
    if (material) Wear(*hitboxGO, *material);
}

void AttackObjectSizer::OnCreate() { entityTemplateRoot = Object().GetComponent<EntityTemplateRoot>(); }

void AttackObjectSizer::OnStart() {
    const sim::Attack* attack = entityTemplateRoot->Attack();
    // Read only at the start: an attack that begins while the setting is off stays without a box,
    // even if it is switched on later.
    debugEnabled = attack && !attack->Fields.Source.IsNone() && DebugConfiguration::DebugAttackBoxes.Get();
    SetShown(attackDebugTransform, debugEnabled);
    if (debugEnabled && material) Wear(*attackDebugTransform->GetComponent<ModelRenderer>(), *material);
    UpdateSize();
}

void AttackObjectSizer::UpdateSize() {
    const sim::Attack* attack = debugEnabled ? entityTemplateRoot->Attack() : nullptr;
    if (!attack || !attackDebugTransform) return;
    const bool isHarmless = attack->Fields.phase == sim::AttackPhase::disabled;
    // A disabled attack keeps its object active but shrinks it to nothing, so the box is back as
    // soon as the phase changes.
    attackDebugTransform->transform.SetLocalScale(isHarmless ? glm::vec3(0) : BoxOf(*attack));
}

}  // namespace vorlan
