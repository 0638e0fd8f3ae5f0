/*
 * Holds at most one voice from Sound: Play stops the earlier one before it starts another, and
 * disabling stops it too.
 */
#include "engine/sound/AudioSource.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(AudioSource, Component, (clip, volume, loop, playsWhenEnabled), (Play, Stop))

void AudioSource::Play() {
    Stop();
    if (clip) voice = Sound::Current().Play(*clip, volume, 0, loop);
}

void AudioSource::Stop() {
    if (voice) voice->Stop();
    voice = nullptr;
}

void AudioSource::OnEnable() {
    if (playsWhenEnabled) Play();
}

void AudioSource::OnLateFrame() {
    // A new volume reaches the playing voice with the frame; clip and loop count from the next
    // Play.
    if (voice) voice->volume = volume;
}

void AudioSource::OnDisable() { Stop(); }

}  // namespace vorlan
