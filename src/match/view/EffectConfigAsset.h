#pragma once

#include "base/Describe.h"
#include "engine/objects/SceneFile.h"
#include "engine/sound/SoundBank.h"

#include <string>

namespace vorlan {

enum class YesNo { Yes, No };
VORLAN_DESCRIBE_ENUM(YesNo, Yes, No)

enum class CharacterLimbPositions { None, Head, Chest, Hips, Feet, LeftArm, RightArm, LeftHand, RightHand };
VORLAN_DESCRIBE_ENUM(CharacterLimbPositions, None, Head, Chest, Hips, Feet, LeftArm, RightArm, LeftHand, RightHand)

enum class BodyPart { None, Body, Head, LeftHand, RightHand, LeftFoot, RightFoot, Tail };
VORLAN_DESCRIBE_ENUM(BodyPart, None, Body, Head, LeftHand, RightHand, LeftFoot, RightFoot, Tail)

// What covers a fighter's own colours.
enum class CharacterMaterial { None = -1, CharacterTexture, CharacterOverlay, CharacterInvulnerable };
VORLAN_DESCRIBE_ENUM(CharacterMaterial, None, CharacterTexture, CharacterOverlay, CharacterInvulnerable)

struct EffectConfigParticle {
    bool onlyStopOnReset = false;      // a built-in one stays active
    std::string particleEffect;        // built into the view: a path below its particles, "Hand-Spark"
    Ref<Template> particleEffectGO;    // made for the effect
    bool instatiateGlobally = false;   // stays in the world instead of following the fighter
    YesNo interpolation = YesNo::Yes;  // No: where the simulation has him, not where he is seen
    CharacterLimbPositions limbPosition = CharacterLimbPositions::None;
    BodyPart trailBodyPart = BodyPart::None;  // whose weapon leaves a trail
};
VORLAN_DESCRIBE(EffectConfigParticle, (),
    (onlyStopOnReset, particleEffect, particleEffectGO, instatiateGlobally, interpolation, limbPosition, trailBodyPart))

struct EffectConfigAudio {
    bool stopAudioOnReset = false;
    std::string bankEvent;
    Ref<AudioClip> audioClip;  // without an event
    StopMode stopMode = StopMode::AllowFadeout;
    bool overrideVolume = false;
    float volume = 0.5f;
};
VORLAN_DESCRIBE(EffectConfigAudio, (), (stopAudioOnReset, bankEvent, audioClip, stopMode, overrideVolume, volume))

struct EffectConfigMaterialAlpha {
    bool enabled = false;
    float alpha = 1;
    float alphaReset = 0;
};
VORLAN_DESCRIBE(EffectConfigMaterialAlpha, (), (enabled, alpha, alphaReset))

struct EffectConfigMaterialTintColor {
    bool enabled = false;
    glm::vec4 tintColor{1};
    glm::vec4 tintColorReset{0};
};
VORLAN_DESCRIBE(EffectConfigMaterialTintColor, (), (enabled, tintColor, tintColorReset))

struct EffectConfigMaterial {
    bool enabled = false;
    CharacterMaterial material = CharacterMaterial::None;
    EffectConfigMaterialAlpha alpha;
    EffectConfigMaterialTintColor tintColor;
};
VORLAN_DESCRIBE(EffectConfigMaterial, (), (enabled, material, alpha, tintColor))

// How an effect of the simulation looks and sounds: the file "views/Effects/" and the name of the effect.
class EffectConfigAsset : public Asset {
public:
    static EffectConfigAsset* Of(std::string_view guid);

    EffectConfigParticle particle;
    EffectConfigAudio audio;
    EffectConfigMaterial material;
};

}  // namespace vorlan
