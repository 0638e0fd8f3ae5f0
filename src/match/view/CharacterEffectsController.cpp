/*
 * Turns what happens to a fighter in the simulation into particles, sounds, material changes and
 * camera shake. Events come in through the Show and Play methods and act at once or leave state
 * behind, such as the list of playing effects or the time since the last blow. OnLateFrame then
 * reads the simulated character and sets shield, overlays, visibility and signs from it in every
 * frame, so these follow the simulation without being told. Much of this needs the character and
 * is left out while there is none. The renderers and the shield's full size are gathered in
 * OnCreate, and the rest relies on them.
 */
#include "match/view/CharacterEffectsController.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "match/flow/GameManager.h"
#include "match/view/CameraController.h"
#include "match/view/CharacterColorPaletteController.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/Pools.h"
#include "match/view/SimToView.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterSpecialAbility.h"
#include "sim/character/Holds.h"
#include "sim/character/Invulnerability.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(CharacterEffectsController, Component,
    (bankWalkingAudio, shieldMeshGO, weaponTrails, hitEffects, conditionSigns, healedEffect, koParticle,
        shieldBlockParticle, shieldBreakParticle, activeEffects, particlesHolder, limbPositionHolder, struckObject),
    ())
VORLAN_COMPONENT(CreatureEffectsController, Component, (overlayColorAlpha), ())

void CharacterEffectsController::OnCreate() {
    characterEventHandler = Object().GetComponent<CharacterEventHandler>();
    colorPaletteController = Object().GetComponent<CharacterColorPaletteController>();
    characterAudio = Object().GetComponent<CharacterAudioManager>();
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true))
        characterRenderers.emplace_back(renderer);
    // Has to be read before ShowShield first scales the mesh, because later sizes are all
    // fractions of this one.
    if (shieldMeshGO) initialShieldSize = shieldMeshGO->transform.LocalScale();
}

const sim::Character* CharacterEffectsController::Character() const {
    return characterEventHandler ? characterEventHandler->Character() : nullptr;
}

SceneObject* CharacterEffectsController::GetLimbPosition(CharacterLimbPositions limb) const {
    if (limb == CharacterLimbPositions::None || !limbPositionHolder) return nullptr;
    // The children of the holder must be named exactly like the values of the enum.
    return limbPositionHolder->Find(EnumName(limb));
}

std::vector<Material*> CharacterEffectsController::GetMaterials(CharacterMaterial kind) const {
    std::vector<Material*> found;
    for (const Ref<ModelRenderer>& renderer : characterRenderers)
        if (Material* material = renderer ? renderer->FindMaterial(EnumName(kind)) : nullptr) found.push_back(material);
    // Renderers that are gone or lack this material are passed over, so the list may be empty but
    // holds no null.
    return found;
}

glm::vec3 CharacterEffectsController::Facing(glm::vec3 scale) const {
    const sim::Character* character = Character();
    // Mirrors x when he faces left, so (2, 1, 1) becomes (-2, 1, 1); without a character the scale
    // stays as it is.
    return character && character->CollisionInfo.faceDir < 0 ? scale * glm::vec3(-1, 1, 1) : scale;
}

void CharacterEffectsController::ColourAsTeam(SceneObject& effect) const {
    const sim::Character* character = Character();
    if (!character) return;
    const glm::vec4 colour = VorlanManager::TeamConfigurationOf(character->Fields.TeamId).color;
    for (auto* system : effect.GetComponentsInChildren<ParticleSystem>(true)) system->startColour = colour;
}

// ---- effects of the simulation ----

void CharacterEffectsController::PlayNewEffect(EffectConfigAsset& effect) {
    // Remembered so that death can undo it; an effect played twice stands in the list twice.
    effectsPlaying.emplace_back(effect);
    if (characterAudio) characterAudio->PlayAudio(effect.audio);
    effect.particle.ProcessParticle(*this);
    effect.particle.ProcessParticleSceneObject(*this);
    effect.particle.ProcessWeaponTrail(*this, true);
    effect.material.ProcessMaterial(*this);
    if (characterEventHandler) characterEventHandler->ShowEmpowerment(effect.hud);
}

void CharacterEffectsController::ResetEffect(EffectConfigAsset& effect) {
    auto playing = std::ranges::find(effectsPlaying, &effect, &Ref<EffectConfigAsset>::Get);
    // Takes out one entry only. The resets below run even if the effect was not in the list.
    if (playing != effectsPlaying.end()) effectsPlaying.erase(playing);
    effect.particle.ResetParticle(*this);
    effect.particle.ProcessWeaponTrail(*this, false);
    effect.material.ResetMaterial(*this);
    if (effect.audio.stopAudioOnReset && characterAudio) characterAudio->StopAudio(effect.audio);
}

// ---- hits, death, steps ----

void CharacterEffectsController::ShowEffect(const sim::EventCharacterPercentageChange& event) {
    if (!event.IsHeal) return ShowHitEffect(event);
    if (healedEffect) Instantiate(*healedEffect->object, activeEffects.Get());
}

// A blow is as large as its reach, and its middle is often still at whoever strikes: the star is where it meets its prey.
static glm::vec2 PlaceOfHit(const sim::Character* struck, sim::FixedVector2 blow) {
    if (!struck) return ToView(blow);
    const glm::vec2 middle = ToView(struck->Transform2D.Position);
    // With his middle at (2, 1) and half extents of (0.5, 1) in view units, the star stays within
    // 0.4 and 0.8 of the middle: a blow at (0, 1.5) shows at (1.6, 1.5).
    const glm::vec2 half = ToView(struck->DynamicBody.Shape.BoxExtents) * 0.8f;
    return glm::clamp(ToView(blow), middle - half, middle + half);
}

void CharacterEffectsController::ShowHitEffect(const sim::EventCharacterPercentageChange& event) {
    const float damage = event.Value.ToFloat();
    // Starts the flash and the trembling that ShowBlow plays out; a new blow begins them again
    // even if the last has not ended.
    struckSeconds = 0;
    // 10 damage gives 0.08 + 0.07 = 0.15 seconds, and from about 31.5 damage on it stays at 0.3.
    struckLength = std::min(0.08f + damage * 0.007f, 0.3f);
    const CharacterHitEffect* fitting = nullptr;
    // Picks the highest threshold that the damage reaches, whatever the order of the list: with 0,
    // 8 and 20, a damage of 12 takes the one at 8.
    for (const CharacterHitEffect& effect : hitEffects)
        if (effect.minDamage <= damage && (!fitting || effect.minDamage > fitting->minDamage)) fitting = &effect;
    // Without a fitting effect the hit is not heard either, as SoundHit comes after this.
    if (!fitting || !fitting->effect) return;
    const glm::quat turn = Transform::FromEuler({0, 0, float(event.ZEuler)});
    Instantiate(*fitting->effect->object, glm::vec3(PlaceOfHit(Character(), event.Position), 0), turn);
    SoundHit(damage);
}

// The spark tells how strong it was; what struck him and he himself are heard beside it.
void CharacterEffectsController::SoundHit(float damage) {
    const sim::Character* character = Character();
    const GameManager* match = GameManager::Instance();
    if (!character || !characterAudio || !match) return;
    const auto attacker = match->Characters.find(character->Fields.HitByLastCharacter);
    // Stays null when the attacker is not among the match's characters or has no audio, and the
    // hit then sounds like fists.
    const CharacterAudioManager* striker = nullptr;
    if (attacker != match->Characters.end() && attacker->second)
        striker = attacker->second->Object().GetComponent<CharacterAudioManager>();
    characterAudio->PlayEvent(Format("event:/weapon/{0}/hit", {striker ? striker->weapon : "fists"}));
    const sim::CharacterInfo& info = character->CharacterInfo;
    const bool isLaunched = info.IsInKnockbackFlying();
    // Power counts only while he is flying from the blow; otherwise 0 is passed and CryOut goes by
    // the damage alone.
    characterAudio->CryOut(damage, isLaunched ? info.KnockbackInfo.Power.ToFloat() : 0);
}

void CharacterEffectsController::OnCharacterDied() {
    const sim::Character* character = Character();
    if (!character) return;
    if (!character->CreatureInfo.IsCreature) ShakeCamera(75);
    // Goes through a copy, because ResetEffect erases from the list itself and would upset the
    // loop.
    for (const Ref<EffectConfigAsset>& effect : std::vector(effectsPlaying))
        if (effect) ResetEffect(*effect);
    // Those built into him would begin anew when he comes back.
    for (SceneObject* built : particlesHolder ? particlesHolder->Children() : std::vector<SceneObject*>())
        built->SetActive(false);
    ShowParticle(koParticle, true);
}

void CharacterEffectsController::ShakeCamera(float value) {
    auto* camera = CameraController::Instance();
    if (!camera) return;
    // Small values grow in a straight line and large ones by root and multiplier: 100 gives 10 +
    // 100 times the multiplier + the base.
    const float shake = value < camera->formulaTwoThreshold
                            ? camera->shakeBase + value / camera->shakeDamageDivider
                            : std::sqrt(value) + camera->formulaTwoMultiplier * value + camera->formulaTwoBase;
    camera->SetShakeIntensity(shake);
}

// From a place beyond the picture's edge towards the middle of the arena, until players see it.
static glm::vec3 IntoView(glm::vec3 place) {
    constexpr float Margin = 0.1f;
    const auto* controller = CameraController::Instance();
    const Camera* camera = controller ? controller->Camera.Get() : nullptr;
    // The place itself is tried first, then steps of 4% towards the origin: (50, 0, 0), (48, 0, 0)
    // and so on. Without a camera, or if no step fits, the place is returned unchanged.
    for (float share = 0; camera && share < 1; share += 0.04f) {
        const glm::vec3 nearer = place * (1 - share);
        const glm::vec3 seen = camera->WorldToViewport(nearer);
        // The larger distance from the middle of the picture decides, so both coordinates must lie
        // between 0.1 and 0.9.
        const float edge = std::max(std::abs(seen.x - 0.5f), std::abs(seen.y - 0.5f));
        if (edge <= 0.5f - Margin) return nearer;
    }
    return place;
}

void CharacterEffectsController::ShowParticle(const Ref<Template>& particle, bool lookAtCenter) {
    if (!particle) return;
    const glm::vec3 place = Object().transform.Position();
    SceneObject& copy = TakeCopy(*particle->object, nullptr);
    copy.transform.SetPosition(lookAtCenter ? IntoView(place) : place);
    ColourAsTeam(copy);
    if (!lookAtCenter) return;
    // Aims at the origin, or from -5 downwards at a point above the floor of his fall: from (12,
    // -10) it aims at (8, 0), which is the way (-4, 10) and a turn of about 112 degrees. The way
    // starts at his own place, not at the one moved into view.
    const glm::vec2 way = glm::vec2(place.y <= -5 ? place.x / 1.5f : 0, 0) - glm::vec2(place);
    copy.transform.SetRotation(Transform::FromEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))}));  // along its x
}

void CharacterEffectsController::ShowParticle2(const Ref<Template>& particle, float faceDir, bool shieldParticle) {
    if (!particle) return;
    SceneObject& copy = TakeCopy(*particle->object, nullptr);
    copy.transform.SetPosition(Object().transform.Position());
    ColourAsTeam(copy);
    glm::vec3 scale = copy.transform.LocalScale();
    // A shield particle takes the shield's present size in place of its own scale, so it fits a
    // worn shield too.
    if (const sim::Character* character = Character(); character && shieldParticle) scale = GetShieldSize(*character);
    copy.transform.SetLocalScale(faceDir == 1 ? scale * glm::vec3(-1, 1, 1) : scale);  // what is flat has no other side
}

// Whoever sets off or turns round puts several feet down at once, which sounds like one.
void CharacterEffectsController::OnFootStep() {
    constexpr double ShortestStride = 0.13;  // seconds
    const double now = Time().elapsed;
    if (!isWalking || bankWalkingAudio.empty() || !characterAudio || now - lastStep < ShortestStride) return;
    // Moves only when a step is heard: after one at 1.00, another at 1.08 is dropped and one at
    // 1.14 sounds.
    lastStep = now;
    characterAudio->PlayEvent(bankWalkingAudio);
}

// ---- what he looks like in every frame ----

void CharacterEffectsController::OnLateFrame() {
    const sim::Character* character = Character();
    if (!character) return;
    ShowInvulnerability(*character);
    ShowShield(*character);
    ShowAbsorption(*character);
    ShowConditions(*character);
    ShowBlow();
    // Flips the holder and not the effects in it, so whatever hangs there turns round with him.
    if (activeEffects) activeEffects->transform.SetLocalScale(Facing(glm::vec3(1)));
}

static float ShieldShare(const sim::Character& character) {
    const float strength = character.Fields.CharacterData()->Shield.Strength.ToFloat();
    // A shield without strength counts as empty, which also avoids dividing by zero.
    return strength > 0 ? character.CharacterInfo.GeneralInfo.ShieldAmount.ToFloat() / strength : 0;
}

static bool IsDefending(const sim::Character& character) {
    const sim::CharacterStateData* state = character.CharacterState.CurrentState();
    return state && state->StateType == sim::CharacterStateType::Block;
}

void CharacterEffectsController::ShowInvulnerability(const sim::Character& character) const {
    // Any other value than 0 means that the overlay's alpha is set elsewhere, and writing it here
    // in every frame would overrule that.
    if (customEffectAlpha != 0) return;
    if (GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::ChooseCharacter) return;
    // Invulnerability comes before the block. While he blocks, half a shield gives 0.25 + 0.375 =
    // 0.625, and an empty one still shows at 0.25.
    const float alpha = sim::IsInvurnable(character) ? 1
                        : IsDefending(character)     ? 0.25f + 0.75f * ShieldShare(character)
                                                     : 0;
    for (Material* material : GetMaterials(CharacterMaterial::CharacterInvulnerable))
        material->SetFloat("_Alpha", alpha);
}

glm::vec3 CharacterEffectsController::GetShieldSize(const sim::Character& character) const {
    // Even an empty shield keeps a third of its size: with a full size of 3, half the strength
    // gives 1 + 2 * 0.5 = 2.
    const glm::vec3 least = initialShieldSize / 3.0f;
    return (initialShieldSize - least) * ShieldShare(character) + least;
}

void CharacterEffectsController::ShowShield(const sim::Character& character) {
    if (!shieldMeshGO || !shieldMeshGO->IsActiveInHierarchy()) return;
    shieldMeshGO->transform.SetLocalScale(GetShieldSize(character));
    if (!IsDefending(character)) shieldMeshGO->SetActive(false);  // news of a short block may come after its end
}

void CharacterEffectsController::ShowAbsorption(const sim::Character& character) const {
    if (colorPaletteController && colorPaletteController->IsHidden()) return;  // by an effect
    const bool isAbsorbed = sim::IsAbsorbed(character);
    // For the first frames, up to 10, the renderers are left as they are, so he does not vanish at
    // once.
    if (isAbsorbed && character.CharacterInfo.AbsorbInfo.CurrentFrames < 11) return;
    // Written in both cases, so he appears again in the first frame in which he is no longer
    // absorbed.
    for (const auto& renderer : characterRenderers)
        if (renderer) renderer->SetEnabled(!isAbsorbed);
}

static bool Holds(CharacterCondition condition, const sim::Character& character) {
    const sim::CharacterModifierInfo& info = character.CharacterModifierInfo;
    // Charmed and slowed share this number but exclude each other: -0.5 is charmed, 0 and 0.5 are
    // slowed, 1 is neither.
    const sim::Fixed speed = info.ActiveModifier.Speed.GetValue();
    switch (condition) {
        case CharacterCondition::Charmed:
            return speed < 0;  // his steps lead the other way
        case CharacterCondition::Slowed:
            return speed >= 0 && speed < 1;
        case CharacterCondition::Raging:
            return std::ranges::any_of(sim::Used(info.Modifiers, info.ModifiersCount),
                [](const sim::CharacterModifier& modifier) { return modifier.AttackDamageGround.Value > 0; });
        case CharacterCondition::Charged:
            return sim::IsFullyCharged(character);
    }
    return false;
}

void CharacterEffectsController::ShowConditions(const sim::Character& character) const {
    for (const CharacterConditionSign& entry : conditionSigns) {
        const bool holds = Holds(entry.condition, character);
        SetShown(entry.sign, holds);
        for (const auto& renderer : characterRenderers)
            if (Material* cover = renderer && !entry.cover.empty() ? renderer->FindMaterial(entry.cover) : nullptr)
                cover->SetFloat("_Alpha", holds);
    }
}

void CharacterEffectsController::ShowBlow() {
    constexpr float Flash = 0.08f, Width = 0.09f, Speed = 95;  // seconds, units, radians a second
    // Checked before the time is added, so one last pass runs past the end. There the swing is 0
    // and the flash is off, which puts the body back in its place.
    if (struckSeconds >= struckLength) return;
    struckSeconds += Time().delta;
    // Falls from 1 to 0 over the blow: halfway through, the body swings by at most 0.045 units.
    // The lower bound keeps the last pass from swinging the other way.
    const float left = std::max(1 - struckSeconds / struckLength, 0.0f);
    const glm::vec4 flash(1, 1, 0.95f, struckSeconds < Flash ? 0.6f : 0);
    for (const auto& renderer : characterRenderers)
        if (renderer) renderer->flash = flash;
    if (struckObject) struckObject->transform.SetLocalPosition({std::sin(struckSeconds * Speed) * Width * left, 0, 0});
}

void CreatureEffectsController::OnStart() {
    const auto* effects = Object().GetComponent<CharacterEffectsController>();
    const sim::Character* creature = effects ? effects->Character() : nullptr;
    // Colours are set once, at the start; a creature whose character is not known by then keeps
    // the material as it was made.
    if (!creature) return;
    for (Material* material : effects->GetMaterials(CharacterMaterial::CharacterOverlay)) {
        material->SetColour("_Color", VorlanManager::TeamConfigurationOf(creature->Fields.TeamId).color);
        material->SetFloat("_Alpha", overlayColorAlpha);
    }
}

}  // namespace vorlan
