/*
 * Picks the next clip in a frame in which the source is silent, and keeps the source's volume at
 * what AudioManager gives for its type. NextClip goes through playables once, then round and round
 * through loopables.
 */
#include "app/AudioPlayManager.h"

#include "app/AudioManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundEventEmitter.h"

namespace vorlan {

VORLAN_COMPONENT(AudioPlayManager, Component, (audioType, playables, loopables), ())

void AudioPlayManager::OnStart() {
    AudioSource* source = Object().GetComponent<AudioSource>();
    if (!source) return;
    // OnFrame moves on when the source stops by itself, which a looping one wouldn't do.
    source->loop = false;
    source->clip = nullptr;
}

void AudioPlayManager::OnFrame() {
    AudioSource* source = Object().GetComponent<AudioSource>();
    const SoundEventEmitter* bank = Object().GetComponent<SoundEventEmitter>();
    if (!source || (bank && bank->HasValidInstance())) return;
    source->volume = AudioManager::SourceVolume(audioType);
    if (source->IsPlaying()) return;
    source->clip = NextClip();
    if (source->clip) source->Play();
}

AudioClip* AudioPlayManager::NextClip() {
    // With two playables the third call finds the index at 2, which ends them for good and starts
    // loopables at 0. With none the first call does so.
    if (!playablesDone && indexOfSong >= playables.size()) {
        playablesDone = true;
        indexOfSong = 0;
    }
    const auto& songs = playablesDone ? loopables : playables;
    if (songs.empty()) return nullptr;
    if (indexOfSong >= songs.size()) indexOfSong = 0;
    return songs[indexOfSong++].Get();
}

}  // namespace vorlan
