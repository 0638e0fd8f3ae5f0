#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "engine/drawing/WeaponTrail.h"
#include "match/view/CharacterAudioManager.h"
#include "match/view/EffectConfigAsset.h"
#include "sim/frame/Events.h"

#include <vector>

namespace vorlan {

class CharacterColorPaletteController;
class CharacterEventHandler;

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

// What lasts longer than one of his states.
enum class CharacterCondition { Charmed, Slowed, Raging, Charged };
VORLAN_DESCRIBE_ENUM(CharacterCondition, Charmed, Slowed, Raging, Charged)

struct CharacterConditionSign {
    CharacterCondition condition = CharacterCondition::Charmed;
    Ref<SceneObject> sign;  // shown for as long as it holds
    std::string cover;      // the material that lies over him meanwhile, if any
};
VORLAN_DESCRIBE(CharacterConditionSign, (), (condition, sign, cover))

// Shows what happens to a fighter: effects of his states, hits, his shield, his fall.
class CharacterEffectsController : public Component {
public:
    std::string bankWalkingAudio;  // a footstep
    Ref<SceneObject> shieldMeshGO;
    std::vector<CharacterWeaponTrail> weaponTrails;
    std::vector<CharacterHitEffect> hitEffects;
    std::vector<CharacterConditionSign> conditionSigns;
    Ref<Template> healedEffect, koParticle, shieldBlockParticle, shieldBreakParticle;
    Ref<SceneObject> activeEffects;       // effects that follow him; it faces his way
    Ref<SceneObject> particlesHolder;     // built-in ones
    Ref<SceneObject> limbPositionHolder;  // has a child for each limb
    Ref<SceneObject> struckObject;        // trembles when he is hit
    Ref<CharacterAudioManager> characterAudio;
    Ref<CharacterColorPaletteController> colorPaletteController;
    float customEffectAlpha = 0;  // while an effect has set one, it decides how he is covered

    void PlayNewEffect(EffectConfigAsset& effect);
    void ResetEffect(EffectConfigAsset& effect);
    void ShowEffect(const sim::EventCharacterPercentageChange& event);
    void OnCharacterDied();
    void ShakeCamera(float value);
    void ShowParticle(const Ref<Template>& particle, bool lookAtCenter);
    void ShowParticle2(const Ref<Template>& particle, float faceDir, bool shieldParticle);

    void IsWalking(sim::CharacterStateType state) { isWalking = state == sim::CharacterStateType::Walk; }
    void OnFootStep();

    const sim::Character* Character() const;                            // none when he is gone
    SceneObject* GetLimbPosition(CharacterLimbPositions limb) const;    // none when he has no such limb
    std::vector<Material*> GetMaterials(CharacterMaterial kind) const;  // one for each renderer that has it
    glm::vec3 Facing(glm::vec3 scale) const;                            // mirrored when he looks to the left
    void ColourAsTeam(SceneObject& effect) const;

private:
    void OnCreate() override;
    void OnLateFrame() override;
    void ShowHitEffect(const sim::EventCharacterPercentageChange& event);
    void SoundHit(float damage);
    void ShowInvulnerability(const sim::Character& character) const;
    void ShowShield(const sim::Character& character);
    void ShowAbsorption(const sim::Character& character) const;
    void ShowConditions(const sim::Character& character) const;
    void ShowBlow();
    glm::vec3 GetShieldSize(const sim::Character& character) const;

    Ref<CharacterEventHandler> characterEventHandler;
    std::vector<Ref<ModelRenderer>> characterRenderers;  // without what he carries
    std::vector<Ref<EffectConfigAsset>> effectsPlaying;
    glm::vec3 initialShieldSize{0};             // at full strength
    float struckSeconds = 0, struckLength = 0;  // since the last blow, and how long it is felt
    bool isWalking = false;
    double lastStep = -1;
};

// Tints a creature in the colour of its team.
class CreatureEffectsController : public Component {
public:
    float overlayColorAlpha = 0.6f;

private:
    void OnStart() override;
};

}  // namespace vorlan
