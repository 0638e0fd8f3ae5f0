/*
 * Turns the settings of an effect into sound and material changes on a fighter. Of loads the asset
 * by the effect's Guid. ProcessMaterial and ResetMaterial are a pair over the same materials of
 * the controller, so a change made by the first lasts until the second writes the reset values.
 */
#include "match/view/EffectConfigAsset.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "match/view/CharacterColorPaletteController.h"
#include "match/view/CharacterEffectsController.h"

namespace vorlan {

VORLAN_ASSET(EffectConfigAsset, Asset, (particle, audio, material, hud))

EffectConfigAsset* EffectConfigAsset::Of(const sim::EffectConfig& settings) {
    auto* asset = Engine::Current().assets.Load<EffectConfigAsset>("views/Effects/" + settings.Guid);
    if (!asset) LogWarning("nobody knows what the effect {0} looks like", settings.Guid);
    return asset;
}

void EffectConfigAudio::ProcessAudio() const {
    // A bank event wins over a clip: the clip is only played when bankEvent is empty.
    if (UsesBankAudio()) VorlanManager::PlayAudio(bankEvent);
    else VorlanManager::PlayAudio(audioClip.Get(), AudioTypes::SFX);
}

void EffectConfigMaterial::ProcessMaterial(CharacterEffectsController& controller) const {
    if (!enabled) return;
    // The fighter's own texture is not tinted or faded. Its palette controller is switched off
    // here and on again in ResetMaterial, and alpha and tintColor are ignored.
    if (material == CharacterMaterial::CharacterTexture) {
        if (controller.colorPaletteController) controller.colorPaletteController->DisableMaterial();
        return;
    }
    for (Material* each : controller.GetMaterials(material)) {
        if (alpha.enabled) {
            controller.customEffectAlpha = alpha.alpha;
            each->SetFloat("_Alpha", alpha.alpha);
        }
        // Runs after the alpha block and writes _Alpha too, so with both enabled the tint decides:
        // alpha 0.3 and a tint with a = 0.8 leave 0.8.
        if (tintColor.enabled) {
            each->SetColour("_Color", tintColor.tintColor);
            each->SetFloat("_Alpha", tintColor.tintColor.a);
        }
    }
}

void EffectConfigMaterial::ResetMaterial(CharacterEffectsController& controller) const {
    if (!enabled) return;
    if (material == CharacterMaterial::CharacterTexture) {
        if (controller.colorPaletteController) controller.colorPaletteController->EnableMaterial();
        return;
    }
    // Keep the same order as in ProcessMaterial, so that the tint's reset alpha is again the last
    // one written.
    for (Material* each : controller.GetMaterials(material)) {
        if (alpha.enabled) {
            each->SetFloat("_Alpha", alpha.alphaReset);
            controller.customEffectAlpha = 0;
        }
        if (tintColor.enabled) {
            each->SetColour("_Color", tintColor.tintColorReset);
            each->SetFloat("_Alpha", tintColor.tintColorReset.a);
        }
    }
}

}  // namespace vorlan
