#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "engine/drawing/WeaponTrail.h"
#include "match/view/EffectConfigAsset.h"
#include "match/view/EntityTemplateRoot.h"
#include "sim/frame/Events.h"

#include <map>
#include <memory>
#include <vector>

namespace vorlan {

struct CharacterHitEffect {
    float minDamage = 0;
    Ref<Template> effect;
};
VORLAN_DESCRIBE(CharacterHitEffect, (), (minDamage, effect))

struct CharacterWeaponTrail {
    BodyPart bodyPart = BodyPart::None;
    std::vector<Ref<WeaponTrail>> weaponTrails;
};
VORLAN_DESCRIBE(CharacterWeaponTrail, (), (bodyPart, weaponTrails))

// Shows what happens to a fighter: effects of his states, hits, his shield, his fall.
class CharacterEffectsController : public Component {
public:
    std::string bankWalkingAudio;
    Ref<SceneObject> shieldMeshGO;
    std::vector<CharacterWeaponTrail> weaponTrails;
    std::vector<CharacterHitEffect> hitEffects;
    Ref<Template> healedEffect, koParticle, shieldBlockParticle, shieldBreakParticle;
    Ref<SceneObject> activeEffects;       // effects that follow him; it faces his way
    Ref<SceneObject> particlesHolder;     // built-in ones
    Ref<SceneObject> limbPositionHolder;  // has a child for each limb
    Ref<SceneObject> struckObject;        // flashes and trembles when he is hit

    void PlayNewEffect(const sim::EffectConfig& config);
    void ResetEffect(const sim::EffectConfig& config);
    void ShowEffect(const sim::EventCharacterPercentageChange& event);
    void OnCharacterDied();
    void ShakeCamera(float value);
    SceneObject* ShowParticle(const Ref<Template>& particle, bool lookAtCenter);
    SceneObject* ShowParticle2(const Ref<Template>& particle, float faceDir, bool shieldParticle);

    void IsWalking(sim::CharacterStateType state);
    void OnFootStep();

private:
    void OnCreate() override;
    void OnLateFrame() override;
    const sim::Character* Character() const;  // none when he is gone
    glm::vec4 TeamColour() const;
    SceneObject* FindParticle(const std::string& path) const;
    SceneObject& PlaceOf(CharacterLimbPositions limb) const;
    SceneObject& Spawn(const Template& original, SceneObject* parent, glm::vec3 position);
    void Colour(SceneObject& effect) const;
    void StartParticle(const EffectConfigParticle& particle);
    void ResetParticle(const EffectConfigParticle& particle);
    void ToggleTrail(BodyPart part, bool isActive);
    void PlaySound(const std::string& path, EffectConfigAsset* owner);
    void ShowCover(const sim::Character& character);
    void ShowBlow();
    float ShieldShare(const sim::Character& character) const;

    Ref<EntityTemplateRoot> root;
    std::vector<std::string> effectsPlaying;                                         // GUIDs
    std::map<const EffectConfigAsset*, std::shared_ptr<SoundEventInstance>> sounds;  // of effects that can be stopped
    glm::vec4 overlay{0};  // covers him as far as it is opaque
    float customEffectAlpha = 0;
    float initialShieldSize = 0;
    float struckSeconds = 0, struckLength = 0;  // since the last blow, and how long it is felt
    bool isWalking = false;
};

}  // namespace vorlan
