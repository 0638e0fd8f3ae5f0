#pragma once

#include "base/Describe.h"
#include "engine/objects/SceneFile.h"
#include "engine/sound/SoundBank.h"
#include "sim/tuning/CharacterEffectData.h"
#include "sim/tuning/TalentTreeGroupType.h"

#include <string>

namespace vorlan {

class CharacterEffectsController;

enum class YesNo { Yes, No };
VORLAN_DESCRIBE_ENUM(YesNo, Yes, No)

enum class CharacterLimbPositions { None, Head, Chest, Hips, Feet, LeftArm, RightArm, LeftHand, RightHand };
VORLAN_DESCRIBE_ENUM(CharacterLimbPositions, None, Head, Chest, Hips, Feet, LeftArm, RightArm, LeftHand, RightHand)

enum class BodyPart { None, Body, Head, LeftHand, RightHand, LeftFoot, RightFoot, Tail };
VORLAN_DESCRIBE_ENUM(BodyPart, None, Body, Head, LeftHand, RightHand, LeftFoot, RightFoot, Tail)

// What a fighter wears, or what covers it. Materials of a kind have its name in theirs.
enum class CharacterMaterial { None = -1, CharacterTexture, CharacterOverlay, CharacterInvulnerable };
VORLAN_DESCRIBE_ENUM(CharacterMaterial, None, CharacterTexture, CharacterOverlay, CharacterInvulnerable)

struct EffectConfigParticle {
    bool onlyStopOnReset = false;      // a built-in one stays active
    std::string particleEffect;        // built into the view: a path below its particles, "Hand-Spark"
    bool instatiateGlobally = false;   // a copy stays in the world instead of following the fighter
    YesNo interpolation = YesNo::Yes;  // No: such a copy is where the simulation has him, not where he is seen
    Ref<Template> particleEffectGO;    // made for the effect
    CharacterLimbPositions limbPosition = CharacterLimbPositions::None;  // of copies in the world
    BodyPart trailBodyPart = BodyPart::None;                             // whose weapon leaves a trail

    void ProcessParticle(CharacterEffectsController& controller) const;
    void ProcessParticleSceneObject(CharacterEffectsController& controller) const;
    void ProcessParticleSceneObject(glm::vec3 position) const;  // of an effect without a fighter
    void ProcessWeaponTrail(CharacterEffectsController& controller, bool active) const;
    void ResetParticle(CharacterEffectsController& controller) const;
};
VORLAN_DESCRIBE(EffectConfigParticle, (),
    (onlyStopOnReset, particleEffect, instatiateGlobally, interpolation, particleEffectGO, limbPosition, trailBodyPart))

struct EffectConfigAudio {
    bool stopAudioOnReset = false;
    Ref<AudioClip> audioClip;  // without an event
    std::string bankEvent;
    StopMode stopMode = StopMode::AllowFadeout;
    bool overrideVolume = false;  // of the clip
    float volume = 0.5f;

    bool UsesBankAudio() const { return !bankEvent.empty(); }
    void ProcessAudio() const;  // of an effect without a fighter; his own sounds are his CharacterAudioManager's
};
VORLAN_DESCRIBE(EffectConfigAudio, (), (stopAudioOnReset, audioClip, bankEvent, stopMode, overrideVolume, volume))

struct EffectConfigMaterialAlpha {
    bool enabled = false;
    float alpha = 0;
    float alphaReset = 0;
};
VORLAN_DESCRIBE(EffectConfigMaterialAlpha, (), (enabled, alpha, alphaReset))

struct EffectConfigMaterialTintColor {
    bool enabled = false;
    glm::vec4 tintColor{0};
    glm::vec4 tintColorReset{0};
};
VORLAN_DESCRIBE(EffectConfigMaterialTintColor, (), (enabled, tintColor, tintColorReset))

struct EffectConfigMaterial {
    bool enabled = false;
    CharacterMaterial material = CharacterMaterial::None;
    EffectConfigMaterialAlpha alpha;
    EffectConfigMaterialTintColor tintColor;

    void ProcessMaterial(CharacterEffectsController& controller) const;
    void ResetMaterial(CharacterEffectsController& controller) const;
};
VORLAN_DESCRIBE(EffectConfigMaterial, (), (enabled, material, alpha, tintColor))

// The card of his player shows that a power of his works.
struct EffectConfigHUD {
    sim::TalentTreeGroupType EmpowermentGroupType = sim::TalentTreeGroupType::None;
    float SecondsAlive = 0;
};
VORLAN_DESCRIBE(EffectConfigHUD, (), (EmpowermentGroupType, SecondsAlive))

// How an effect of the simulation looks and sounds: the file "views/Effects/" and the name of the effect.
class EffectConfigAsset : public Asset {
public:
    static EffectConfigAsset* Of(const sim::EffectConfig& settings);  // none, and a line in the log, when there is none

    EffectConfigParticle particle;
    EffectConfigAudio audio;
    EffectConfigMaterial material;
    EffectConfigHUD hud;
};

}  // namespace vorlan
