#include "match/view/CharacterEffectsController.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "match/flow/GameManager.h"
#include "match/view/CameraController.h"
#include "match/view/ParticleSystemAutoDestroy.h"
#include "match/view/Pools.h"
#include "match/view/SimToView.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterOperations.h"
#include "sim/character/CharacterStateData.h"
#include "sim/character/StateActions.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(CharacterEffectsController, Component,
    (bankWalkingAudio, shieldMeshGO, weaponTrails, hitEffects, healedEffect, koParticle, shieldBlockParticle,
        shieldBreakParticle, activeEffects, particlesHolder, limbPositionHolder, struckObject),
    ())

void CharacterEffectsController::OnCreate() { root = Object().GetComponent<EntityTemplateRoot>(); }

const sim::Character* CharacterEffectsController::Character() const {
    if (!GameManager::SimRunning() || !root) return nullptr;
    return std::as_const(*GameManager::CurrentFrame()).GetCharacter(root->EntityRef);
}

glm::vec4 CharacterEffectsController::TeamColour() const {
    const sim::Character* character = Character();
    return character ? VorlanManager::TeamConfigurationOf(character->Fields.TeamId).color : glm::vec4(1);
}

// ---- effects of the simulation ----

void CharacterEffectsController::PlayNewEffect(const sim::EffectConfig& config) {
    effectsPlaying.push_back(config.Guid);
    EffectConfigAsset* asset = EffectConfigAsset::Of(config.Guid);
    if (!asset) return LogWarning("nobody knows what the effect {0} looks like", config.Guid);
    EffectConfigAsset& effect = *asset;
    if (!effect.audio.bankEvent.empty()) PlaySound(effect.audio.bankEvent, &effect);
    StartParticle(effect.particle);
    ToggleTrail(effect.particle.trailBodyPart, true);
    if (!effect.material.enabled) return;
    if (effect.material.alpha.enabled) customEffectAlpha = overlay.a = effect.material.alpha.alpha;
    if (effect.material.tintColor.enabled) overlay = effect.material.tintColor.tintColor;
}

void CharacterEffectsController::ResetEffect(const sim::EffectConfig& config) {
    auto playing = std::ranges::find(effectsPlaying, config.Guid);
    if (playing != effectsPlaying.end()) effectsPlaying.erase(playing);
    EffectConfigAsset* asset = EffectConfigAsset::Of(config.Guid);
    if (!asset) return;
    EffectConfigAsset& effect = *asset;
    ResetParticle(effect.particle);
    ToggleTrail(effect.particle.trailBodyPart, false);
    if (effect.material.enabled) {
        if (effect.material.alpha.enabled) overlay.a = effect.material.alpha.alphaReset, customEffectAlpha = 0;
        if (effect.material.tintColor.enabled) overlay = effect.material.tintColor.tintColorReset;
    }
    if (auto sound = sounds.extract(&effect)) sound.mapped()->Stop(effect.audio.stopMode);
}

SceneObject* CharacterEffectsController::FindParticle(const std::string& path) const {
    if (path.empty() || !particlesHolder) return nullptr;
    std::string place = path;
    std::ranges::replace(place, '-', '/');
    SceneObject* found = particlesHolder->Find(place);
    if (!found) LogWarning("Unable to find the ParticleEffect SceneObject: {0}", path);
    return found;
}

SceneObject& CharacterEffectsController::PlaceOf(CharacterLimbPositions limb) const {
    SceneObject* found = limbPositionHolder ? limbPositionHolder->Find(EnumName(limb)) : nullptr;
    return found ? *found : Object();
}

SceneObject& CharacterEffectsController::Spawn(const Template& original, SceneObject* parent, glm::vec3 position) {
    const SceneObject& object = *original.object;
    const auto* element = object.GetComponent<PoolElement>();
    SceneObject& copy =
        element && PoolManager::Instance()
            ? PoolManager::Instance()->GetPooledObject(*element, parent, position, {0, 0, 0, 0}, true).Object()
            : Instantiate(object, parent);
    copy.transform.SetPosition(position);
    glm::vec3 scale = object.transform.LocalScale();
    const sim::Character* character = Character();
    if (!parent && character && character->CollisionInfo.faceDir < 0) scale.x = -scale.x;
    copy.transform.SetLocalScale(scale);
    return copy;
}

void CharacterEffectsController::Colour(SceneObject& effect) const {
    for (auto* system : effect.GetComponentsInChildren<ParticleSystem>(true)) system->startColour = TeamColour();
}

void CharacterEffectsController::StartParticle(const EffectConfigParticle& particle) {
    if (SceneObject* built = FindParticle(particle.particleEffect)) {
        Colour(*built);
        built->SetActive(true);
        for (auto* system : built->GetComponentsInChildren<ParticleSystem>()) system->Play();
    }
    if (!particle.particleEffectGO) return;
    if (!particle.instatiateGlobally) {
        SceneObject* holder = activeEffects ? activeEffects.Get() : &Object();
        Spawn(*particle.particleEffectGO, holder, PlaceOf(particle.limbPosition).transform.Position());
        return;
    }
    glm::vec3 position = PlaceOf(particle.limbPosition).transform.Position();
    const sim::Character* character = Character();
    if (character && particle.interpolation == YesNo::No) {
        position += PositionOf(character->Transform2D) - Object().transform.Position();
    }
    Spawn(*particle.particleEffectGO, nullptr, position);
}

void CharacterEffectsController::ResetParticle(const EffectConfigParticle& particle) {
    SceneObject* built = FindParticle(particle.particleEffect);
    if (!built || !built->IsActive()) return;
    for (auto* system : built->GetComponentsInChildren<ParticleSystem>()) system->StopEmitting();
    if (auto* end = built->GetComponent<ParticleSystemAutoDestroy>()) end->forceStop = true;
    built->SetActive(particle.onlyStopOnReset);
}

void CharacterEffectsController::ToggleTrail(BodyPart part, bool isActive) {
    if (part == BodyPart::None) return;
    auto trail = std::ranges::find(weaponTrails, part, &CharacterWeaponTrail::bodyPart);
    if (trail == weaponTrails.end()) return;
    for (const auto& each : trail->weaponTrails) {
        if (!each) continue;
        if (isActive) each->Activate();
        else each->StopSmoothly(0);
    }
}

void CharacterEffectsController::PlaySound(const std::string& path, EffectConfigAsset* owner) {
    try {
        if (!owner || !owner->audio.stopAudioOnReset) {
            return SoundBanks::Current().PlayOnce(path, Object().transform.Position());
        }
        auto sound = SoundBanks::Current().CreateInstance(path);
        sound->AttachTo(Object());
        sound->Start();
        sounds[owner] = std::move(sound);
    } catch (const UnknownSoundEvent& error) { LogWarning("{0}", error.what()); }
}

// ---- hits, death, steps ----

void CharacterEffectsController::ShowEffect(const sim::EventCharacterPercentageChange& event) {
    if (event.IsHeal) {
        if (healedEffect) Spawn(*healedEffect, activeEffects.Get(), Object().transform.Position());
        return;
    }
    const float damage = event.Value.ToFloat();
    struckSeconds = 0;
    struckLength = std::min(0.08f + damage * 0.01f, 0.3f);
    const CharacterHitEffect* fitting = nullptr;
    for (const CharacterHitEffect& effect : hitEffects) {
        if (effect.minDamage <= damage && (!fitting || effect.minDamage > fitting->minDamage)) fitting = &effect;
    }
    if (!fitting || !fitting->effect) return;
    const glm::quat turn = Transform::FromEuler({0, 0, float(event.ZEuler)});
    Instantiate(*fitting->effect->object, glm::vec3(ToView(event.Position), 0), turn);
}

void CharacterEffectsController::OnCharacterDied() {
    const sim::Character* character = Character();
    if (!character) return;
    if (!character->CreatureInfo.IsCreature) ShakeCamera(75);
    for (const std::string& guid : std::vector(effectsPlaying)) {
        const auto* config = sim::SimAssetDB::Find<sim::EffectConfig>(guid);
        if (config && config->resetWhenEnd) ResetEffect(*config);
    }
    ShowParticle(koParticle, true);
}

void CharacterEffectsController::ShakeCamera(float value) {
    auto* camera = CameraController::Instance();
    if (!camera) return;
    const float shake = value < camera->formulaTwoThreshold
                            ? camera->shakeBase + value / camera->shakeDamageDivider
                            : std::sqrt(value) + camera->formulaTwoMultiplier * value + camera->formulaTwoBase;
    camera->SetShakeIntensity(shake);
}

SceneObject* CharacterEffectsController::ShowParticle(const Ref<Template>& particle, bool lookAtCenter) {
    if (!particle) return nullptr;
    const glm::vec3 place = Object().transform.Position();
    SceneObject& copy = Spawn(*particle, nullptr, place);
    Colour(copy);
    if (lookAtCenter) {  // flat effects look along their x
        const glm::vec2 way = glm::vec2(place.y <= -5 ? place.x / 1.5f : 0, 0) - glm::vec2(place);
        copy.transform.SetLocalScale(particle->object->transform.LocalScale());
        copy.transform.SetRotation(Transform::FromEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))}));
    }
    return &copy;
}

SceneObject* CharacterEffectsController::ShowParticle2(
    const Ref<Template>& particle, float faceDir, bool shieldParticle) {
    if (!particle) return nullptr;
    SceneObject& copy = Spawn(*particle, nullptr, Object().transform.Position());
    Colour(copy);
    const sim::Character* character = Character();
    const float size = shieldParticle && character ? ShieldShare(*character) * 2 / 3 + 1.0f / 3 : 1;
    copy.transform.SetLocalScale(glm::vec3(faceDir == 1 ? -size : size, size, size));
    return &copy;
}

void CharacterEffectsController::IsWalking(sim::CharacterStateType state) {
    isWalking = state == sim::CharacterStateType::Walk;
}

void CharacterEffectsController::OnFootStep() {
    if (isWalking && !bankWalkingAudio.empty()) PlaySound(bankWalkingAudio, nullptr);
}

// ---- what he looks like in every frame ----

float CharacterEffectsController::ShieldShare(const sim::Character& character) const {
    const float strength = character.Fields.CharacterData()->Shield.Strength.ToFloat();
    return strength > 0 ? character.CharacterInfo.GeneralInfo.ShieldAmount.ToFloat() / strength : 0;
}

void CharacterEffectsController::OnLateFrame() {
    const sim::Character* character = Character();
    if (!character) return;
    ShowCover(*character);
    ShowBlow();
    if (activeEffects) activeEffects->transform.SetLocalScale({character->CollisionInfo.faceDir < 0 ? -1 : 1, 1, 1});
    if (shieldMeshGO && shieldMeshGO->IsActiveInHierarchy()) {
        Transform& shield = shieldMeshGO->transform;
        if (initialShieldSize == 0) initialShieldSize = shield.LocalScale().x;
        const float least = initialShieldSize / 3;
        shield.SetLocalScale(glm::vec3((initialShieldSize - least) * ShieldShare(*character) + least));
    }
    const bool isAbsorbed = sim::IsAbsorbed(*character);
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>()) {
        if (!isAbsorbed) renderer->SetEnabled(true);
        else if (character->CharacterInfo.AbsorbInfo.CurrentFrames >= 11) renderer->SetEnabled(false);
    }
}

void CharacterEffectsController::ShowBlow() {
    constexpr float Flash = 0.07f, Width = 0.09f, Speed = 95;  // seconds, units, radians a second
    if (struckSeconds >= struckLength) return;
    struckSeconds += Time().delta;
    const float left = std::max(1 - struckSeconds / struckLength, 0.0f);
    if (struckSeconds < Flash) {
        for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>()) renderer->flash = {1, 1, 1, 0.6f};
    }
    if (struckObject) {
        struckObject->transform.SetLocalPosition({std::sin(struckSeconds * Speed) * Width * left, 0, 0});
    }
}

void CharacterEffectsController::ShowCover(const sim::Character& character) {
    constexpr float InvulnerableCover = 0.3f;  // his colours still show
    glm::vec4 cover = overlay;
    const bool isShown = GameManager::CurrentFrame()->Global().GameState.Phase != sim::GamePhase::ChooseCharacter;
    if (customEffectAlpha == 0 && isShown && sim::IsInvurnable(character)) {
        cover = glm::vec4(1, 1, 1, InvulnerableCover);
    }
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>()) renderer->flash = cover;
}

}  // namespace vorlan
