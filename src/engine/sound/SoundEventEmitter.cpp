/*
 * Plays one event for its object and holds a single instance: Play first fades out the former one,
 * and an unknown event gives just a warning.
 */
#include "engine/sound/SoundEventEmitter.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(SoundEventEmitter, Component, (event, playsWhenEnabled, ringsOut), (Play, Stop))

void SoundEventEmitter::Play() {
    Stop();
    try {
        instance = SoundBanks::Current().CreateInstance(event);
        instance->AttachTo(Object());
        instance->Start();
    } catch (const UnknownSoundEvent& error) { LogWarning("{0}: {1}", Object().Path(), error.what()); }
}

void SoundEventEmitter::Stop() {
    if (instance) instance->Stop(StopMode::AllowFadeout);
    instance = nullptr;
}

void SoundEventEmitter::OnDisable() {
    // A one-shot that has begun plays to its end, but a loop fades out without its owner.
    if (ringsOut) instance = nullptr;
    else Stop();
}

void SoundEventEmitter::OnEnable() {
    if (playsWhenEnabled) Play();
}

}  // namespace vorlan
