/*
 * Ends effects by routines that start at each enabling, so an object taken from its pool again is
 * timed anew. One routine waits for particles and sounds to stop, the other for a fixed time. Both
 * finish in HideOrDestroySceneObject, which prefers the pool to destroying or deactivating.
 * TimedRemoval destroys its object without asking a pool.
 */
#include "match/view/ParticleSystemAutoDestroy.h"

#include "engine/objects/AuthoredType.h"
#include "match/view/Pools.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ParticleSystemAutoDestroy, Component,
    (stopParticleFirst, disableAfter, delayFrames, delaySeconds, destroyOnEnd, paricleSystems, audioSources), ())
VORLAN_COMPONENT(TimedRemoval, Component, (DestroyTime), ())

bool ParticleSystemAutoDestroy::AllParticlesStopped() const {
    return std::ranges::none_of(paricleSystems, [](const auto& system) { return system && system->IsAlive(); });
}

bool ParticleSystemAutoDestroy::AllAudioStopped() const {
    return std::ranges::none_of(audioSources, [](const auto& source) { return source && source->IsPlaying(); });
}

void ParticleSystemAutoDestroy::OnEnable() {
    StartRoutine(disableAfter == 0 ? CRCheckAndDestroySources() : CRCheckAndDisableTime());
}

Routine ParticleSystemAutoDestroy::CRCheckAndDestroySources() {
    for (int i = 0; i < delayFrames; ++i) co_await NextFrame();
    if (delaySeconds > 0) co_await Seconds(delaySeconds);
    // With nothing to watch, the wait below would be over at once, so the object is left as it is.
    if (paricleSystems.empty() && audioSources.empty()) co_return;
    // forceStop is looked at only here, so it cuts this wait short but not the delays before it.
    co_await Until([this] { return ((AllParticlesStopped() && AllAudioStopped()) || forceStop) && IsEnabled(); });
    HideOrDestroySceneObject();
}

Routine ParticleSystemAutoDestroy::CRCheckAndDisableTime() {
    co_await Seconds(disableAfter);
    if (stopParticleFirst) {
        for (const auto& system : paricleSystems)
            if (system) system->StopEmitting();
    }
    // Living particles get this second to fade: disableAfter = 3 ends the object after 4 seconds.
    co_await Seconds(1);
    HideOrDestroySceneObject();
}

void ParticleSystemAutoDestroy::HideOrDestroySceneObject() {
    // Cleared before the object goes, or its next use from the pool would be cut short too.
    forceStop = false;
    auto* element = Object().GetComponent<PoolElement>();
    if (element && PoolManager::Instance()) PoolManager::Instance()->PoolObject(*element);
    else if (destroyOnEnd) Destroy(&Object());
    else Object().SetActive(false);
}

Routine TimedRemoval::CRRemove() {
    co_await Seconds(DestroyTime);
    Destroy(&Object());
}

}  // namespace vorlan
