#include "match/view/CharacterAudioManager.h"

#include "app/AudioManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterAudioManager, Component, (source), ())

void CharacterAudioManager::PlayAudio(const EffectConfigAudio& audio) {
    if (audio.UsesBankAudio()) {
        PlayEvent(audio.bankEvent);
    } else if (AudioSource* playing = audio.audioClip ? PlayAudio(*audio.audioClip) : nullptr) {
        if (audio.overrideVolume) playing->volume *= audio.volume;
    }
}

AudioSource* CharacterAudioManager::PlayAudio(AudioClip& clip) {
    AudioSource* free = GetAvailableSource();
    if (!free) return nullptr;
    free->clip = clip;
    free->volume = AudioManager::SourceVolume(AudioTypes::SFX);
    free->Play();
    return free;
}

std::shared_ptr<SoundEventInstance> CharacterAudioManager::PlayEvent(const std::string& event) {
    return events[event] = VorlanManager::PlayAudio(event, this);
}

void CharacterAudioManager::StopAudio(const EffectConfigAudio& audio) {
    if (audio.UsesBankAudio()) {
        auto playing = events.extract(audio.bankEvent);
        if (playing && playing.mapped()) playing.mapped()->Stop(audio.stopMode);
    } else if (AudioSource* playing = audio.audioClip ? FindAudioSourceByClip(*audio.audioClip) : nullptr) {
        playing->Stop();
    }
}

AudioSource* CharacterAudioManager::FindAudioSourceByClip(const AudioClip& clip) const {
    for (const Ref<AudioSource>& each : audioSources) {
        if (each && each->clip == &clip) return each.Get();
    }
    return nullptr;
}

AudioSource* CharacterAudioManager::GetAvailableSource() {
    for (const Ref<AudioSource>& each : audioSources) {
        if (each && !each->IsPlaying()) return each.Get();
    }
    if (!source) return nullptr;
    return audioSources.emplace_back(Instantiate(*source, &Object())).Get();
}

}  // namespace vorlan
