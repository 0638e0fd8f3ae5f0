/*
 * Answers each global effect event of the simulation with the sound and the particles set for it,
 * at the place the event names.
 */
#include "match/view/GlobalEffects.h"

#include "engine/objects/AuthoredType.h"
#include "match/view/EffectConfigAsset.h"
#include "match/view/SimToView.h"
#include "sim/frame/Events.h"

namespace vorlan {

VORLAN_COMPONENT(GlobalEffects, Component, (), ())

void GlobalEffects::OnStart() {
    effectBegan = sim::EventGlobalEffect::OnRaised.Add([](const sim::EventGlobalEffect& event) {
        const sim::EffectConfig* settings = event.EffectConfig.Asset();
        // An event without settings, or with settings that have no asset for the view, shows
        // nothing.
        const EffectConfigAsset* effect = settings ? EffectConfigAsset::Of(*settings) : nullptr;
        if (!effect) return;
        effect->audio.ProcessAudio();
        effect->particle.ProcessParticleSceneObject(glm::vec3(ToView(event.Position), 0));
    });
}

}  // namespace vorlan
